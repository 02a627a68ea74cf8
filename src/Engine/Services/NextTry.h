#pragma once
// When a service that was not reached is asked again: as soon as the player comes back to the game, and once a minute
// while he plays.
//
//     for (bool isThere = co_await Connect(); !isThere; isThere = co_await Connect()) co_await NextTry(lifetime.Token());

#include "Engine/Async/Task.h"

namespace Engine {

Task<> NextTry(CancelToken token);

} // namespace Engine
