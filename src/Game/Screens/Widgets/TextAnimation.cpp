/*
 * Counts a label from one number to another while it is tinted and, if wanted, enlarged. The
 * caller's `running` and `shown` carry the state between calls, so the function keeps none itself.
 */
#include "Game/Screens/Widgets/TextAnimation.h"

namespace Game {

void TextAnimation::AnimateValue(Tween& running, const Ref<Text>& label, float& shown, float target,
                                 std::function<std::string(float)> format, bool animateScale, Colors colors) {
    if (!label) return;
    if (shown == target) { // the animation to this value is already running
        // With no tween left to write the label, the text is set directly.
        if (!running) label->Value = format(target);
        return;
    }
    // Otherwise the old and the new count would both write the label.
    running.Kill();
    auto scale = [label, animateScale](float size, Ease ease) {
        if (animateScale) Tween::Scale(label->Owner(), {size, size, size}, 0.15f).SetEase(ease);
    };
    const Color changing = shown < target ? colors.Increase : colors.Decrease;
    running = Tween::Float(shown, target, 0.35f, [label, format](float value) { label->Value = format(value); })
                  .SetEase(Ease::OutCubic)
                  .SetOwner(label)
                  .OnPlay([=] {
                      label->Color = changing;
                      scale(1.2f, Ease::OutBack);
                  })
                  .OnComplete([=] {
                      label->Value = format(target);
                      label->Color = colors.Normal;
                      scale(1, Ease::InOutSine);
                  });
    // Set last, as the colour and the tween need the old value. It holds the target, not the
    // number on screen: after 100 to 150, a call with 170 counts from 150.
    shown = target;
}

} // namespace Game
