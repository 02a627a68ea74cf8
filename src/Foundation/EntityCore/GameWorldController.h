#pragma once
// Brings the world of a play scene into being, lets it run with the application's frames, and takes it down again.
// A system or group that belongs to one world only says so with `OnlyIn`; all others come to life in every world.

#include "Engine/Base/Subscription.h"
#include "Engine/Entities/System.h"

namespace Foundation {

class GameWorldController {
public:
    // The services of the world's systems come from this container.
    GameWorldController(const SystemList& systems, Container* services) : systems(systems), services(services) {}
    virtual ~GameWorldController() { Cleanup(); }

    // `isDefault`: the world that everybody means who is not told which.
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
