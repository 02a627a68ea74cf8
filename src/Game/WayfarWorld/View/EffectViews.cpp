#include "Game/WayfarWorld/View/EffectViews.h"

#include "Engine/Scene/Scene.h"
#include "Foundation/EntityCore/ViewLink.h"

namespace Game {

void IndicatorView::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }

void IndicatorView::SetSize(float x, float y, bool isCircle, float angle) {
    warning = 0;
    if (!sign) return;
    sign->Shape = !isCircle ? EDangerShape::Line : angle < 360 ? EDangerShape::Cone : EDangerShape::Ring;
    sign->Reach = isCircle ? x / 2 : y;
    sign->Width = x;
    sign->Angle = angle;
    sign->Color.a = 0; // until it begins
}

void IndicatorView::StartIndicator(float time, Ease how) {
    age = 0;
    warning = time;
    ease = how;
}

void IndicatorView::Update() {
    if (!sign || warning <= 0) return;
    age += Scene::Delta();
    sign->Show(age, warning);
    sign->Fill = Evaluate(ease, Clamp01(age / warning));
}

void HideBulletOnLand::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }

} // namespace Game
