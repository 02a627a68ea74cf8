#pragma once
// Footstep sounds and dust by ground type. Animations emit the event ("event 0.03 step"), `LandPlan::FootingAt` returns
// the ground. Dust is a child of the trail, named like the ground:
//
//     trailObject
//         path  Particles PlayOnEnable=false Burst=3

#include "Engine/Animation/SkeletonView.h"

namespace Game {

class Footsteps final : public Component {
public:
    Ref<SkeletonView> skeletonAnimation;
    Ref<Object> trailObject;
    REFLECT(Footsteps, skeletonAnimation, trailObject)

    void OnEnable() override;
    void OnDisable() override { steps = {}; }

private:
    void Step() const;

    Subscription steps;
};

} // namespace Game
