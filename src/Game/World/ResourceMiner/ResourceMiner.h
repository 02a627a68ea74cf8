#pragma once
// Mineable ore, a kind of POI: three locks to break, then a cooldown. This module holds only what other POIs don't
// need.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Inject/Container.h"
#include "Foundation/REDIzar/ViewSystems/StatView.h"
#include "Game/World/InteractivePoint/InteractiveButton.h"

namespace Game {

// View of a lock, which cracks in stages as its health drops.
class MinerLockVisualController final : public OnStatChangeExecutor {
public:
    Ref<SkeletonView> minerLockSpine;
    REFLECT(MinerLockVisualController, minerLockSpine)

    std::span<const Name> StatNames() const override;
    void InitStatView(const StatDataElement& stat) override;
    void UpdateStatView(const StatDataElement& stat, float changedValue) override;
    void OnDisable() override { lastStage = 0; }

private:
    int lastStage = 0;
    float health = 0; // full health
};

// Remaining cooldown, shown above depleted ore. It cannot be tapped.
class MinerResourceKey final : public InteractHandler {
public:
    REFLECT(MinerResourceKey)

    bool CanShowButton() const override { return SecondsLeft() > 0; }
    bool InteractCondition() const override { return false; }
    void OnEnterFocus() override;
    void OnStayFocus() override;

private:
    bool BindEntityInternal(World& world, Entity entity) override;
    int64_t SecondsLeft() const;

    int64_t shown = 0;
};

void InstallResourceMiner(Container& project);

} // namespace Game
