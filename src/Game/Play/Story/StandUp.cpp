/*
 * Shows a figure in the end pose of its death animation, then replays the last part of it and
 * blends to idle. Awake must run first, because it finds the skeleton that PlayStandUpAsync needs;
 * without one, neither plays anything.
 */
#include "Game/Play/Story/StandUp.h"

#include "Engine/Async/Loop.h"

namespace Game {

void SpineAnimationMixer::Awake() {
    if (!skeletonAnimation) skeletonAnimation = Owner().Get<SkeletonView>();
    if (!skeletonAnimation) return;
    if (const auto* dead = skeletonAnimation->Data().Find(deadAnim)) Play(deadAnim, false, dead->Duration);
}

Task<> SpineAnimationMixer::PlayStandUpAsync() {
    if (!skeletonAnimation) co_return;
    const CancelToken token = cts.Token();
    co_await Delay(delayBeforeStandUp, token);
    const auto* dead = skeletonAnimation->Data().Find(deadAnim);
    if (!dead) {
        skeletonAnimation->Animation().Clear(0);
        co_return;
    }
    // With 0.8 and an animation of 2 seconds, the replay starts at 1.6 seconds.
    auto fall = Play(deadAnim, false, startFromPercent * dead->Duration);
    auto lies = [fall] { return fall->HasEnded; };
    co_await Until(lies, token);
    Play(idleAnim, true, 0);
}

std::shared_ptr<TrackEntry> SpineAnimationMixer::Play(const std::string& animation, bool loops, float startTime) {
    auto entry = skeletonAnimation->Animation().Set(0, animation, loops);
    entry->MixDuration = mixDuration;
    entry->TrackTime = startTime;
    return entry;
}

} // namespace Game
