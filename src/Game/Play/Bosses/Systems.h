#pragma once
// Internal header of this module: registration of its systems, and functions that they share.

#include "Engine/Entities/System.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/Groups.h"
#include "Game/Play/Bosses/Components.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// For hero and enemies. During the introduction none of them can be hit.
void SetBossPhaseUntargetable(World& world, bool isTargetable);
void RestorePlayerControl(World& world);

void RegisterBossPhase(SystemList& systems);
void RegisterBossCleanup(SystemList& systems);
void RegisterBossAbilities(SystemList& systems);
void RegisterPlacedEnemies(SystemList& systems);
void RegisterSwoop(SystemList& systems);
void RegisterThornWall(SystemList& systems);
void RegisterWeaponViews(SystemList& systems);

} // namespace Game
