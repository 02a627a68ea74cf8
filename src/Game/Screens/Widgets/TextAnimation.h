#pragma once
// Animated number: counts from the old to the new value, green while rising, red while falling.
//
//     TextAnimation::AnimateValue(powerTween, View->txtPower, shownPower, power, FormatPower, true);

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Text.h"

namespace Game::TextAnimation {

struct Colors {
    Color Increase{0, 1, 0, 1}, Decrease{1, 0, 0, 1}, Normal{1, 1, 1, 1};
};

// The caller keeps the tween and the displayed value. A second call continues from the previous target.
void AnimateValue(Tween& running, const Ref<Text>& label, float& shown, float target,
                  std::function<std::string(float)> format, bool animateScale, Colors colors = {});

} // namespace Game::TextAnimation
