#pragma once

namespace Game {

// Event that a tutorial step waits for, by id: the end of a conversation, a weakened boss.
struct FTUETriggerBySignal {
    std::string Id;
};

} // namespace Game
