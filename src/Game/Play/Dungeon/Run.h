#pragma once
// The ways of a run, each in a file of its own:
//
//     the hero stands in the gate (GateTrigger) → the scene is loaded, a layout is chosen, its first room comes
//     (Entering) → portals lead from room to room (PortalTravel) → he comes home (Exit)
//
// What happens inside a room: Rooms.h. What the scene of a dungeon says of its rooms: RoomAuthoring.

#include "Engine/Entities/System.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

class DungeonGameState;

// Whoever makes the room ready for the hero comes after it.
struct PlayerEnterRoom;

// With all rooms. The run state forgets it.
void UnloadDungeonScene(World& world, DungeonGameState& dungeon);

void RegisterGateTrigger(SystemList& systems);
void RegisterEntering(SystemList& systems);
void RegisterPortalTravel(SystemList& systems);
void RegisterExit(SystemList& systems);
void RegisterRoomAuthoring();

} // namespace Game
