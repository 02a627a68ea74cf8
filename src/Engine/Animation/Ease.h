#pragma once
// How a change goes from its start to its end: steadily, gently, with a swing, or along a drawn curve.

#include "Engine/Base/Math.h"
#include "Engine/Base/Reflect.h"

namespace Engine {

// A flash runs to the end and back as often as it is told; an odd number of runs ends at the end. Tables name eases by
// these numbers: OutQuad is 6.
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

// `t` and the result go from 0 to 1; swings leave that range for a moment. `strength` is how far a "back" swings
// (0 = 1.7, a tenth of the way) and how often a "flash" runs (0 = once).
float Evaluate(Ease ease, float t, float strength = 0);

// A curve through keys {time, value} in order of time, flat at each of them; level before the first and after the last.
struct Curve {
    std::vector<Vector2> Keys;

    float Evaluate(float time) const;
};

} // namespace Engine
