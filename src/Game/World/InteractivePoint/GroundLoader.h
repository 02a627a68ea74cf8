#pragma once
// The ring on the ground around a place: as large as the place reaches, it fills while the hero stands in it.
//
//     ring < GroundLoader

#include "Foundation/EntityCore/EntityViews.h"
#include "Game/World/InteractivePoint/CircleProgressBar3D.h"

namespace Game {

class GroundLoader final : public Component, public IEntityViewMono {
public:
    Ref<CircleProgressBar3D> progressBar;
    Ref<Object> inActiveObject, cancelAnimationGroup; // the ring itself; what shows while the hero is about to lose it
    std::string ConpleteSprite, TriggerSprite;        // looks of the filling
    float baseRange = 1;                              // its scale for a place that reaches one metre
    REFLECT(GroundLoader, progressBar, inActiveObject, cancelAnimationGroup, ConpleteSprite, TriggerSprite, baseRange)

    void Resize(float range);
    void SetLoaderValue(float share);
    void StartLoaderProgress(float fromShare, float seconds);
    void SetCompleteSprite() { Look(ConpleteSprite); }
    void SetTriggerSprite() { Look(TriggerSprite); }
    void SetProgressBarActive(bool isActive) { progressBar->SetActive(isActive); }
    void SetActiveSprite(bool isCancelling);
    void SetImgInActive(bool isActive) { inActiveObject->SetActive(!isActive); }
    void Reset();
    void Hide(); // until the next reset: there is nothing to begin here

    void BindEntity(World& world, Entity entity) override;

private:
    void Look(const std::string& sprite);
};

} // namespace Game
