#pragma once
// Helper functions: parse a colour, format a countdown, name a rarity, place objects in a circle.

#include "Game/Data/Blueprints/Basics.h"

namespace Game::ExtensionServices {

Color ConvertStringToColor(std::string_view code); // white if it is not a colour
std::string UpdateTimerText(float seconds);        // 01:40; hours are not shown
std::string RarityName(Rarity rarity);             // localised
// Position of one of `total` objects in a circle around a centre.
Vector3 GetSurroundObjectPosition(Vector3 center, float radius, int order, int total);

} // namespace Game::ExtensionServices
