#pragma once
// Layout and drawing of the whole interface, once a frame after the late update:
//
//     Interface::Layout();
//     const DrawList& list = Interface::Draw();
//
// There are no dirty flags: each frame is compared with the last one. Headless runs need Layout, too, since it also
// computes the positions of interface objects in the world.

#include "Engine/Scene/Ref.h"
#include "Engine/UI/DrawList.h"

namespace Engine {

class Object;
class RectTransform;
struct DrawState;

struct Interface {
    // In pixels. The safe area is the part without notches and rounded corners, from the top left; empty: the whole
    // screen.
    static void SetScreen(Vector2 size, Rect safeArea = {});
    static Vector2 ScreenSize();
    static Rect SafeArea();

    static void Layout();
    // Everything visible at the last layout, from back to front. Valid until the next layout.
    static const DrawList& Draw();

    // Hit test: all objects at a point of the screen that take touches, topmost first.
    static void FindUnder(Vector2 pixels, std::vector<Ref<Object>>& found);
    // The drawing state inherited from all parents, including the rectangle's own groups and masks.
    static DrawState StateOf(const RectTransform& rect);
};

} // namespace Engine
