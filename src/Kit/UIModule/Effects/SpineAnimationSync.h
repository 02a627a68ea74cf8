#pragma once

#include "Engine/Animation/SkeletonView.h"

namespace Kit {

// Synchronises the animation time of figures that play the same animation, also across screens:
//
//     hero size=280,280  SkeletonView Address=Arthur  SkeletonGraphic  SpineAnimationSync animationName=Walk
class SpineAnimationSync final : public Component {
public:
    std::string animationName = "animation";
    REFLECT(SpineAnimationSync, animationName)

    void OnEnable() override;
    void OnDisable() override;
};

} // namespace Kit
