#pragma once
// What a fight shows around its figures, a call for each moment. The templates and their times lie in assets/fights.
// Where it will hurt, DangerSign says; how a figure takes a blow, SkeletonView::Strike.
//
//     figure.Strike(Blow::Critical(away));
//     ShowEffect("Fx_Hit_Crit", MiddleOf(figure), 1);
//     Spray("Sparks_armour", MiddleOf(figure), away);
//     PopFigure(figure, [&] { unit.SetActive(false); });                  // it is beaten

#include "Engine/Animation/SkeletonView.h"

namespace Foundation {

// Figures face the eye and are seen at their full height, places above the ground are not: the head of somebody 1 m
// tall is where a place 1.41 m above his feet is seen.
constexpr float Upright = 1.4142f;
float HeightOf(SkeletonView& figure);    // as it was built, in metres
Vector3 MiddleOf(SkeletonView& figure);  // where its middle is seen
Vector3 AboveHead(SkeletonView& figure); // where a number or a sign belongs

// Stands there for so many seconds; 0 leaves the end to whoever asked. Below a parent the place is the parent's.
Object& ShowEffect(std::string_view address, Vector3 place, float seconds, Object* parent = nullptr);
// Sparks that fly away from the blow and up.
Object& Spray(std::string_view address, Vector3 place, Vector3 away);
// It swells, white, for a moment and bursts into pieces of its own colours; `gone` takes it away then.
void PopFigure(SkeletonView& figure, std::function<void()> gone);

} // namespace Foundation
