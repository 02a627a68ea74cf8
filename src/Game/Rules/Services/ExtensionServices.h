#pragma once
// Small conversions for screens and things in the world.

#include "Engine/Base/Math.h"

namespace Game::ExtensionServices {

Color ConvertStringToColor(std::string_view code); // white when it is no colour
std::string UpdateTimerText(float seconds);        // 01:40; whole hours are not shown
// The place of one of `total` things that stand around a centre.
Vector3 GetSurroundObjectPosition(Vector3 center, float radius, int order, int total);

} // namespace Game::ExtensionServices
