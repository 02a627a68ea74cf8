#pragma once
// What steps of tutorials show: the words and systems of this folder's files, and what several of them need.

#include "Engine/Entities/System.h"
#include "Engine/Scene/Object.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class WayfarWorldController;

// The world stands still as long as this lives. Afterwards it goes on, unless a screen lies over it by then.
class WorldPause {
public:
    WorldPause(WayfarWorldController& worlds, ScreenManager& screens);
    ~WorldPause();
    WorldPause(const WorldPause&) = delete;

private:
    WayfarWorldController& worlds;
    ScreenManager& screens;
};

// Something from the pool that is there as long as the step.
Object& ShowForStep(World& world, Entity step, std::string_view address);

void RegisterCameraSteps(SystemList& systems);
void RegisterHandSteps(SystemList& systems);
void RegisterHighlightSteps(SystemList& systems);
void RegisterMarkerSteps(SystemList& systems);
void RegisterViewEffects();
void RegisterWorldSteps(SystemList& systems);

} // namespace Game
