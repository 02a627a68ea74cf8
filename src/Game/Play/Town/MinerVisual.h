#pragma once
// What is seen at ore on the way: while it grows again, a clock that runs out; while somebody from the town works it, how
// he comes out with his lantern and goes back in.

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
    Ref<Image> cdImage;                      // of the clock: what is left
    float walkTime = 2, walkDistance = 2.8f; // seconds, metres to his right
    REFLECT(MinerVisualController, workerVisual, minerLight, clock, cdImage, walkTime, walkDistance)

    void StartCdCountdown(float share, float seconds); // of the whole time; both are left
    void StartProductionPhase(bool loop);
    void ProductionPhaseEnd();

    void BindEntity(World& world, Entity entity) override { LinkView(world, entity, *this); }
    void Awake() override;
    void OnDisable() override;

private:
    Vector3 door; // where the worker comes out
    Sequence work;
    Tween countdown;
};

// Tells each of them how its ore stands.
class ShowMinedOreSystem final : public System {
public:
    static constexpr auto Order = In<PresentationGroup>;

    explicit ShowMinedOreSystem(MinerManager& miners) : miners(miners) {}
    void OnUpdate() override;

private:
    MinerManager& miners;
};

} // namespace Game
