#pragma once
// What effects do to their target besides changing its stats: marks that last as long as the effect, blocked abilities,
// pushes, death, and abilities given, taken or fired.

#include "Foundation/REDIzar/LogicEffectSystems/Components.h"

namespace Foundation {

// ---- Marks on a target while an effect lasts. They are not counted: the first effect to end takes them off.

struct IgnoreKnockBackTag {
    using Kind = Enableable;
}; // on an effect: makes its target immune; on a unit: is immune
struct IgnoreKnockBackTagCleanup {
    using Kind = Cleanup;
    Entity AffectedTargetEntity;
};
struct MarkUntargetable {};
struct WaitMarkUntargetableCleanup {
    using Kind = Cleanup;
    Entity AffectedTargetEntity;
};
// Why an enemy cannot be targeted yet; whoever starts it up takes them off.
struct UntargetableUntilTransformTag {};
struct UntargetableUntilAbilitiesReadyTag {};
struct AbilitiesReadyCandidateTag {};

// ---- The end of a target

struct AttachDeathTagComponent {};
struct DeathTag {
    using Kind = Enableable;
}; // destroyed at the start of the next frame, unless somebody takes it off
struct DestroyTargetTag {};

// ---- Its abilities

struct CancelAndBlockAbilityComponent {}; // ends what runs, and lets nothing new begin
struct RestoreOnBlockEndTag {};           // afterwards they start again

struct AddAbilityToAffectedTargetElement {
    using Kind = BufferElement;
    Name AbilityId;
    int Level = 0;
};
struct RemoveAbilityFromAffectedTargetElement {
    using Kind = BufferElement;
    Name AbilityId;
};
struct TriggerAbilityComponent { // fires one of the target's own abilities
    int Slot = 0;
    REFLECT(TriggerAbilityComponent, Slot)
};
struct RemoveEffectOnAffectedTarget { // ends effects of the same activation on the same target
    Name EffectId;
    bool IncludeIntendedToCreate = false; // and keeps waiting triggers from making them again
    REFLECT(RemoveEffectOnAffectedTarget, EffectId, IncludeIntendedToCreate)
};

// ---- Motion

struct MoveBackComponent {
    float PushBackForce = 0;
}; // units in each frame, away from the caster

// Moves the entity at its "MovementSpeed"; a longer vector is faster, the zero vector stands still.
struct MovementDirection {
    Vector3 Value;
};
struct TargetPosition {
    Vector3 Value;
    float RadiusSq = 0; // arrived within this
};
struct ChaseTargetEntity {
    Entity Value;
    std::array<bool, 3> LockAxis{}; // axes on which the chaser keeps its own place
};
struct MoveTowardTarget {};
struct MoveStraightForward {}; // takes the way it looks for its direction, once

void RegisterLogicEffects(SystemList& systems); // and their converters

// Systems that others stand before or behind.
struct WaitEndTimeSystem;
struct CountdownTimeSystem;
struct DestroyDeathEntitySystem;
struct MovementInDirSystem;
struct MoveTowardTargetSystem;
struct OrientTowardSystem;

} // namespace Foundation
