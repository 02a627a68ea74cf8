#pragma once
// Retry policy for external services: waits until the player returns to the game, at most 60 s.
//
//     for (bool isThere = co_await Connect(); !isThere; isThere = co_await Connect()) co_await NextTry(lifetime.Token());

#include "Engine/Async/Task.h"

namespace Engine {

Task<> NextTry(CancelToken token);

} // namespace Engine
