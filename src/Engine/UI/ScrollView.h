#pragma once
// A window onto something larger. It is dragged and thrown, and swings back at its ends.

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
    Ref<RectTransform> Content, Viewport; // without a viewport its own rectangle is the window
    bool Horizontal = false, Vertical = true;
    bool DragEnabled = true, WheelEnabled = true;
    bool Inertia = true, Elastic = true;
    float Slowdown = 0.135f; // the share of its speed that is left after a second
    float WheelStep = 120;
    REFLECT(ScrollView, Content, Viewport, Horizontal, Vertical, DragEnabled, WheelEnabled, Inertia, Elastic, Slowdown,
            WheelStep)

    // How far the content has moved from its start, right and down.
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    Vector2 MaxPosition() const; // zero where everything fits
    // From 0 to 1; vertically 1 is the top, as players of lists count it.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 normalized);
    Vector2 WindowSize() const;
    Vector2 Velocity; // units a second, like Position
    bool IsDragged() const { return dragged; }
    void Stop() { Velocity = {}; }

    Listeners<Vector2> OnScrolled; // the normalised position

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
    Vector2 grip, start; // where the finger took hold, and the position then
    Vector2 last;        // of the frame before
};

} // namespace Engine
