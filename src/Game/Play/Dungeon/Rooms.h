#pragma once
// Systems of a dungeon room, by step:
//
//     the hero arrives, portals are linked (PortalSetup) → spawners are created (RoomSpawners) → portals are locked
//     (PortalLocks) → enemies appear and are counted (RoomEnemies) → all are defeated: portals open, or after the boss the
//     exit portal appears (RoomClearing). Off-screen pointers help to find the rest (RoomPointers).

#include "Engine/Entities/System.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// Systems that others name in `Before` or `After`, in their order.
struct PlayerEnterRoom;
class SetupPortalSystem;
class MappingPoiSystem;
class HandleLockPortal;
class EntitiesClearSystem;

void RegisterPortalSetup(SystemList& systems);
void RegisterPortalLocks(SystemList& systems);
void RegisterRoomSpawners(SystemList& systems);
void RegisterRoomEnemies(SystemList& systems);
void RegisterRoomClearing(SystemList& systems);
void RegisterRoomPointers(SystemList& systems);

} // namespace Game
