#pragma once
// Life-cycle interfaces for objects in a container. Implementing one is enough to be called.

namespace Engine {

struct IInitializable {
    virtual ~IInitializable() = default;
    virtual void Initialize() = 0; // once, after all non-lazy objects were constructed
};
struct ITickable {
    virtual ~ITickable() = default;
    virtual void Tick() = 0; // every frame, after tasks and timers
};
struct ILateTickable {
    virtual ~ILateTickable() = default;
    virtual void LateTick() = 0; // every frame, after the ECS worlds
};
struct IDisposable {
    virtual ~IDisposable() = default;
    virtual void Dispose() = 0; // before the container's objects are destroyed, the newest first
};

} // namespace Engine
