#pragma once
// How the mill shows what it has gone through. Both stand on its view, below the one that hears of its health.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/UI/RectTransform.h"
#include "Foundation/REDIzar/ViewSystems/StatView.h"

namespace Game {

// The more it can bear, the longer its bar.
class DefendObjectHpBarWidthExecutor final : public OnStatChangeExecutor {
public:
    Ref<RectTransform> barRoot;
    float maxWidthScale = 2.5f;
    float baseWidth = 0; // with what it could bear at first; 0: as the bar is
    REFLECT(DefendObjectHpBarWidthExecutor, barRoot, maxWidthScale, baseWidth)

    std::span<const Name> StatNames() const override;
    void InitStatView(const StatDataElement& maxHealth) override;
    void UpdateStatView(const StatDataElement& maxHealth, float) override { ApplyWidth(maxHealth.CurrentValue()); }

private:
    void ApplyWidth(float maxHealth);
    float baselineMaxHp = 0;
};

// It has looks for its health, the best one first: "75_idle" is seen down to the next one's number. "75_damaged" plays
// over it, "75_transition" when a look comes or goes; what the figure lacks is left out.
class DefendObjectSpineExecutor final : public OnStatChangeExecutor {
public:
    Ref<SkeletonView> skeletonAnimation;
    std::vector<int> stageThresholds{100, 75, 50, 25, 0};
    int finalStageBoundary = 5; // percent: above it is the last look but one
    float transitionMixDuration = 0.2f, damagedMixDuration = 0.1f;
    REFLECT(DefendObjectSpineExecutor, skeletonAnimation, stageThresholds, finalStageBoundary, transitionMixDuration,
            damagedMixDuration)

    std::span<const Name> StatNames() const override;
    void InitStatView(const StatDataElement& stat) override;
    void UpdateStatView(const StatDataElement& stat, float changedValue) override;

private:
    void Remember(const StatDataElement& stat);
    int ResolveStage() const;
    void TransitionToStage(int before, int now);
    void PlayDamaged();
    std::string Find(int stage, std::string_view kind) const; // empty: the figure has none

    float currentHp = 0, maxHp = 0;
    int currentStage = -1; // nothing is known yet
};

} // namespace Game
