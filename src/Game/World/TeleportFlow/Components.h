#pragma once
// Ways to another place without any show: a portal that acts when the hero steps into it, and a move that waits a moment.

#include "Engine/Base/Math.h"

namespace Game {

// On a portal with a trigger.
struct TeleportActionData {
    std::function<void()> OnTeleported;
};

// On any entity. The hero stands there as soon as the time is over, also in a game that is paused.
struct RequestMovePlayerAfterDelay {
    Vector3 TargetPosition;
    double TimeStarted = 0;  // of the world's clock
    float DelayDuration = 0; // seconds
    std::function<void()> OnComplete;
};

} // namespace Game
