#pragma once
// Ore on the way: locks to break, and then time until it has grown again. What happens there is told like that of every
// place (POIModule); here is what only ore needs.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Inject/Container.h"
#include "Foundation/REDIzar/ViewSystems/StatView.h"

namespace Game {

// A lock that cracks, the more it is beaten.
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
    float health = 0; // when it was whole
};

void InstallResourceMiner(Container& project);

} // namespace Game
