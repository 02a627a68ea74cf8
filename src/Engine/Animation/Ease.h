#pragma once
// Easing functions and keyframe curves.

#include "Engine/Base/Math.h"
#include "Engine/Base/Reflect.h"

namespace Engine {

// The numbers are used in tables: OutQuad is 6. A flash runs to the end value and back several times; with an odd
// number of runs it stops at the end value.
enum class Ease : uint8_t {
    Linear = 1,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InExpo,
    OutExpo,
    InOutExpo,
    InBack,
    OutBack,
    InOutBack,
    InFlash,
    OutFlash,
    InOutFlash,
    InBounce,
    OutBounce,
    InOutBounce,
};
REFLECT_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
             InExpo, OutExpo, InOutExpo, InBack, OutBack, InOutBack, InFlash, OutFlash, InOutFlash, InBounce, OutBounce,
             InOutBounce)

// `t` runs from 0 to 1, and so does the result, except for overshoot. `strength` is the overshoot of Back eases (0 =
// 1.7, i.e. 10 %) or the number of runs of a flash (0 = 1).
float Evaluate(Ease ease, float t, float strength = 0);

// Smooth interpolation between keys {time, value}, sorted by time, with a slope of 0 at each key; constant before the
// first and after the last.
struct Curve {
    std::vector<Vector2> Keys;

    float Evaluate(float time) const;
};

} // namespace Engine
