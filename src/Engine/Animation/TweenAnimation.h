#pragma once
// A tween defined in a template: a pulsing badge, a title that slides in. Code finds it by its id to play it.

#include "Engine/Animation/Tween.h"
#include "Engine/Scene/Object.h"

namespace Engine {

enum class ETweenKind : uint8_t { Fade, Move, Scale, Rotate, PunchScale, ShakePosition };
REFLECT_ENUM(ETweenKind, Fade, Move, Scale, Rotate, PunchScale, ShakePosition)

class TweenAnimation : public Component {
public:
    std::string Id;
    ETweenKind Kind = ETweenKind::Fade;
    Vector3 To;              // a fade uses x
    bool IsRelative = false; // relative to the value when the tween is created
    bool IsFrom = false;     // runs from `To` to the current value
    float Duration = 0.3f, Delay = 0;
    Engine::Ease Ease = Engine::Ease::OutQuad;
    int Loops = 1; // -1: endless
    ELoop LoopKind = ELoop::Restart;
    bool PlaysOnEnable = true, Keeps = true, Unscaled = false;
    REFLECT(TweenAnimation, Id, Kind, To, IsRelative, IsFrom, Duration, Delay, Ease, Loops, LoopKind, PlaysOnEnable,
            Keeps, Unscaled)

    // Creates the tween if necessary, paused at its start. It can be added to a sequence.
    Tween Get();

    void OnEnable() override;
    void OnDisable() override;

private:
    Tween tween;
};

} // namespace Engine
