#pragma once

namespace Game {

// Something has happened that a step of a tutorial waits for: a conversation with that id has ended, a boss is weak.
struct FTUETriggerBySignal {
    std::string Id;
};

} // namespace Game
