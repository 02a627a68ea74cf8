#pragma once
// RAII guard for work that must finish even if the player closes the game or leaves it for another app, such as a save
// on its way to the cloud:
//
//     KeepAwake awake;
//     co_await cloud.Save(…);
//
// While one exists, tasks go on in the background, for a few seconds at most (Application::MaxShutdownSeconds). Game
// time stands still, and nothing else runs.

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
