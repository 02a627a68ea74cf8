/*
 * Takes a colour apart into hue, saturation and brightness, moves all three by the given steps and
 * puts it together again with the same alpha. Positive steps lighten, negative ones darken.
 */
#include "Engine/Base/Math.h"

namespace Engine {

Color ShadeColor(Color c, float steps) {
    float high = std::max({c.r, c.g, c.b}), low = std::min({c.r, c.g, c.b}), range = high - low, hue = 0;
    if (range > 0) {
        hue = high == c.r ? (c.g - c.b) / range : high == c.g ? 2 + (c.b - c.r) / range : 4 + (c.r - c.g) / range;
        hue = std::fmod(hue * 60 + 360, 360.f);
    }
    float saturation = high > 0 ? range / high : 0, amount = std::abs(steps);
    // The shorter way round the circle: from hue 350 to 56 it is +66, not -294. One step then
    // turns 9 degrees, to 359, and never passes the goal.
    float goal = steps < 0 ? 262.f : 56.f, way = std::remainder(goal - hue, 360.f);
    hue += std::clamp(way, -9 * amount, 9 * amount);
    if (steps < 0) {
        high *= std::pow(0.80f, amount);
        saturation = std::min(saturation * (1 + 0.07f * amount) + 0.02f * amount, 1.f);
    } else {
        high = high + (1 - high) * (1 - std::pow(0.66f, amount));
        saturation *= std::pow(0.84f, amount);
    }
    float part = std::fmod(hue + 360, 360.f) / 60;
    auto channel = [&](float from) {
        float k = std::fmod(from + part, 6.f);
        return high - high * saturation * std::clamp(std::min(k, 4 - k), 0.f, 1.f);
    };
    return {channel(5), channel(3), channel(1), c.a};
}

} // namespace Engine
