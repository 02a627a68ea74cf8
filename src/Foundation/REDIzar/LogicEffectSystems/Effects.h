#pragma once
// Effects other than stat changes: marks, blocked abilities, knockback, death,
// and granting, removing or triggering abilities.

#include "Foundation/REDIzar/LogicEffectSystems/Components.h"

namespace Foundation {

// ---- Marks on the target while an effect lasts. They are not counted: the first effect to end removes them.

struct IgnoreKnockBackTag {
    using Kind = Enableable;
}; // on an effect: makes the target immune to knockback; on a unit: is immune
struct IgnoreKnockBackTagCleanup {
    using Kind = Cleanup;
    Entity AffectedTargetEntity;
};
struct MarkUntargetable {};
struct WaitMarkUntargetableCleanup {
    using Kind = Cleanup;
    Entity AffectedTargetEntity;
};
// Reasons why a new enemy cannot be targeted yet; removed by the systems that initialise it.
struct UntargetableUntilTransformTag {};
struct UntargetableUntilAbilitiesReadyTag {};
struct AbilitiesReadyCandidateTag {};

// ---- Death of the target

struct AttachDeathTagComponent {};
struct DeathTag {
    using Kind = Enableable;
}; // the entity is destroyed at the start of the next frame, unless the tag is disabled before
struct DestroyTargetTag {};

// ---- Abilities of the target

struct CancelAndBlockAbilityComponent {}; // cancels running abilities and blocks new ones
struct RestoreOnBlockEndTag {};           // restarts the cancelled abilities when the block ends

struct AddAbilityToAffectedTargetElement {
    using Kind = BufferElement;
    Name AbilityId;
    int Level = 0;
};
struct RemoveAbilityFromAffectedTargetElement {
    using Kind = BufferElement;
    Name AbilityId;
};
struct TriggerAbilityComponent { // triggers an ability of the target by its slot
    int Slot = 0;
    REFLECT(TriggerAbilityComponent, Slot)
};
struct RemoveEffectOnAffectedTarget { // ends effects of the same activation on the same target
    Name EffectId;
    bool IncludeIntendedToCreate = false; // also prevents waiting triggers from creating them again
    REFLECT(RemoveEffectOnAffectedTarget, EffectId, IncludeIntendedToCreate)
};

// ---- Motion

struct MoveBackComponent {
    float PushBackForce = 0;
}; // distance in metres per frame, away from the caster

// Moves the entity at its stat "MovementSpeed" × the vector's length; the zero vector stops it.
struct MovementDirection {
    Vector3 Value;
};
struct TargetPosition {
    Vector3 Value;
    float RadiusSq = 0; // squared distance at which the position counts as reached
};
struct ChaseTargetEntity {
    Entity Value;
    std::array<bool, 3> LockAxis{}; // axes on which the chaser keeps its own coordinate
};
struct MoveTowardTarget {};
struct MoveStraightForward {}; // sets the movement direction to the entity's forward direction, once

void RegisterLogicEffects(SystemList& systems); // also registers its converters

// ---- Systems that others name in `Before` or `After`
struct WaitEndTimeSystem;
struct CountdownTimeSystem;
struct DestroyDeathEntitySystem;
struct MovementInDirSystem;
struct MoveTowardTargetSystem;
struct OrientTowardSystem;

} // namespace Foundation
