#pragma once
// Closed curves through a few points (Catmull–Rom splines), for bodies of figures, leaves and clouds.

#include "Engine/Base/Math.h"

namespace Engine {

// A closed curve through all points, with `steps` segments between two of them.
std::vector<Vector2> RoundOutline(std::span<const Vector2> points, int steps);

float AreaOf(std::span<const Vector2> points); // signed: negative when they run clockwise

} // namespace Engine
