#pragma once
// In the background the game stands still, and when the player closes it, it ends. Work that must come to its end all
// the same, such as a save on its way to the cloud, holds one of these:
//
//     KeepAwake awake;
//     co_await cloud.Save(…);
//
// Tasks go on for as long as one exists, for a few seconds at most. The game's time stands still, and nothing else runs.

namespace Engine {

class KeepAwake {
public:
    KeepAwake() { ++count; }
    KeepAwake(const KeepAwake&) = delete;
    ~KeepAwake() { --count; }

    static bool IsNeeded() { return count > 0; }

private:
    static inline int count = 0;
};

} // namespace Engine
