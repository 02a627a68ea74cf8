#pragma once
// Internal header of this module: registration functions and shared helpers.

#include "Foundation/REDIzar/Groups.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

struct TriggerWhenParabolaLand {}; // trigger condition: the caster has landed

// On a caster: centre of the last orbit of its ability.
struct CacheCenterPosition {
    Vector3 Value;
    REFLECT(CacheCenterPosition, Value)
};

// Fixes the entity's rotation.
struct ForceRotation {
    Vector3 TargetEulerAngles; // degrees
    REFLECT(ForceRotation, TargetEulerAngles)
};

// True while a leap (Leap.cpp) moves the unit.
bool IsLeaping(World& world, Entity unit);

// Limits a share of the way to 0 … 1. NaN gives 1.
inline float ShareOf(float share) { return share < 1 ? std::max(share, 0.f) : 1; }

void RegisterBezierMover(SystemList& systems);
void RegisterColliders(SystemList& systems);
void RegisterDashes(SystemList& systems);
void RegisterDestinations(SystemList& systems);
void RegisterKnockback(SystemList& systems);
void RegisterLeap(SystemList& systems);
void RegisterOrbits(SystemList& systems);
void RegisterParabolaMover(SystemList& systems);
void RegisterRotations(SystemList& systems);
void RegisterSizes(SystemList& systems);
void RegisterStraightMovers(SystemList& systems);

// ---- Systems that others name in `Before` or `After`
struct ForceRotationSystem;
struct MoveParabolaToTargetSystem;
struct PassStatFromAffectedTargetSystem;
struct PassStatFromCasterSystem;

} // namespace Game
