/*
 * Turns the touch of one finger into a vector of length up to 1. A press claims the finger and may
 * move the background under it, Follow updates value and handle from a position, and Rest resets
 * them on release, enabling, disabling or a change of blocking.
 */
#include "Engine/UI/Joystick.h"

namespace Engine {

void Joystick::OnPointerDown(PointerEvent& event) {
    if (IsOther(event)) return;
    touched = true;
    finger = event.Finger;
    if (Background) {
        Background->Owner().SetActive(true);
        if (Floating) {
            // The resting place is stored at the first such press only; Rest returns the
            // background there.
            if (!std::exchange(hasHome, true)) home = Background->AnchoredPosition;
            // Centres the background under the finger, whatever its pivot is.
            Vector2 middle = Background->ScreenToLocal(event.Position) - Background->Area().Center();
            Background->AnchoredPosition += middle;
        }
    }
    Follow(event.Position);
}

void Joystick::OnPointerUp(PointerEvent& event) {
    if (!IsOther(event)) Rest();
}
void Joystick::OnDrag(PointerEvent& event) {
    if (Blocked || IsOther(event)) return;
    if (!touched) { // it was hidden briefly while the finger stayed down
        PointerEvent press = event;
        press.Position = event.PressPosition;
        OnPointerDown(press);
    }
    Follow(event.Position);
}

void Joystick::Follow(Vector2 pixels) {
    const RectTransform& base = Background ? *Background : Transform();
    // At a Radius of 130, an offset of 65 gives 0.5, and 260 gives 2, which is cut to 1. The dead
    // zone below zeroes the value, while the handle still moves.
    Vector2 away = (base.ScreenToLocal(pixels) - base.Area().Center()) / std::max(Radius, 1.f);
    float length = Length(away);
    if (length > 1) away = away / length;
    value = length < DeadZone ? Vector2{} : away;
    if (Handle) Handle->AnchoredPosition = away * Radius;
}

void Joystick::Rest() {
    touched = false;
    value = {};
    if (Handle) Handle->AnchoredPosition = {};
    if (Background && hasHome) Background->AnchoredPosition = home;
    if (Background && HideWhenIdle && Background->Owner().IsAlive()) Background->Owner().SetActive(false);
}

} // namespace Engine
