#pragma once
// Views of the defended object's health: length of its bar, and damage stages of its figure. Both are components of its
// view, below the StatView that calls them.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/UI/RectTransform.h"
#include "Foundation/REDIzar/ViewSystems/StatView.h"

namespace Game {

// Scales the health bar's width with the maximum health.
class DefendObjectHpBarWidthExecutor final : public OnStatChangeExecutor {
public:
    Ref<RectTransform> barRoot;
    float maxWidthScale = 2.5f;
    float baseWidth = 0; // at the initial maximum health; 0: the width in the template
    REFLECT(DefendObjectHpBarWidthExecutor, barRoot, maxWidthScale, baseWidth)

    std::span<const Name> StatNames() const override;
    void InitStatView(const StatDataElement& maxHealth) override;
    void UpdateStatView(const StatDataElement& maxHealth, float) override { ApplyWidth(maxHealth.CurrentValue()); }

private:
    void ApplyWidth(float maxHealth);
    float baselineMaxHp = 0;
};

// Animations by percentage of health, highest stage first: "75_idle" plays until health is down to the next stage.
// "75_damaged" plays over it at a hit, "75_transition" when the stage begins or ends. Missing animations are skipped.
class DefendObjectSpineExecutor final : public OnStatChangeExecutor {
public:
    Ref<SkeletonView> skeletonAnimation;
    std::vector<int> stageThresholds{100, 75, 50, 25, 0};
    int finalStageBoundary = 5; // percent: at or below it the last stage begins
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
    std::string Find(int stage, std::string_view kind) const; // empty: the skeleton has no such animation

    float currentHp = 0, maxHp = 0;
    int currentStage = -1; // -1: no health received yet
};

} // namespace Game
