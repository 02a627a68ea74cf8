#pragma once
// News of ore that has been mined.

#include <string>

namespace Game {

// It begins to grow again.
struct SetMinerCoolDownSignal {
    std::string MinerId; // the place's id
};

} // namespace Game
