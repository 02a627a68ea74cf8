/*
 * Computes eased values and samples curves. Evaluate splits an Ease into a family and a direction,
 * so In holds just the starting form of a family, and the other two directions are mirrored from
 * it. Family must therefore keep the order of Ease, where each family has three entries.
 */
#include "Engine/Animation/Ease.h"

namespace Engine {

namespace {

enum class Family { Sine, Quad, Cubic, Expo, Back, Flash, Bounce };

// 1 - the height of a ball that bounces, played backwards: four growing hops.
float Bounce(float t) {
    const float left = 1 - t, pull = 7.5625f;
    // Parabolas centred on Middle, whose tops reach 1 - Low: 1, 1/4, 1/16 and, after the loop,
    // 1/64.
    struct {
        float End, Middle, Low;
    } hops[] = {{1 / 2.75f, 0, 0}, {2 / 2.75f, 1.5f / 2.75f, 0.75f}, {2.5f / 2.75f, 2.25f / 2.75f, 0.9375f}};
    for (auto& hop : hops) {
        if (left < hop.End) return 1 - (pull * (left - hop.Middle) * (left - hop.Middle) + hop.Low);
    }
    return 1 - (pull * (left - 2.625f / 2.75f) * (left - 2.625f / 2.75f) + 0.984375f);
}

float In(Family family, float t, float strength) {
    switch (family) {
    case Family::Sine: return 1 - std::cos(t * Pi / 2);
    case Family::Quad: return t * t;
    case Family::Cubic: return t * t * t;
    // The power alone would give about 0.001 at t = 0 instead of 0.
    case Family::Expo: return t <= 0 ? 0 : t >= 1 ? 1 : std::pow(2.0f, 10 * (t - 1));
    case Family::Back: return t * t * ((strength + 1) * t - strength);
    case Family::Flash: return t * t;
    case Family::Bounce: return Bounce(t);
    }
    return t;
}

} // namespace

float Evaluate(Ease ease, float t, float strength) {
    if (ease <= Ease::Linear) return t;
    // For OutQuad, 6 - 2 = 4: family 1 is Quad, and remainder 1 is the out direction.
    int index = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    auto family = static_cast<Family>(index / 3);
    if (family == Family::Back && strength == 0) strength = 1.70158f;
    // Each half of an in-out ease has half the time, so a larger overshoot looks the same.
    if (family == Family::Back && index % 3 == 2) strength *= 1.525f;

    float eased = t;
    switch (index % 3) {
    case 0: eased = In(family, t, strength); break;
    case 1: eased = 1 - In(family, 1 - t, strength); break;
    default: eased = t < 0.5f ? In(family, 2 * t, strength) / 2 : 1 - In(family, 2 - 2 * t, strength) / 2;
    }
    if (family != Family::Flash) return eased;
    // Three runs at eased 0.5 give 1.5: halfway through the second run, which goes back. At the
    // end, 3 gives 1, while two runs stop at 0.
    float run = eased * std::max(1.0f, std::round(strength));
    float whole = std::floor(run);
    return static_cast<int>(whole) % 2 == 0 ? run - whole : 1 - (run - whole);
}

float Curve::Evaluate(float time) const {
    if (Keys.empty()) return 0;
    // Finds the first key later than `time`, so to.x > from.x holds even when two keys share a
    // time.
    auto next = std::upper_bound(Keys.begin(), Keys.end(), time, [](float at, Vector2 key) { return at < key.x; });
    if (next == Keys.begin()) return Keys.front().y;
    if (next == Keys.end()) return Keys.back().y;
    Vector2 from = next[-1], to = *next;
    float t = (time - from.x) / (to.x - from.x);
    return Lerp(from.y, to.y, t * t * (3 - 2 * t));
}

} // namespace Engine
