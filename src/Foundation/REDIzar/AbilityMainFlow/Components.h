#pragma once
// What abilities, their activations, triggers and effects carry.
//
// A caster owns ability entities. Each activation of one makes an activated state, which owns the triggers of the
// timeline; completed triggers make effect entities, one for each target. All of them die with what owns them.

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
}; // somebody wants it to be activated
struct GrantedActivation {
    using Kind = Enableable;
}; // and it may: off cooldown, not blocked, affordable
struct ActivatedTag {
    using Kind = Enableable;
}; // it has been activated and, if one at a time, still runs
struct AbilityActivatedOnceTag {
    using Kind = Enableable;
};
struct RequestCancel {
    using Kind = Enableable;
}; // all its activations are to end now
struct AutoActiveTag {
    using Kind = Enableable;
}; // requests itself when its conditions are met
struct BlockedTag {};

struct Cooldown {
    float Value = 0;
}; // seconds, started by each activation
struct AbilityCost {
    using Kind = BufferElement;
    Name Stat;
    float Value = 0;
};
// The distances between which the ability may be cast.
struct CastRangeComponent {
    float MinValue = 0, MaxValue = 0;
    float MinValueSqr() const { return MinValue * MinValue; }
    float MaxValueSqr() const { return MaxValue * MaxValue; }
    bool ContainsDistanceSq(float squared) const { return MinValueSqr() <= squared && squared <= MaxValueSqr(); }
};

struct AbilityTimelinePrefabComponent {
    Entity Value;
};                                     // its children are the templates of the triggers
struct AbilityTimelineInitialElement { // those that every activation starts with
    using Kind = BufferElement;
    Entity Prefab;
};
struct AbilityEffectElement {
    using Kind = BufferElement;
    Entity EffectPrefab;
};
// The effects of an ability by their ids, shared by all its activations.
struct AbilityEffectPool {
    std::unordered_map<Name, Entity> Effects;
    Name StateName; // of its activated states, for people who look at the world
};
struct AbilityEffectPoolComponent {
    std::shared_ptr<const AbilityEffectPool> Value;
};

// ---- Who is meant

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
// A part of a body: what hits it counts for the owner.
struct TargetOwnerProxy {
    Entity Owner;
    static Entity Resolve(const World& world, Entity entity) {
        const TargetOwnerProxy* proxy = world.Find<TargetOwnerProxy>(entity);
        return proxy ? proxy->Owner : entity;
    }
};
struct TargetableElement { // candidates, gathered until the trigger completes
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
}; // on an activated state: the ability
// On triggers and effects: the activated state. It stays behind when they die, until the clean-up has seen it.
struct ActivatedStateEntityOwner {
    using Kind = Cleanup;
    Entity Value;
};
struct AwaitsFirstPassTag {
    using Kind = Enableable;
}; // a trigger that the main flow has not seen yet
struct IgnoreCleanupTag {
    using Kind = Enableable;
}; // keeps a finished entity alive
struct ForceCleanupTag {
    using Kind = Enableable;
}; // ends it whatever it waits for

// ---- Conditions

// The types of the conditions met so far.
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
}; // still waiting for some

// Marks a condition met: at once, or, from a list of commands, in the set as it will be then.
template<class Condition> void CompleteTrigger(World& world, Entity entity) {
    const CompletedTriggerHashSet* met = world.Find<CompletedTriggerHashSet>(entity);
    if (!met || met->Value.Contains(ComponentIdOf<Condition>())) return;
    world.Edit<CompletedTriggerHashSet>(entity).Value.Add(ComponentIdOf<Condition>());
}
template<class Condition> void CompleteTrigger(CommandBuffer& commands, Entity entity) {
    commands.Run([entity](World& world) { CompleteTrigger<Condition>(world, entity); });
}

// ---- What an ability waits for before it activates itself

// Met while no cooldown runs; with isCleanup the earlier activations end first.
struct AutoActiveAfterCooldownTag {
    bool isCleanup = false;
    REFLECT(AutoActiveAfterCooldownTag, isCleanup)
};
// Met once, when the ability has just come to its caster.
struct AutoActiveOnStartTag {};
// Met while no activation of the ability runs.
struct ActiveOneTimeTag {};

struct EndBattleComponent {};

// The places of a unit's view at which others are attached or aimed.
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

void RegisterAbilityMainFlow(SystemList& systems); // and its converters

// Systems that others stand before or behind, in this order.
struct ValidateRequestActiveAbilitySystem;
struct ActivateAbilitySystem;
struct RecycleTriggerEntitySystem;
struct CleanupUnusedAbilityEntitiesSystem;
struct InstantiateAbilityEffectFromPoolSystem;

} // namespace Foundation
