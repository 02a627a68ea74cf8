#pragma once
// The steps of a figure are heard, softly: on grass, on a path, on planks, at the water. Its animations say when a foot
// comes down ("event 0.03 step"), the land says on what (LandPlan::FootingAt). What the foot stirs up there is a child of
// the trail, named like the ground:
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
