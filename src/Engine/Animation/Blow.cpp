/*
 * Computes flash, scale and shift from the age alone, without stored state; from Length on, each
 * is back at rest.
 */
#include "Engine/Animation/Blow.h"

#include "Engine/Animation/Ease.h"

namespace Engine {

static float Phase(float age, float from, float to) { return Clamp01((age - from) / (to - from)); }

float Blow::WhiteAt(float age) const { return White * (1 - Phase(age, 0.06f, 0.12f)); }

// Widest at 0.04 s and tallest at 0.11 s: with Strength 1 the scale is {1.1, 0.9}, then {0.955,
// 1.045}.
Vector2 Blow::ScaleAt(float age) const {
    constexpr float flattest = 0.04f, tallest = 0.11f, tall = -0.45f;
    float flat = age < flattest  ? Phase(age, 0, flattest)
                 : age < tallest ? Lerp(1, tall, Phase(age, flattest, tallest))
                                 : Lerp(tall, 0, Evaluate(Ease::OutSine, Phase(age, tallest, Length)));
    flat *= 0.1f * Strength;
    return {1 + flat, 1 - flat};
}

// Reaches the full Push after 0.05 s and takes the other 0.15 s to return.
Vector3 Blow::ShiftAt(float age) const {
    constexpr float furthest = 0.05f;
    return Push * (age < furthest ? Evaluate(Ease::OutQuad, age / furthest)
                                  : 1 - Evaluate(Ease::InOutSine, Phase(age, furthest, Length)));
}

} // namespace Engine
