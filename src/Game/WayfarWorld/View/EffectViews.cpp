/*
 * Ties effect views to their entities and turns the measures of a danger area into the shape of
 * its sign.
 */
#include "Game/WayfarWorld/View/EffectViews.h"

#include "Engine/Scene/Scene.h"
#include "Foundation/EntityCore/ViewLink.h"

namespace Game {

void IndicatorView::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }

// For a circle x is the diameter: 6 gives a reach of 3, as a cone at 90 degrees and as a ring from
// 360. A line reaches y far.
void IndicatorView::SetSize(float x, float y, bool isCircle, float angle) {
    if (!sign) return;
    sign->Shape = !isCircle ? EDangerShape::Line : angle < 360 ? EDangerShape::Cone : EDangerShape::Ring;
    sign->Reach = isCircle ? x / 2 : y;
    sign->Width = x;
    sign->Angle = angle;
}

void IndicatorView::StartIndicator(float time) {
    if (sign) sign->Warn(time);
}

void HideBulletOnLand::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }

} // namespace Game
