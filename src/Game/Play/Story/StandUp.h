#pragma once
// Somebody lies there as he has fallen, and gets up after a while.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Async/Task.h"

namespace Game {

class SpineAnimationMixer final : public Component {
public:
    Ref<SkeletonView> skeletonAnimation;                          // the one beside it unless another is named
    std::string deadAnim = "death2_lv99", idleAnim = "idle_lv99"; // figures know them by their words
    float delayBeforeStandUp = 1, mixDuration = 2;                // seconds
    float startFromPercent = 0.8f; // of the fall: what is seen of it again before he gets up
    REFLECT(SpineAnimationMixer, skeletonAnimation, deadAnim, idleAnim, delayBeforeStandUp, mixDuration,
            startFromPercent)

    void Awake() override; // he lies there
    void OnDestroy() override { cts.Cancel(); }
    Task<> PlayStandUpAsync();

private:
    std::shared_ptr<TrackEntry> Play(const std::string& animation, bool loops, float startTime);

    CancelSource cts;
};

} // namespace Game
