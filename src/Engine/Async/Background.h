#pragma once
// Event: the game went to the background (true) or came back (false). In the background the main loop stands still.

#include "Engine/Async/Event.h"

namespace Engine {

inline Event<bool> OnBackground;

} // namespace Engine
