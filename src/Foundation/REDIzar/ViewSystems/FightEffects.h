#pragma once
// Helpers for combat effects (VFX) at a figure: hit, sparks, death. Templates and timings: assets/effects. For warning
// areas see DangerSign, for a figure's reaction to a hit SkeletonView::Strike.
//
//     figure.Strike(Blow::Critical(away));
//     ShowEffect("Fx_Hit_Crit", MiddleOf(figure), 1);
//     Spray("Sparks_armour", MiddleOf(figure), away);
//     PopFigure(figure, [&] { unit.SetActive(false); });                  // death

#include "Engine/Animation/SkeletonView.h"

namespace Foundation {

// The camera looks down at an angle: figures are drawn at full height, heights in the world appear shortened by 1 /
// 1.41. The head of a figure of 1 m is drawn where a point 1.41 m above its feet appears.
constexpr float Upright = 1.4142f;
float HeightOf(SkeletonView& figure);   // unanimated height in metres
Vector3 MiddleOf(SkeletonView& figure); // world position that appears at the figure's centre

// Shows an effect for some seconds; 0: until the caller destroys it. With a parent, the position is relative to it.
Object& ShowEffect(std::string_view address, Vector3 place, float seconds, Object* parent = nullptr);
// Sparks that fly up and away from the attacker.
Object& Spray(std::string_view address, Vector3 place, Vector3 away);
// Death effect: the figure swells and flashes white, then bursts into particles of its colours. `gone` is called then.
void PopFigure(SkeletonView& figure, std::function<void()> gone);

} // namespace Foundation
