#pragma once
// How tests use screens: as a player does. Controls are found by their names and touched where they are drawn; one that is
// hidden, covered or outside the screen cannot be pressed, and the Error says why. A path may leave out what stands
// between its names, and leads to what is in sight, when there are several: "ShopView/btnBuy" is the button of that
// screen, "btnBuy" the one of the screen in front.
//
//     Press("Root/Panel/BtnOk");
//     EXPECT_EQ(TextOf("txtGold"), "120");
//
// Each of these runs the interface's part of a frame. Objects destroyed on the way go when the caller ends its frame.

#include "Engine/UI/Pointer.h"

namespace Engine::Testing {

Object& FindControl(std::string_view path);
template<class T> T& Find(std::string_view path) {
    if (T* found = FindControl(path).GetInChildren<T>(true)) return *found;
    throw Error("{0} has no {1}", path, TypeName<T>());
}

void Press(Object& object);
inline void Press(std::string_view path) { Press(FindControl(path)); }
// From the middle of the object by so many units of its canvas, right and up; in some steps, as fingers move.
void Drag(Object& object, Vector2 way);
inline void Drag(std::string_view path, Vector2 way) { Drag(FindControl(path), way); }
void Type(std::string_view path, std::string_view text); // taps it, types, and presses Enter

std::string TextOf(std::string_view path); // without tags
bool IsShown(std::string_view path);       // active and not transparent
Object* FindShown(std::string_view path);  // none when there is no such thing, or nobody sees it; quick

// Every pair of visible controls that lie on each other without one carrying the other, and every one that reaches out of
// the screen or holds a text too large for it; empty when all is well. What lies behind a panel does not count.
std::string FindLayoutFaults(Object& root);

} // namespace Engine::Testing
