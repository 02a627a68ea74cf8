/*
 * Owns one world at a time: Initialize replaces the previous one, and Cleanup ends the frame
 * updates before destroying the world they use.
 */
#include "Foundation/EntityCore/GameWorldController.h"

#include "Engine/Entities/Worlds.h"

namespace Foundation {

void GameWorldController::Initialize(const std::string& worldName, bool isDefault) {
    Cleanup();
    world = std::make_unique<World>(worldName, systems, services);
    if (isDefault) SetDefaultWorld(world.get());
    frames = RunInFrame(*world);
}

void GameWorldController::Cleanup() {
    if (!world) return;
    frames.End();
    // Another world may have become the default since; it stays.
    if (DefaultWorld() == world.get()) SetDefaultWorld(nullptr);
    world.reset();
}

} // namespace Foundation
