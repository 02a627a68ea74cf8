#pragma once
// Figure that lies in its death pose and stands up after a delay.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Async/Task.h"

namespace Game {

class SpineAnimationMixer final : public Component {
public:
    Ref<SkeletonView> skeletonAnimation;                          // default: the one of the same object
    std::string deadAnim = "death2_lv99", idleAnim = "idle_lv99"; // found by the words in them, see SkeletonData::Find
    float delayBeforeStandUp = 1, mixDuration = 2;                // seconds
    float startFromPercent = 0.8f; // the death animation is played again from here, before the figure stands up
    REFLECT(SpineAnimationMixer, skeletonAnimation, deadAnim, idleAnim, delayBeforeStandUp, mixDuration,
            startFromPercent)

    void Awake() override; // shows the death pose
    void OnDestroy() override { cts.Cancel(); }
    Task<> PlayStandUpAsync();

private:
    std::shared_ptr<TrackEntry> Play(const std::string& animation, bool loops, float startTime);

    CancelSource cts;
};

} // namespace Game
