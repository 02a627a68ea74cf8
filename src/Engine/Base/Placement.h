#pragma once
// 2D affine transform, for example from a control's own space to pixels.

#include "Engine/Base/Math.h"

namespace Engine {

struct Placement {
    Vector2 X{1, 0}, Y{0, 1}, T;

    constexpr Vector2 Point(Vector2 p) const { return X * p.x + Y * p.y + T; }
    constexpr Vector2 Direction(Vector2 d) const { return X * d.x + Y * d.y; }
    friend constexpr Placement operator*(const Placement& a, const Placement& b) {
        return {a.Direction(b.X), a.Direction(b.Y), a.Point(b.T)};
    }
    constexpr float Determinant() const { return X.x * Y.y - X.y * Y.x; } // 0: flattened to a line or a point
    constexpr bool operator==(const Placement&) const = default;
};

// The inverse transform. That of a degenerate one is all zeros.
constexpr Placement Inverse(const Placement& place) {
    const float determinant = place.Determinant();
    if (determinant == 0) return {{}, {}, {}};
    Placement inverse{
        {place.Y.y / determinant, -place.X.y / determinant}, {-place.Y.x / determinant, place.X.x / determinant}, {}};
    inverse.T = -inverse.Direction(place.T);
    return inverse;
}

} // namespace Engine
