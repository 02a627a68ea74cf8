#pragma once
// View of mined ore: cooldown clock, or a worker who walks out and in while the town processes it.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Tween.h"
#include "Engine/Entities/System.h"
#include "Engine/UI/Image.h"
#include "Foundation/EntityCore/EntityViews.h"

namespace Game {

class MinerManager;

class MinerVisualController final : public Component, public IEntityViewMono {
public:
    Ref<SkeletonView> workerVisual;
    Ref<Object> minerLight, clock;
    Ref<Image> cdImage;                      // remaining share of the cooldown
    float walkTime = 2, walkDistance = 2.8f; // seconds; metres to the right
    REFLECT(MinerVisualController, workerVisual, minerLight, clock, cdImage, walkTime, walkDistance)

    void StartCdCountdown(float share, float seconds); // remaining share of the cooldown, and seconds
    void StartProductionPhase(bool loop);
    void ProductionPhaseEnd();

    void BindEntity(World& world, Entity entity) override { LinkView(world, entity, *this); }
    void Awake() override;
    void OnDisable() override;

private:
    Vector3 door; // start of the worker's walk
    Sequence work;
    Tween countdown;
};

// Starts the clock or the worker's animation when a view has been linked.
class ShowMinedOreSystem final : public System {
public:
    static constexpr auto Order = In<PresentationGroup>;

    explicit ShowMinedOreSystem(MinerManager& miners) : miners(miners) {}
    void OnUpdate() override;

private:
    MinerManager& miners;
};

} // namespace Game
