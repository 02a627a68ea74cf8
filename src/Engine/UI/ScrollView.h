#pragma once
// Scroll view with inertia and elastic ends.

#include "Engine/UI/Control.h"
#include "Engine/UI/Listeners.h"
#include "Engine/UI/Pointer.h"

namespace Engine {

class ScrollView : public Control,
                   public IPotentialDrag,
                   public IBeginDrag,
                   public IDrag,
                   public IEndDrag,
                   public IScroll {
public:
    Ref<RectTransform> Content, Viewport; // without a viewport, the window is its own rectangle
    bool Horizontal = false, Vertical = true;
    bool DragEnabled = true, WheelEnabled = true;
    bool Inertia = true, Elastic = true;
    float Slowdown = 0.135f; // share of the speed left after one second
    float WheelStep = 120;
    REFLECT(ScrollView, Content, Viewport, Horizontal, Vertical, DragEnabled, WheelEnabled, Inertia, Elastic, Slowdown,
            WheelStep)

    // Distance that the content has scrolled, right and down.
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    Vector2 MaxPosition() const; // zero if everything fits
    // From 0 to 1. Vertically, 1 is the top.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 normalized);
    Vector2 WindowSize() const;
    Vector2 Velocity; // units per second, in the directions of Position
    bool IsDragged() const { return dragged; }
    void Stop() { Velocity = {}; }

    Listeners<Vector2> OnScrolled; // gets the normalised position

    bool IsTouchable() const override { return true; }
    void Update() override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void OnDisable() override { dragged = false, Velocity = {}; }

protected:
    virtual void OnPositionChanged() {}

private:
    RectTransform& Window() const { return Viewport ? *Viewport : Transform(); }
    void MoveTo(Vector2 position);

    bool dragged = false, placed = false;
    Vector2 grip, start; // of the finger and of the content, when the drag began
    Vector2 last;        // position in the last frame
};

} // namespace Engine
