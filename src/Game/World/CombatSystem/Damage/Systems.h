/*
 * Declares the registration functions through which the parts of this module add their systems to
 * a common SystemList. They share one signature, so a caller needs neither the system types nor
 * their headers. The includes also give the module's sources the shared components and the groups
 * in which systems are ordered.
 */
#pragma once
// Internal header of this module: registration functions and shared helpers.

#include "Foundation/REDIzar/Groups.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/Hits.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

struct MonsterModifierSelectionCompleted {}; // monster modifiers have been drawn (perhaps none)

void RegisterBarrier(SystemList& systems);
void RegisterBlind(SystemList& systems);
void RegisterBlows(SystemList& systems);
void RegisterConditions(SystemList& systems);
void RegisterDamageRecords(SystemList& systems);
void RegisterEnemyStart(SystemList& systems);
void RegisterFeel(SystemList& systems);
void RegisterFigures(SystemList& systems);
void RegisterHeals(SystemList& systems);
void RegisterHitEffects(SystemList& systems);
void RegisterLowHealth(SystemList& systems);
void RegisterModifierVisuals(SystemList& systems);
void RegisterMonsterModifiers(SystemList& systems);
void RegisterPassStats(SystemList& systems);
void RegisterStamina(SystemList& systems);
void RegisterStatTimes(SystemList& systems);
void RegisterStatusEffects(SystemList& systems);
void RegisterStun(SystemList& systems);
void RegisterUndying(SystemList& systems);

// Only declared: code can name the type, for instance as a template argument, but needs the
// definition to create it or use its members.
struct PassStatFromAffectedTargetSystem;

} // namespace Game
