#include "Game/WayfarWorld/InteractivePoint/GroundLoader.h"

#include "Game/WayfarWorld/POIModule/Components.h"

namespace Game {

void GroundLoader::BindEntity(World& world, Entity entity) {
    if (const auto* place = world.Find<PoiCommonComponent>(entity)) Resize(place->TriggerRange);
    LinkView(world, entity, *this);
    Reset();
}

void GroundLoader::Resize(float range) {
    const float scale = range * baseRange;
    Owner().SetLocalScale({scale, scale, scale});
}

void GroundLoader::SetLoaderValue(float share) {
    fill.Kill();
    progressBar->FillAmount = std::clamp(share, 0.f, 1.f);
    inActiveObject->SetActive(true);
    if (share > 0) SetProgressBarActive(true);
}

void GroundLoader::StartLoaderProgress(float fromShare, float seconds) {
    SetLoaderValue(fromShare);
    SetProgressBarActive(true);
    auto show = [bar = progressBar](float share) { bar->FillAmount = share; };
    fill = Tween::Float(fromShare, 1, seconds, show).SetEase(Ease::Linear).SetOwner(progressBar);
}

void GroundLoader::SetActiveSprite(bool isCancelling) {
    cancelAnimationGroup->SetActive(isCancelling);
    SetProgressBarActive(!isCancelling);
    inActiveObject->SetActive(!isCancelling);
}

void GroundLoader::Reset() {
    fill.Kill();
    progressBar->FillAmount = 0;
    SetTriggerSprite();
    SetActiveSprite(false);
}

void GroundLoader::Look(const std::string& sprite) {
    if (!sprite.empty()) progressBar->Sprite = sprite;
}

} // namespace Game
