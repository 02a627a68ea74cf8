#pragma once
// The timeline of an ability: triggers that wait for their conditions, start one another, and bring about effects.

#include "Engine/Physics/Physics.h"
#include "Foundation/REDIzar/AbilityMainFlow/Components.h"

namespace Foundation {

// ---- A trigger's place in the timeline

struct TriggerIndex {
    int Value = 0;
};                     // counted from 0
struct WaitToTrigger { // the templates of the triggers that start when this one completes
    using Kind = BufferElement;
    Entity TriggerEntity;
};

// Starts when the trigger at that place completes, instead of with the activation.
struct TriggerByAnotherTrigger {
    int TriggerIndex = 0;
    bool IsCloneTarget = true;            // takes over its targets
    bool IsDestroyPreviousTrigger = true; // an earlier one of its own kind ends first
    REFLECT(TriggerByAnotherTrigger, TriggerIndex, IsCloneTarget, IsDestroyPreviousTrigger)
};

// ---- What happens when it completes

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
struct RecycleTriggerEntityTag {};         // it waits for its conditions again
struct ForceCleanupActivatedAbilityTag {}; // the whole activation ends
struct ForceCleanupTriggerEntity {         // the triggers at that place end
    int TriggerIndex = 0;
    REFLECT(ForceCleanupTriggerEntity, TriggerIndex)
};

// ---- Conditions

// Met some time after the trigger has started.
struct TriggerAfterSecond {
    float Second = 0;
    double EndTime = 0; // still to wait; 0 before the count begins and after it ends
    REFLECT(TriggerAfterSecond, Second)
};

// Met when an effect of the same activation touches somebody; those become the trigger's targets.
struct TriggerOnHit {
    Name FromAbilityEffectId;
    bool IsDestroyAbilityEffectOnHit = false;
    StatefulEventState StateType = StatefulEventState::Enter;
    REFLECT(TriggerOnHit, FromAbilityEffectId, IsDestroyAbilityEffectOnHit, StateType)
};

// Met when a stat of the caster changes and then lies at or beyond the value.
struct TriggerOnStatChanged {
    bool AnyStat = false;
    Name StatName;
    float Value = 0;
    bool Percent = false; // compares with the share of the base value
    bool Above = false;
    REFLECT(TriggerOnStatChanged, AnyStat, StatName, Value, Percent, Above)
};

// A trigger of an activation, from its template.
Entity StartTrigger(CommandBuffer& commands, Entity prefab, Entity state, Entity caster);

void RegisterAbilityTimeline(SystemList& systems); // and its converters

// Systems that others stand before or behind, in this order.
struct TrackingTriggerConditionProgressSystem;
struct TriggerAttachedTriggerSystem;
struct WaitOnHitSystem;

} // namespace Foundation
