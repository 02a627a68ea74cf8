#pragma once
// Round shapes from few points: bodies of figures, leaves, clouds.

#include "Engine/Base/Math.h"

namespace Engine {

// A closed curve through all points, with so many steps from one to the next.
std::vector<Vector2> RoundOutline(std::span<const Vector2> points, int steps);

float AreaOf(std::span<const Vector2> points); // below 0 when they run clockwise

} // namespace Engine
