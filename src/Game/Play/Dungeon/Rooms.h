#pragma once
// What happens in a room of a dungeon, step by step. These stand in files of their own:
//
//     the hero arrives, portals learn where they lead (PortalSetup) → spawners stand on the room's places (RoomSpawners)
//     → portals close (PortalLocks) → enemies come and are counted (RoomEnemies) → nobody is left, portals open, or the
//     boss was the last one and the way home opens (RoomClearing). Arrows show what is hard to find (RoomPointers).

#include "Engine/Entities/System.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// In this order.
struct PlayerEnterRoom;
class SetupPortalSystem;
class MappingPoiSystem;
class HandleLockPortal;
// And while the hero is there.
class EntitiesClearSystem;

void RegisterPortalSetup(SystemList& systems);
void RegisterPortalLocks(SystemList& systems);
void RegisterRoomSpawners(SystemList& systems);
void RegisterRoomEnemies(SystemList& systems);
void RegisterRoomClearing(SystemList& systems);
void RegisterRoomPointers(SystemList& systems);

} // namespace Game
