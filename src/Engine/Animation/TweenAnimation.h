#pragma once
// A tween that stands in a view's file: the badge pulses, the title slides in. Code may find it by its id and play it.

#include "Engine/Animation/Tween.h"
#include "Engine/Scene/Object.h"

namespace Engine {

enum class ETweenKind : uint8_t { Fade, Move, Scale, Rotate, PunchScale, ShakePosition };
REFLECT_ENUM(ETweenKind, Fade, Move, Scale, Rotate, PunchScale, ShakePosition)

class TweenAnimation : public Component {
public:
    std::string Id;
    ETweenKind Kind = ETweenKind::Fade;
    Vector3 To;              // a fade takes x
    bool IsRelative = false; // to the place, size or turn that it has when the tween is made
    bool IsFrom = false;     // comes from there instead of going there
    float Duration = 0.3f, Delay = 0;
    Engine::Ease Ease = Engine::Ease::OutQuad;
    int Loops = 1; // -1 = endless
    ELoop LoopKind = ELoop::Restart;
    bool PlaysOnEnable = true, Keeps = true, Unscaled = false;
    REFLECT(TweenAnimation, Id, Kind, To, IsRelative, IsFrom, Duration, Delay, Ease, Loops, LoopKind, PlaysOnEnable,
            Keeps, Unscaled)

    // The tween, made and waiting at its start when there is none yet. It may be added to a sequence.
    Tween Get();

    void OnEnable() override;
    void OnDisable() override;

private:
    Tween tween;
};

} // namespace Engine
