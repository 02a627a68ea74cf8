#pragma once
// What an object of a container may want to be called for. Implementing one of these is all it takes.

namespace Engine {

struct IInitializable {
    virtual ~IInitializable() = default;
    virtual void Initialize() = 0; // once, when all objects that are made at once exist
};
struct ITickable {
    virtual ~ITickable() = default;
    virtual void Tick() = 0; // every frame, after tasks and timers
};
struct ILateTickable {
    virtual ~ILateTickable() = default;
    virtual void LateTick() = 0; // every frame, after the world has run
};
struct IDisposable {
    virtual ~IDisposable() = default;
    virtual void Dispose() = 0; // before anything of the container goes, the newest object first
};

} // namespace Engine
