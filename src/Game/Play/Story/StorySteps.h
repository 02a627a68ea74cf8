#pragma once
// Registers the game's tutorial steps, and helpers that several of them use.

#include "Engine/Entities/System.h"
#include "Engine/Scene/Object.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class WayfarWorldController;

// Pauses the world as long as this object exists (RAII). The world resumes only if a gameplay screen is in front.
class WorldPause {
public:
    WorldPause(WayfarWorldController& worlds, ScreenManager& screens);
    ~WorldPause();
    WorldPause(const WorldPause&) = delete;

private:
    WayfarWorldController& worlds;
    ScreenManager& screens;
};

// Spawns an object from the pool. It returns to the pool when the step ends.
Object& ShowForStep(World& world, Entity step, std::string_view address);

void RegisterCameraSteps(SystemList& systems);
void RegisterHandSteps(SystemList& systems);
void RegisterHighlightSteps(SystemList& systems);
void RegisterMarkerSteps(SystemList& systems);
void RegisterViewEffects();
void RegisterWorldSteps(SystemList& systems);

} // namespace Game
