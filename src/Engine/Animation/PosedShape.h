#pragma once
// What a figure looks like at this moment: coloured outlines from back to front, ready to be drawn as they stand.

#include "Engine/Base/Math.h"

namespace Engine {

// One piece of a figure. The spans belong to the figure and hold until it moves again.
struct PosedShape {
    std::span<const Vector2> Points;     // around the piece, in metres: y is up, the figure's feet are at (0, 0)
    std::span<const uint16_t> Triangles; // the filled area: three places in Points for each triangle
    Engine::Color Color;                 // the figure's tint included
    bool Glow = false;                   // drawn once more after the light of the land
};

// Drawn by whoever shows figures: `for (const PosedShape& shape : skeletonView.Shapes()) …`, in this order.
using PosedShapes = std::span<const PosedShape>;

} // namespace Engine
