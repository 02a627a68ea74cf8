#pragma once
// Layout rectangle of an interface object, relative to its parent: anchors are shares of the parent from its bottom
// left corner, the pivot is a share of the rectangle itself, and y points up.
//
//     rect.Stretch(20);                                    // fills the parent, 20 units from each edge
//     rect.Pin({1, 1}, {-30, -30}, {120, 80});             // 120 × 80 in the top right corner
//
// The object's own position, rotation and scale still work: moving it changes the anchored position. World positions
// are pixels from the bottom left corner in an overlay canvas, and positions in the scene in a camera canvas.

#include "Engine/Scene/Object.h"

namespace Engine {

class Canvas;
class Control;
struct Placement;

class RectTransform final : public Component {
public:
    Vector2 AnchorMin{0.5f, 0.5f}, AnchorMax{0.5f, 0.5f}, Pivot{0.5f, 0.5f};
    Vector2 AnchoredPosition;    // of the pivot, relative to its position between the anchors
    Vector2 SizeDelta{100, 100}; // size minus the distance of the anchors
    REFLECT(RectTransform, AnchorMin, AnchorMax, Pivot, AnchoredPosition, SizeDelta)

    RectTransform* Parent() const; // null for the root of a canvas
    Vector2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    Rect Area() const; // in local space: the pivot is at (0, 0)
    // Changes SizeDelta; the anchors stay.
    void SetSize(Vector2 size);
    void SetWidth(float width) { SetSize({width, Height()}); }
    void SetHeight(float height) { SetSize({Width(), height}); }

    // Distances of the lower left and the upper right corner from their anchors.
    void SetOffsets(Vector2 min, Vector2 max);

    void Stretch(float inset = 0) { Stretch(inset, inset, inset, inset); }
    void Stretch(float left, float top, float right, float bottom);
    void Pin(Vector2 corner, Vector2 position, Vector2 size); // puts anchors and pivot at the same point

    // Transform from local space to pixels (y down), and the bounding box in pixels.
    Placement ToScreen() const;
    Rect ScreenRect() const;
    Vector2 ScreenToLocal(Vector2 pixels) const;

    // Updates the object's local position. The layout calls it in every frame for everything visible.
    void Sync() { Sync(Reference()); }

    std::span<Control* const> Controls() const { return controls; }

    void OnMoved() override;

private:
    friend class Control;
    friend class Canvas;
    friend struct InterfaceWalk;

    Vector2 Reference() const; // position of the pivot in the parent when AnchoredPosition is zero
    Vector2 Reference(const Rect& parent) const;
    void Sync(Vector2 reference);

    std::vector<Control*> controls; // on the same object, in their order
    Canvas* canvas = nullptr;       // on the same object
    bool moving = false;
    bool isCanvas = false; // root of its tree: its size comes from the screen
};

} // namespace Engine
