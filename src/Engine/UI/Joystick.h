#pragma once
// The stick that steers the hero. It appears where the finger comes down, or stays in its place.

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
    Ref<RectTransform> Background, Handle; // the handle lies in the background
    float Radius = 130;                    // how far the handle goes, in units
    float DeadZone = 0.1f;                 // smaller deflections count as none
    bool Floating = true;
    bool HideWhenIdle = false;
    bool Blocked = false; // nobody can touch it
    REFLECT(Joystick, Background, Handle, Radius, DeadZone, Floating, HideWhenIdle)

    Vector2 Value() const { return value; } // up to length 1, y up
    bool IsTouched() const { return touched; }

    bool IsTouchable() const override { return !Blocked; }
    void SetBlocked(bool isBlocked) { // and lets go of it
        Blocked = isBlocked;
        if (Blocked) Rest();
    }
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.UseDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;
    void OnEnable() override { Rest(); }
    void OnDisable() override { Rest(); }

private:
    void Rest();
    void Follow(Vector2 pixels);
    // Beside the one that steers; it may have missed a button.
    bool IsOther(const PointerEvent& event) const { return touched && event.Finger != finger; }

    Vector2 value, home;
    int finger = 0; // that steers
    bool touched = false, hasHome = false;
};

} // namespace Engine
