#pragma once
// Systems of a dungeon run, by step:
//
//     the hero stands in the gate (GateTrigger) → scene, layout and first room are loaded (Entering) → portals lead from
//     room to room (PortalTravel) → the hero returns to the open world (Exit)
//
// Inside a room: Rooms.h. Format of a dungeon's scene: RoomAuthoring.cpp.

#include "Engine/Entities/System.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

class DungeonGameState;

// Systems that set up a room run after this one.
struct PlayerEnterRoom;

// Unloads the scene with all rooms, and resets `DungeonGameState::DungeonEntity`.
void UnloadDungeonScene(World& world, DungeonGameState& dungeon);

void RegisterGateTrigger(SystemList& systems);
void RegisterEntering(SystemList& systems);
void RegisterPortalTravel(SystemList& systems);
void RegisterExit(SystemList& systems);
void RegisterRoomAuthoring();

} // namespace Game
