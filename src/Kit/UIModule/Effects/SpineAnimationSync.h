#pragma once

#include "Engine/Animation/SkeletonView.h"

namespace Kit {

// Figures that do the same are in step, also when one screen takes the place of another:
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
