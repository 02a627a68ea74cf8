#pragma once
// A number that runs from what it showed to what it is now: green while it rises, red while it falls.
//
//     TextAnimation::AnimateValue(powerTween, View->txtPower, shownPower, power, FormatPower, true);

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Text.h"

namespace Game::TextAnimation {

struct Colors {
    Color Increase{0, 1, 0, 1}, Decrease{1, 0, 0, 1}, Normal{1, 1, 1, 1};
};

// The caller keeps the tween and the value that is shown; a second call goes on from where the first one was to end.
void AnimateValue(Tween& running, const Ref<Text>& label, float& shown, float target,
                  std::function<std::string(float)> format, bool animateScale, Colors colors = {});

} // namespace Game::TextAnimation
