/*
 * Shows the defended object's health in two ways, each as a listener that names its stats, takes
 * their first values in InitStatView and reacts to changes in UpdateStatView. The bar compares the
 * maximum health with the first one received and scales its width. The figure keeps the latest
 * health and maximum, turns their ratio into a stage and plays that stage's animations. Track 0
 * carries idles and transitions, track 1 the reaction to hits.
 */
#include "Game/Play/Defender/DefendObjectViews.h"

#include "Game/Rules/Sound/GameSoundServices.h"

namespace Game {

// ---- Health bar

std::span<const Name> DefendObjectHpBarWidthExecutor::StatNames() const {
    static const Name names[] = {StatName::MaxHealth};
    return names;
}

void DefendObjectHpBarWidthExecutor::InitStatView(const StatDataElement& maxHealth) {
    baselineMaxHp = maxHealth.CurrentValue();
    // Measured only while no width is known. A later call thus keeps the original width instead of
    // taking a bar that is already stretched as the new base.
    if (baseWidth <= 0 && barRoot) baseWidth = barRoot->Width();
    ApplyWidth(baselineMaxHp);
}

void DefendObjectHpBarWidthExecutor::ApplyWidth(float maxHealth) {
    if (!barRoot || baselineMaxHp <= 0 || baseWidth <= 0) return;
    // With a first maximum of 1000, 1500 makes the bar 1.5 times as wide, 4000 stops at
    // maxWidthScale, and 800 leaves the base width, since the factor is at least 1.
    barRoot->SetWidth(baseWidth * std::max(1.f, std::min(maxHealth / baselineMaxHp, maxWidthScale)));
}

// ---- Figure

std::span<const Name> DefendObjectSpineExecutor::StatNames() const {
    static const Name names[] = {StatName::Health, StatName::MaxHealth};
    return names;
}

void DefendObjectSpineExecutor::Remember(const StatDataElement& stat) {
    (stat.StatName == StatName::Health ? currentHp : maxHp) = stat.CurrentValue();
}

void DefendObjectSpineExecutor::InitStatView(const StatDataElement& stat) {
    Remember(stat);
    // The two stats arrive one by one. Until both are positive there is no percentage, and the
    // stage stays at -1, which also holds back UpdateStatView.
    if (currentHp <= 0 || maxHp <= 0) return;
    currentStage = ResolveStage();
    if (const std::string idle = Find(currentStage, "idle"); !idle.empty())
        skeletonAnimation->Animation().Set(0, idle, true);
}

void DefendObjectSpineExecutor::UpdateStatView(const StatDataElement& stat, float changedValue) {
    Remember(stat);
    if (currentStage < 0 || maxHp <= 0) return;
    if (stat.StatName == StatName::Health && changedValue != 0) PlayEffect(changedValue < 0 ? "mill_hit" : "mill_mend");
    // A hit that changes the stage plays only the transition; PlayDamaged is for hits within a
    // stage. Healing can change the stage too, back to a higher one.
    const int before = std::exchange(currentStage, ResolveStage());
    if (before != currentStage)
        TransitionToStage(before, currentStage);
    else if (changedValue < 0 && stat.StatName == StatName::Health)
        PlayDamaged();
}

// A stage lasts while the rounded percentage is above the next threshold; the last but one lasts
// until finalStageBoundary instead. With the default values 76% is stage 100, 75.4% rounds to 75
// and is stage 75, 6% is stage 25 and 5% is stage 0.
int DefendObjectSpineExecutor::ResolveStage() const {
    const double percent = RoundHalfEven(currentHp / maxHp * 100);
    for (size_t i = 0; i + 1 < stageThresholds.size(); ++i) {
        const int boundary = i + 2 == stageThresholds.size() ? finalStageBoundary : stageThresholds[i + 1];
        if (percent > boundary) return stageThresholds[i];
    }
    return stageThresholds.empty() ? 0 : stageThresholds.back();
}

// Also empty when there is no skeleton, so a caller with a name in hand may use skeletonAnimation
// without another check.
std::string DefendObjectSpineExecutor::Find(int stage, std::string_view kind) const {
    std::string name = Format("{0}_{1}", stage, kind);
    return skeletonAnimation && skeletonAnimation->Data().Has(name) ? name : std::string();
}

void DefendObjectSpineExecutor::TransitionToStage(int before, int now) {
    if (!skeletonAnimation) return;
    SkeletonAnimation& figure = skeletonAnimation->Animation();
    // Ends a hit reaction that still plays, which would otherwise lie over the transition.
    figure.Clear(1);
    bool isFirst = true;
    auto play = [&](const std::string& animation, bool loops, float mix) {
        if (animation.empty()) return;
        // The first animation that exists replaces the current one, and the others queue behind
        // it. From 100 to 75 that is "100_transition", "75_transition", then "75_idle" in a loop.
        // Stages skipped by a big hit are not played.
        if (std::exchange(isFirst, false))
            figure.Set(0, animation, loops)->MixDuration = mix;
        else
            figure.Queue(0, animation, loops);
    };
    play(Find(before, "transition"), false, transitionMixDuration);
    play(Find(now, "transition"), false, transitionMixDuration);
    play(Find(now, "idle"), true, 0);
}

// Ignored while the animation of the previous hit plays.
void DefendObjectSpineExecutor::PlayDamaged() {
    const std::string damaged = Find(currentStage, "damaged");
    if (damaged.empty()) return;
    SkeletonAnimation& figure = skeletonAnimation->Animation();
    if (const auto playing = figure.Current(1); playing && playing->Animation) return;
    figure.Set(1, damaged, false)->MixDuration = damagedMixDuration;
    // Fades the reaction out after it has played, so that track 0 shows alone again.
    figure.QueueEmpty(1, damagedMixDuration);
}

} // namespace Game
