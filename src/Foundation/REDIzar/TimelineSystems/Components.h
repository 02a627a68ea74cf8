#pragma once
// Timeline of an ability: triggers that wait for conditions, start other triggers, and create effects.

#include "Engine/Physics/Physics.h"
#include "Foundation/REDIzar/AbilityMainFlow/Components.h"

namespace Foundation {

// ---- Position of a trigger in the timeline

struct TriggerIndex {
    int Value = 0;
};                     // counted from 0
struct WaitToTrigger { // prefabs of the triggers that start when this one completes
    using Kind = BufferElement;
    Entity TriggerEntity;
};

// Starts when the trigger with that index completes, instead of with the activation.
struct TriggerByAnotherTrigger {
    int TriggerIndex = 0;
    bool IsCloneTarget = true;            // takes over the targets of that trigger
    bool IsDestroyPreviousTrigger = true; // destroys an earlier copy of this trigger first
    REFLECT(TriggerByAnotherTrigger, TriggerIndex, IsCloneTarget, IsDestroyPreviousTrigger)
};

// ---- Actions on completion

struct CreateAbilityEffectElement {
    using Kind = BufferElement;
    bool CancelOnTargetableEmpty = false;
    Name EffectId;
    struct _ : ITimelineActionComponentConverter {
        std::vector<Name> AbilityEffectIds;
        bool CancelOnTargetableEmpty = false;
        void Convert(CommandBuffer& commands, Entity entity) const override {
            auto& effects = commands.SetBuffer<CreateAbilityEffectElement>(entity);
            for (Name id : AbilityEffectIds) effects.push_back({CancelOnTargetableEmpty, id});
        }
        REFLECT(_, AbilityEffectIds, CancelOnTargetableEmpty)
    };
};
struct RecycleTriggerEntityTag {};         // the trigger waits for its conditions again
struct ForceCleanupActivatedAbilityTag {}; // ends the whole activation
struct ForceCleanupTriggerEntity {         // ends the triggers with that index
    int TriggerIndex = 0;
    REFLECT(ForceCleanupTriggerEntity, TriggerIndex)
};

// ---- Conditions

// Met `Second` seconds after the trigger has started.
struct TriggerAfterSecond {
    float Second = 0;
    double EndTime = 0; // remaining seconds; 0 before the countdown begins and after it ends
    REFLECT(TriggerAfterSecond, Second)
};

// Met when an effect of the same activation touches an entity, which becomes the trigger's target.
struct TriggerOnHit {
    Name FromAbilityEffectId;
    bool IsDestroyAbilityEffectOnHit = false;
    StatefulEventState StateType = StatefulEventState::Enter;
    REFLECT(TriggerOnHit, FromAbilityEffectId, IsDestroyAbilityEffectOnHit, StateType)
};

// Met when a stat of the caster changes and is then at or beyond `Value`.
struct TriggerOnStatChanged {
    bool AnyStat = false;
    Name StatName;
    float Value = 0;
    bool Percent = false; // compares the share of the base value
    bool Above = false;
    REFLECT(TriggerOnStatChanged, AnyStat, StatName, Value, Percent, Above)
};

// Creates a trigger of an activation from its prefab.
Entity StartTrigger(CommandBuffer& commands, Entity prefab, Entity state, Entity caster);

void RegisterAbilityTimeline(SystemList& systems); // also registers its converters

// ---- Systems that others name in `Before` or `After`, in their order
struct TrackingTriggerConditionProgressSystem;
struct TriggerAttachedTriggerSystem;
struct WaitOnHitSystem;

} // namespace Foundation
