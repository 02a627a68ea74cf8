/*
 * Draws a circular progress bar at a place, next to one object for the waiting state and one for
 * cancelling. Binding fits it to the trigger range and resets it; afterwards the share is either
 * set at once or run up to 1 by a tween. Both ways end in Fill.
 */
#include "Game/WayfarWorld/InteractivePoint/GroundLoader.h"

#include "Game/WayfarWorld/POIModule/Components.h"

namespace Game {

void GroundLoader::BindEntity(World& world, Entity entity) {
    // An entity without PoiCommonComponent leaves the scale as it is.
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
    Fill(std::clamp(share, 0.f, 1.f));
    inActiveObject->SetActive(true);
    if (share > 0) SetProgressBarActive(true);
}

void GroundLoader::StartLoaderProgress(float fromShare, float seconds) {
    // Comes first because it kills a tween that is still running. It leaves the bar's visibility
    // alone at a share of 0, hence the extra call below.
    SetLoaderValue(fromShare);
    SetProgressBarActive(true);
    fill = Tween::Float(fromShare, 1, seconds, [this](float share) { Fill(share); })
               .SetEase(Ease::Linear)
               .SetOwner(progressBar);
}

void GroundLoader::SetActiveSprite(bool isCancelling) {
    cancelAnimationGroup->SetActive(isCancelling);
    SetProgressBarActive(!isCancelling);
    inActiveObject->SetActive(!isCancelling);
}

void GroundLoader::Reset() {
    fill.Kill();
    Fill(0);
    SetTriggerSprite();
    SetActiveSprite(false);
}

void GroundLoader::Hide() {
    // Has to come first: it switches the bar and inActiveObject on, and the next two lines switch
    // them off again.
    SetActiveSprite(false);
    SetProgressBarActive(false);
    inActiveObject->SetActive(false);
}

// The part that is still missing is cut out, from the top against the clock.
void GroundLoader::Fill(float share) {
    progressBar->Material = std::make_shared<Material>();
    // A share of 0.25 gives _Arc2 = 270, a full one gives 0.
    progressBar->Material->Floats = {{"_Arc1", 0}, {"_Arc2", (1 - share) * 360}, {"_Angle", 90}};
}

void GroundLoader::Look(const std::string& sprite) {
    if (!sprite.empty()) progressBar->Sprite = sprite;
}

} // namespace Game
