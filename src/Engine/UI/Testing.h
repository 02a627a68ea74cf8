#pragma once
// Test driver for screens: presses controls as a player does. Controls are found by name and touched at their position
// on the screen; if one is hidden, covered or outside the screen, the Error says why. A path may skip levels, and
// prefers visible controls: "ShopView/btnBuy" is the button of that screen, "btnBuy" that of the screen in front.
//
//     Press("Root/Panel/BtnOk");
//     EXPECT_EQ(TextOf("txtGold"), "120");
//
// Each function runs the interface's part of a frame. Destroyed objects are freed when the caller ends its frame.

#include "Engine/UI/Pointer.h"

namespace Engine::Testing {

Object& FindControl(std::string_view path);
template<class T> T& Find(std::string_view path) {
    if (T* found = FindControl(path).GetInChildren<T>(true)) return *found;
    throw Error("{0} has no {1}", path, TypeName<T>());
}

void Press(Object& object);
inline void Press(std::string_view path) { Press(FindControl(path)); }
// Drags from the middle of the object by `way`, in canvas units to the right and up, in several steps.
void Drag(Object& object, Vector2 way);
inline void Drag(std::string_view path, Vector2 way) { Drag(FindControl(path), way); }
void Type(std::string_view path, std::string_view text); // taps the field, types, and presses Enter

std::string TextOf(std::string_view path); // without tags
bool IsShown(std::string_view path);       // active and not transparent
Object* FindShown(std::string_view path);  // null if it doesn't exist or isn't visible; fast

// Layout check: reports overlapping controls, controls outside the screen and texts that don't fit; empty if there are
// none. Ignores what a panel covers.
std::string FindLayoutFaults(Object& root);

} // namespace Engine::Testing
