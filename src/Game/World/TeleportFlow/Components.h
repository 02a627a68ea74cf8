#pragma once
// Teleports without a screen transition: a portal that runs a callback when the hero enters it, and a delayed move.

#include "Engine/Base/Math.h"

namespace Game {

// On a portal with a trigger collider.
struct TeleportActionData {
    std::function<void()> OnTeleported;
};

// On any entity. Moves the hero after the delay, also while the game is paused.
struct RequestMovePlayerAfterDelay {
    Vector3 TargetPosition;
    double TimeStarted = 0;  // World::Time().Elapsed
    float DelayDuration = 0; // seconds
    std::function<void()> OnComplete;
};

} // namespace Game
