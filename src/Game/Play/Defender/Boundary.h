#pragma once
// How far the hero may go from what he defends: an ellipse on the ground, wider than deep, as the screen shows it.

#include "Engine/Base/Math.h"

namespace Game::DefenderBoundaryUtility {

inline constexpr float SpriteAspect = 1.5f;
constexpr Vector2 GetSemiAxes(float range) { return {SpriteAspect * range, range}; }
// Brings a place outside to the edge, and says so.
bool TryClampToBoundary(Vector2 center, Vector2& position, float range);

} // namespace Game::DefenderBoundaryUtility
