#pragma once
// Virtual joystick that steers the hero. It appears under the finger, or has a fixed place.

#include "Engine/UI/Control.h"
#include "Engine/UI/Pointer.h"

namespace Engine {

class Joystick : public Control,
                 public ITakesTheRest,
                 public IPointerDown,
                 public IPointerUp,
                 public IPotentialDrag,
                 public IDrag {
public:
    Ref<RectTransform> Background, Handle; // Handle is a child of Background
    float Radius = 130;                    // how far the handle moves, in units
    float DeadZone = 0.1f;                 // smaller deflections give 0
    bool Floating = true;
    bool HideWhenIdle = false;
    bool Blocked = false; // ignores touches
    REFLECT(Joystick, Background, Handle, Radius, DeadZone, Floating, HideWhenIdle)

    Vector2 Value() const { return value; } // up to length 1, y up
    bool IsTouched() const { return touched; }

    bool IsTouchable() const override { return !Blocked; }
    void SetBlocked(bool isBlocked) { // also releases it; a thumb that is on it afterwards steers
        if (std::exchange(Blocked, isBlocked) != isBlocked) Rest();
    }
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.DragThreshold = {}; }
    void OnDrag(PointerEvent& event) override;
    void OnEnable() override { Rest(); }
    void OnDisable() override { Rest(); }

private:
    void Rest();
    void Follow(Vector2 pixels);
    // True for a second finger; its release may belong to a button.
    bool IsOther(const PointerEvent& event) const { return touched && event.Finger != finger; }

    Vector2 value, home;
    int finger = 0; // the finger that steers
    bool touched = false, hasHome = false;
};

} // namespace Engine
