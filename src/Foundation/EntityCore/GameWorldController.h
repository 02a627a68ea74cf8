#pragma once
// Creates the ECS world of a play scene, updates it every frame, and destroys it with the scene. A system or group with
// `OnlyIn` exists in the named world only; all others exist in every world.

#include "Engine/Base/Subscription.h"
#include "Engine/Entities/System.h"

namespace Foundation {

class GameWorldController {
public:
    // `services` provides what systems take as constructor parameters.
    GameWorldController(const SystemList& systems, Container* services) : systems(systems), services(services) {}
    virtual ~GameWorldController() { Cleanup(); }

    // With `isDefault`, DefaultWorld() returns this world.
    virtual void Initialize(const std::string& worldName, bool isDefault);
    void Cleanup();
    bool IsWorldAlive() const { return world != nullptr; }
    World* WorldInstance() const { return world.get(); }

private:
    const SystemList& systems;
    Container* services;
    std::unique_ptr<World> world;
    Subscription frames;
};

} // namespace Foundation
