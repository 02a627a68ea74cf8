/*
 * Controls the ring of a POI by switching its three parts: progress bar, idle object and cancel
 * group. Binding to an entity sets the size and then resets the ring to its idle look.
 */
#include "Game/World/InteractivePoint/GroundLoader.h"

#include "Game/World/POIModule/Components.h"

namespace Game {

void GroundLoader::BindEntity(World& world, Entity entity) {
    if (const auto* place = world.Find<PoiCommonComponent>(entity)) Resize(place->TriggerRange);
    LinkView(world, entity, *this);
    Reset();
}

void GroundLoader::Resize(float range) {
    // A range of 3 with a `baseRange` of 0.5 gives a scale of 1.5.
    const float scale = range * baseRange;
    Owner().SetLocalScale({scale, scale, scale});
}

void GroundLoader::SetLoaderValue(float share) {
    progressBar->SetValuePercent(share);
    inActiveObject->SetActive(true);
    // A share of 0 leaves the bar's visibility as it was.
    if (share > 0) SetProgressBarActive(true);
}

void GroundLoader::StartLoaderProgress(float fromShare, float seconds) {
    inActiveObject->SetActive(true);
    progressBar->StartProgress(fromShare, seconds);
}

void GroundLoader::SetActiveSprite(bool isCancelling) {
    cancelAnimationGroup->SetActive(isCancelling);
    SetProgressBarActive(!isCancelling);
    inActiveObject->SetActive(!isCancelling);
}

void GroundLoader::Reset() {
    progressBar->SetValuePercent(0);
    SetTriggerSprite();
    SetActiveSprite(false);
}

void GroundLoader::Hide() {
    // Must come first, as it switches on the bar and the idle object, which the next two lines
    // hide.
    SetActiveSprite(false);
    SetProgressBarActive(false);
    inActiveObject->SetActive(false);
}

void GroundLoader::Look(const std::string& sprite) {
    if (!sprite.empty()) progressBar->Owner().Require<SpriteRenderer>().Sprite = sprite;
}

} // namespace Game
