#pragma once
// The parts of this module, for its door, and what they know of one another.

#include "Foundation/REDIzar/Groups.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

struct TriggerWhenParabolaLand {}; // the caster has come down

// On a caster: around which place the last orbit of his ability goes.
struct CacheCenterPosition {
    Vector3 Value;
    REFLECT(CacheCenterPosition, Value)
};

// Holds its entity at this turn.
struct ForceRotation {
    Vector3 TargetEulerAngles; // degrees
    REFLECT(ForceRotation, TargetEulerAngles)
};

// A share of the whole way. What is no number is all of it.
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

// Systems that others stand before or behind.
struct ForceRotationSystem;
struct MoveParabolaToTargetSystem;
struct PassStatFromAffectedTargetSystem;
struct PassStatFromCasterSystem;

} // namespace Game
