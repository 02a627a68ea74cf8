/*
 * Computes sizes and positions from anchors, pivot and offsets, asking the chain of parents each
 * time instead of caching. Positions flow both ways: Sync writes the anchored position to the
 * object, and OnMoved turns a move of the object back into an anchored position. `moving` keeps
 * the second from answering the first. The root of a canvas takes no part in this, and its
 * SizeDelta is its size.
 */
#include "Engine/UI/RectTransform.h"

#include "Engine/UI/Canvas.h"
#include "Engine/UI/Control.h"
#include "Engine/UI/Interface.h"

namespace Engine {

RectTransform* RectTransform::Parent() const {
    if (isCanvas) return nullptr;
    Object* parent = Owner().Parent();
    return parent ? parent->Get<RectTransform>() : nullptr;
}

Vector2 RectTransform::Size() const {
    if (isCanvas) return SizeDelta;
    if (AnchorMin == AnchorMax) return SizeDelta;
    RectTransform* parent = Parent();
    return parent ? parent->Size() * (AnchorMax - AnchorMin) + SizeDelta : SizeDelta;
}

Rect RectTransform::Area() const {
    Vector2 size = Size();
    return {-Pivot.x * size.x, -Pivot.y * size.y, size.x, size.y};
}

// Anchors may contribute to the size, so the difference is added: stretched over 1000 units with a
// SizeDelta of -40 it is 960 wide, and setting 500 gives -40 + 500 - 960 = -500.
void RectTransform::SetSize(Vector2 size) { SizeDelta += size - Size(); }

void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
    SizeDelta = max - min;
    // Depends on the current pivot: insets of 20 give a SizeDelta of -40, and with the pivot in
    // the middle 20 - 40 × 0.5 = 0.
    AnchoredPosition = min + SizeDelta * Pivot;
}

void RectTransform::Stretch(float left, float top, float right, float bottom) {
    AnchorMin = {0, 0};
    AnchorMax = {1, 1};
    SetOffsets({left, bottom}, {-right, -top});
}

void RectTransform::Pin(Vector2 corner, Vector2 position, Vector2 size) {
    AnchorMin = AnchorMax = Pivot = corner;
    AnchoredPosition = position;
    SizeDelta = size;
}

Vector2 RectTransform::Reference(const Rect& parent) const {
    return Vector2{parent.x, parent.y} +
           Vector2{parent.width, parent.height} * (AnchorMin + (AnchorMax - AnchorMin) * Pivot);
}

Vector2 RectTransform::Reference() const {
    RectTransform* parent = Parent();
    return parent ? Reference(parent->Area()) : Vector2{};
}

void RectTransform::Sync(Vector2 reference) {
    if (isCanvas) return;
    Vector3 now = Owner().LocalPosition();
    Vector2 place = reference + AnchoredPosition;
    if (now.x == place.x && now.y == place.y) return;
    moving = true;
    Owner().SetLocalPosition({place.x, place.y, now.z});
    moving = false;
}

void RectTransform::OnMoved() {
    if (moving || isCanvas) return;
    Vector3 now = Owner().LocalPosition();
    AnchoredPosition = Vector2{now.x, now.y} - Reference();
}

Placement RectTransform::ToScreen() const {
    if (isCanvas) return Owner().Get<Canvas>()->ToScreen();
    RectTransform* parent = Parent();
    // Without a parent, positions count from the bottom left corner of the screen, so y is flipped
    // and moved by the screen's height.
    Placement above = parent ? parent->ToScreen() : Placement{{1, 0}, {0, -1}, {0, Interface::ScreenSize().y}};
    return above * Canvas::LocalPlacement(Owner(), Reference() + AnchoredPosition);
}

Rect RectTransform::ScreenRect() const { return Canvas::Surround(ToScreen(), Area()); }

Vector2 RectTransform::ScreenToLocal(Vector2 pixels) const { return Inverse(ToScreen()).Point(pixels); }

} // namespace Engine
