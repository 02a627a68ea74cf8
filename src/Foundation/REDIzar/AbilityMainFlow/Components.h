#pragma once
// Components of abilities, activations, triggers and effects.
//
// A caster owns ability entities. Each activation of an ability creates an activated state, which owns the triggers of
// the timeline; completed triggers create effect entities, one for each target. Each is destroyed with its owner.

#include "Engine/Base/Name.h"
#include "Engine/Entities/System.h"
#include "Engine/Entities/Transform.h"
#include "Foundation/EntityCore/DynamicHashMap.h"
#include "Foundation/REDIzar/AbilityRecords.h"
#include "Foundation/REDIzar/Converters.h"

namespace Foundation {

// ---- The ability entity

struct AbilityId {
    Name Value;
};
struct AbilityLevel {
    int Value = 0;
};
struct MaxLevelTag {};
struct ActiveAbilityTag {};
struct PassiveAbilityTag {};

struct RequestActivate {
    using Kind = Enableable;
}; // activation is requested
struct GrantedActivation {
    using Kind = Enableable;
}; // the request is granted: off cooldown, not blocked, affordable
struct ActivatedTag {
    using Kind = Enableable;
}; // activated; with ActiveOneTimeTag, also still running
struct AbilityActivatedOnceTag {
    using Kind = Enableable;
};
struct RequestCancel {
    using Kind = Enableable;
}; // ends all activations of the ability
struct AutoActiveTag {
    using Kind = Enableable;
}; // the ability requests its activation when its conditions are met
struct BlockedTag {};

struct Cooldown {
    float Value = 0;
}; // seconds, started by each activation
struct AbilityCost {
    using Kind = BufferElement;
    Name Stat;
    float Value = 0;
};
// Distance range in metres in which the ability may be cast.
struct CastRangeComponent {
    float MinValue = 0, MaxValue = 0;
    float MinValueSqr() const { return MinValue * MinValue; }
    float MaxValueSqr() const { return MaxValue * MaxValue; }
    bool ContainsDistanceSq(float squared) const { return MinValueSqr() <= squared && squared <= MaxValueSqr(); }
};

struct AbilityTimelinePrefabComponent {
    Entity Value;
};                                     // its children are the prefabs of the triggers
struct AbilityTimelineInitialElement { // prefabs of triggers that start with the activation
    using Kind = BufferElement;
    Entity Prefab;
};
struct AbilityEffectElement {
    using Kind = BufferElement;
    Entity EffectPrefab;
};
// Effect prefabs of an ability by id, shared by all its activations.
struct AbilityEffectPool {
    std::unordered_map<Name, Entity> Effects;
    Name StateName; // debug name of the activated states
};
struct AbilityEffectPoolComponent {
    std::shared_ptr<const AbilityEffectPool> Value;
};

// ---- Targets

struct CasterComponent {
    Entity Value;
};
struct AffectedTargetComponent {
    Entity Value;
};
struct AimingComponent {
    Entity Value;
    Vector3 LastPosition;
};
// A body part of a unit: hits on it count for the owner.
struct TargetOwnerProxy {
    Entity Owner;
    static Entity Resolve(const World& world, Entity entity) {
        const TargetOwnerProxy* proxy = world.Find<TargetOwnerProxy>(entity);
        return proxy ? proxy->Owner : entity;
    }
};
struct TargetableElement { // target candidates, collected until the trigger completes
    using Kind = BufferElement;
    Entity Value;
    bool operator==(const TargetableElement&) const = default;
};
struct ExcludeAffectedTargetElement {
    using Kind = BufferElement;
    Entity Value;
    bool operator==(const ExcludeAffectedTargetElement&) const = default;
};

// ---- Activations and their entities

struct AbilityOwner {
    Entity Value;
}; // on an activated state: its ability
// On triggers and effects: their activated state. A clean-up component: it remains until the clean-up system has seen
// that its entity was destroyed.
struct ActivatedStateEntityOwner {
    using Kind = Cleanup;
    Entity Value;
};
struct AwaitsFirstPassTag {
    using Kind = Enableable;
}; // a trigger that no system of the main flow has processed yet
struct IgnoreCleanupTag {
    using Kind = Enableable;
}; // keeps a completed entity alive
struct ForceCleanupTag {
    using Kind = Enableable;
}; // destroys the entity even if it is not completed

// ---- Conditions of triggers and abilities

// Types of the conditions that have been met.
struct CompletedTriggerHashSet {
    DynamicHashSet<ComponentId> Value;
};
struct TriggerConditionAmount {
    int Value = 0;
};
struct CompletedAllTriggerConditionTag {
    using Kind = Enableable;
};
struct InTriggerConditionResolveProcessTag {
    using Kind = Enableable;
}; // some conditions are not met yet

// Marks a condition as met. With a CommandBuffer, the set is changed at playback.
template<class Condition> void CompleteTrigger(World& world, Entity entity) {
    const CompletedTriggerHashSet* met = world.Find<CompletedTriggerHashSet>(entity);
    if (!met || met->Value.Contains(ComponentIdOf<Condition>())) return;
    world.Edit<CompletedTriggerHashSet>(entity).Value.Add(ComponentIdOf<Condition>());
}
template<class Condition> void CompleteTrigger(CommandBuffer& commands, Entity entity) {
    commands.Run([entity](World& world) { CompleteTrigger<Condition>(world, entity); });
}

// ---- Conditions of automatic activation

// Met while no cooldown runs. With isCleanup, earlier activations are ended first.
struct AutoActiveAfterCooldownTag {
    bool isCleanup = false;
    REFLECT(AutoActiveAfterCooldownTag, isCleanup)
};
// Met once, when the caster has received the ability.
struct AutoActiveOnStartTag {};
// Met while no activation of the ability runs.
struct ActiveOneTimeTag {};

struct EndBattleComponent {};

// Attachment points of a unit's view, each with an entity that moves with the unit.
struct DecorationSlot {
    using Kind = BufferElement;
    Name DecorationSlotName;
    Entity LinkedEntity;
    inline static const Name Foot = "Foot", Head = "Head";
};
struct WeakPoint {
    Name WeakPointName;
    Entity WeakPointEntity;
};

void RegisterAbilityMainFlow(SystemList& systems); // also registers its converters

// ---- Systems that others name in `Before` or `After`, in their order
struct ValidateRequestActiveAbilitySystem;
struct ActivateAbilitySystem;
struct RecycleTriggerEntitySystem;
struct CleanupUnusedAbilityEntitiesSystem;
struct InstantiateAbilityEffectFromPoolSystem;

} // namespace Foundation
