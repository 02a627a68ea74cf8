#pragma once
// Ring on the ground around a POI: shows its range, and fills as a progress bar while the hero stands in it.
//
//     ring < GroundLoader

#include "Foundation/EntityCore/EntityViews.h"
#include "Game/World/InteractivePoint/CircleProgressBar3D.h"

namespace Game {

class GroundLoader final : public Component, public IEntityViewMono {
public:
    Ref<CircleProgressBar3D> progressBar;
    Ref<Object> inActiveObject, cancelAnimationGroup; // shown while the POI is idle; while it is active
    std::string ConpleteSprite, TriggerSprite;        // sprites of the progress bar
    float baseRange = 1;                              // scale at a range of 1 m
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
    void Hide(); // until the next `Reset`: the POI cannot be activated

    void BindEntity(World& world, Entity entity) override;

private:
    void Look(const std::string& sprite);
};

} // namespace Game
