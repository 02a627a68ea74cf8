#pragma once
// The rectangle of an object of the interface. It hangs on its parent's: anchors are shares of the parent from its
// bottom left corner, the pivot is a share of itself, and y points up.
//
//     rect.Stretch(20);                                    // fills the parent, 20 units from each edge
//     rect.Pin({1, 1}, {-30, -30}, {120, 80});             // 120 × 80 in the top right corner
//
// The object's own position, rotation and scale stay usable: moving it moves the anchored position. In a canvas over
// the screen world positions are pixels from the bottom left corner; in one before a camera they are places in the
// world.

#include "Engine/Scene/Object.h"

namespace Engine {

class Canvas;
class Control;
struct Placement;

class RectTransform final : public Component {
public:
    Vector2 AnchorMin{0.5f, 0.5f}, AnchorMax{0.5f, 0.5f}, Pivot{0.5f, 0.5f};
    Vector2 AnchoredPosition;    // of the pivot, from its place between the anchors
    Vector2 SizeDelta{100, 100}; // more than the distance of the anchors
    REFLECT(RectTransform, AnchorMin, AnchorMax, Pivot, AnchoredPosition, SizeDelta)

    RectTransform* Parent() const; // none for the top of a canvas
    Vector2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    Rect Area() const; // in its own space: the pivot is at (0, 0)
    // Keeps the anchors and changes the size delta.
    void SetSize(Vector2 size);
    void SetWidth(float width) { SetSize({width, Height()}); }
    void SetHeight(float height) { SetSize({Width(), height}); }

    // Distances of the lower left and of the upper right corner from the anchors.
    void SetOffsets(Vector2 min, Vector2 max);

    void Stretch(float inset = 0) { Stretch(inset, inset, inset, inset); }
    void Stretch(float left, float top, float right, float bottom);
    void Pin(Vector2 corner, Vector2 position, Vector2 size); // anchors and pivot at one point of the parent

    // From its own space to pixels of the screen (y down), and the pixels it covers, turned ones with their
    // surroundings.
    Placement ToScreen() const;
    Rect ScreenRect() const;
    Vector2 ScreenToLocal(Vector2 pixels) const;

    // Brings the object's local position up to date. Layout does it in every frame for all that is visible.
    void Sync() { Sync(Reference()); }

    std::span<Control* const> Controls() const { return controls; }

    void OnMoved() override;

private:
    friend class Control;
    friend class Canvas;
    friend struct InterfaceWalk;

    Vector2 Reference() const; // where the pivot is, in the parent's space, when the anchored position is zero
    Vector2 Reference(const Rect& parent) const;
    void Sync(Vector2 reference);

    std::vector<Control*> controls; // of the same object, in their order
    Canvas* canvas = nullptr;       // of the same object
    bool moving = false;
    bool isCanvas = false; // the top of its tree: its size comes from the screen
};

} // namespace Engine
