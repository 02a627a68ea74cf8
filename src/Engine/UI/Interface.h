#pragma once
// The whole interface as the application sees it, once a frame after the late update:
//
//     Interface::Layout();
//     const DrawList& list = Interface::Draw();
//
// Nothing needs to be marked as changed: what stayed the same is only compared. Runs without a window need Layout, too:
// it gives all objects of the interface their places in the world.

#include "Engine/Scene/Ref.h"
#include "Engine/UI/DrawList.h"

namespace Engine {

class Object;
class RectTransform;
struct DrawState;

struct Interface {
    // In pixels. The safe area is what notches and rounded corners leave free, from the top left; empty means all.
    static void SetScreen(Vector2 size, Rect safeArea = {});
    static Vector2 ScreenSize();
    static Rect SafeArea();

    static void Layout();
    // Everything that was visible at the last layout, from back to front. Good until the next one.
    static const DrawList& Draw();

    // Everything under a place of the screen that takes touches, topmost first.
    static void FindUnder(Vector2 pixels, std::vector<Ref<Object>>& found);
    // What a rectangle gets from all that is above it, its own groups and masks included.
    static DrawState StateOf(const RectTransform& rect);
};

} // namespace Engine
