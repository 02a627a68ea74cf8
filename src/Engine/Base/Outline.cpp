/*
 * Works on closed loops of points: indices wrap round with a modulo, so the last point joins the
 * first, and an empty list gives an empty curve or an area of 0.
 */
#include "Engine/Base/Outline.h"

namespace Engine {

std::vector<Vector2> RoundOutline(std::span<const Vector2> points, int steps) {
    std::vector<Vector2> round;
    size_t count = points.size();
    for (size_t i = 0; i < count; ++i) {
        Vector2 before = points[(i + count - 1) % count], a = points[i], b = points[(i + 1) % count],
                after = points[(i + 2) % count];
        for (int step = 0; step < steps; ++step) {
            float t = static_cast<float>(step) / steps;
            // At t = 0 this is a and at t = 1 it would be b, so b is left to the next round.
            round.push_back((a * 2 + (b - before) * t + (before * 2 - a * 5 + b * 4 - after) * (t * t) +
                             (a * 3 - before - b * 3 + after) * (t * t * t)) *
                            0.5f);
        }
    }
    return round;
}

float AreaOf(std::span<const Vector2> points) {
    float twice = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        const Vector2 a = points[i], b = points[(i + 1) % points.size()];
        twice += a.x * b.y - b.x * a.y;
    }
    return twice / 2;
}

} // namespace Engine
