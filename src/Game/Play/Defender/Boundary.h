#pragma once
// Area in which the hero may move while defending: an ellipse, 1.5 times as wide as deep.

#include "Engine/Base/Math.h"

namespace Game::DefenderBoundaryUtility {

inline constexpr float SpriteAspect = 1.5f;
constexpr Vector2 GetSemiAxes(float range) { return {SpriteAspect * range, range}; }
// Moves a position outside of the ellipse to its edge. False when it was inside.
bool TryClampToBoundary(Vector2 center, Vector2& position, float range);

} // namespace Game::DefenderBoundaryUtility
