#include "Game/Screens/Widgets/ToggleSwitch.h"

#include "Engine/Base/Log.h"

namespace Game {

void ToggleSwitch::Awake() {
    slider = Owner().Get<Slider>();
    if (!slider) return Log::Error("No slider found!");
    slider->Interactable = false; // the whole switch handles the touch
    slider->DisabledColor = slider->NormalColor;
    Show(CurrentValue);
}

void ToggleSwitch::SetState(bool isOn) {
    Change(isOn);
    Show(CurrentValue);
}

void ToggleSwitch::SetStateAndStartAnimation(bool isOn) {
    sliding.Kill();
    const float from = slider ? slider->Value : 0;
    Change(isOn);
    if (!slider || animationDuration <= 0 || !IsActiveAndEnabled()) return Show(CurrentValue);
    auto step = [this](float share) {
        slider->Value = share;
        if (fillImage) fillImage->FillAmount = share;
        if (transitionEffect) transitionEffect();
    };
    sliding = Tween::Float(from, CurrentValue, animationDuration, step)
                  .SetEase(Curve{slideEase})
                  .SetOwner(Ref(this))
                  .SetUnscaled();
}

// Most swipes end beside the switch, where their release clicks nothing. Those along a list are no swipes.
void ToggleSwitch::OnDrag(PointerEvent& event) {
    const Vector2 way = event.Position - event.PressPosition;
    const float half = Owner().Require<RectTransform>().ScreenRect().width / 2;
    if (!event.CanClick || std::abs(way.x) < std::max(half, std::abs(way.y))) return;
    event.CanClick = false; // a swipe to the right never switches off, even if it ends on the switch
    if ((way.x > 0) != CurrentValue) Toggle();
}

void ToggleSwitch::Change(bool isOn) {
    if (std::exchange(CurrentValue, isOn) != isOn) (isOn ? onToggleOn : onToggleOff).Invoke();
}

void ToggleSwitch::Show(float share) {
    sliding.Kill();
    if (slider) slider->Value = share;
    if (fillImage) fillImage->FillAmount = share;
}

} // namespace Game
