/*
 * Keeps looping figures with the same animation name in step. Enabled components register in the
 * shared activeInstances list, where a newcomer looks for a partner and copies its track time.
 * OnDisable must remove the entry, since the list holds plain pointers.
 */
#include "Kit/UIModule/Effects/SpineAnimationSync.h"

#include "Engine/Base/Clock.h"

namespace Kit {

static std::vector<SpineAnimationSync*> activeInstances;

void SpineAnimationSync::OnEnable() {
    activeInstances.push_back(this);
    auto* figure = Owner().Get<SkeletonView>();
    if (!figure || animationName.empty()) return;
    const auto entry = figure->Animation().Set(0, animationName, true);
    // A zero duration would make the fmod below return NaN.
    if (entry->Duration() <= 0) return;
    entry->MixDuration = 0;
    // The start for a figure without a partner: at game time 7.5 an animation of 2 seconds begins
    // at 1.5.
    entry->TrackTime = static_cast<float>(std::fmod(Clock::GameTime(), entry->Duration()));
    for (const SpineAnimationSync* other : activeInstances) {
        if (other == this || other->animationName != animationName) continue;
        auto* partner = other->Owner().Get<SkeletonView>();
        const auto walked = partner ? partner->Animation().Current(0) : nullptr;
        if (!walked) continue;
        entry->TrackTime = walked->TrackTime;
        return;
    }
}

void SpineAnimationSync::OnDisable() { std::erase(activeInstances, this); }

} // namespace Kit
