#pragma once
// The parts of this module, for its door, and what they share.

#include "Engine/Entities/System.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/Groups.h"
#include "Game/WayfarWorld/CombatSystem/Bosses/Components.h"
#include "Game/WayfarWorld/CommonSystems/Combat.h"
#include "Game/WayfarWorld/CommonSystems/Components.h"
#include "Game/WayfarWorld/WorldController/Groups.h"

namespace Game {

// During the introduction nobody is hit.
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
