#pragma once
// The player turned to something else (true), or came back (false). In the background the whole game stands still.

#include "Engine/Async/Event.h"

namespace Engine {

inline Event<bool> OnBackground;

} // namespace Engine
