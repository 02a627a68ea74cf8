#pragma once
// Target selection of abilities. A find-target step is a trigger condition: it collects candidates, filters remove
// some, and it is met when any are left.
//
// A filter is a component on the trigger and a system in FilterTargetGroup, which calls KeepTargets on the candidates
// of enabled steps. A source filter brings its own candidates and adds OverrideFindAllTargetTag.

#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/REDIzar/TimelineSystems/Components.h"

namespace Foundation {

struct FindTargetGroup : Group {
    static constexpr auto Order = In<AbilityTimelineGroup>;
};
struct FilterTargetGroup : Group {
    static constexpr auto Order = In<AbilityTimelineGroup>.After<FindTargetGroup>();
};
struct TrackTargetGroup : Group {
    static constexpr auto Order = In<AbilityTimelineGroup>.After<FilterTargetGroup>();
};
struct FinalizeFindTargetGroup : Group {
    static constexpr auto Order = In<AbilityTimelineGroup>.After<TrackTargetGroup>();
};

// The find-target step. Enabled while it searches.
struct FindTargetTagComponent {
    using Kind = Enableable;
    bool WaitForOtherTriggers = false;    // searches only when all other conditions are met
    bool DestroyTriggerWhenEmpty = false; // destroys the trigger when no target is found
};
struct FindAllTargetTag {};         // candidates are all targetable entities
struct OverrideFindAllTargetTag {}; // a filter provides the candidates instead

// Base class of the converters of find-target steps.
struct BaseFindTargetAuthoring : ITriggerConditionActionConverter {
    bool WaitForOtherTriggers = true, DestroyTriggerWhenEmpty = false;
    std::vector<std::shared_ptr<IFilterTargetConverter>> Options;
    void Convert(CommandBuffer& commands, Entity entity) const override;
    REFLECT(BaseFindTargetAuthoring, WaitForOtherTriggers, DestroyTriggerWhenEmpty, Options)
};

// Removes the candidates that fail the test, without keeping the order.
template<class Test> void KeepTargets(Buffer<TargetableElement>& targets, Test&& test) {
    for (size_t i = 0; i < targets.size();) {
        if (test(targets[i].Value)) {
            ++i;
        } else {
            targets[i] = targets.back();
            targets.pop_back();
        }
    }
}

// ---- Filters that other modules use

// Keeps targets in the ability's cast range; with Track, only those that have just entered it.
struct FilterInsideCastRange {
    bool Track = false;
    REFLECT(FilterInsideCastRange, Track)
};
struct FilterOutsideCastRange {}; // keeps targets that have just left the cast range
// On a target: the activations that have it in their cast range.
struct TrackTargetInCastRange {
    using Kind = BufferElement;
    Entity Owner;
    bool operator==(const TrackTargetInCastRange&) const = default;
};

enum class FlagStatefulEventState : uint32_t { Undefined = 0, Enter = 2, Stay = 4, Exit = 8 };
REFLECT_ENUM(FlagStatefulEventState, Undefined, Enter, Stay, Exit)
// Targets that an effect of the ability has touched.
struct FilterOnHit {
    bool IsLocal = true; // only effects of this activation, with this id
    Name FromAbilityEffectId;
    FlagStatefulEventState StateType = FlagStatefulEventState::Enter;
};
struct ColliderOwner { // a separate collider that belongs to a unit
    Entity Owner;
    Entity FollowOwnerSlot; // the decoration slot that the collider follows
};

// Makes the found target the caster's aim.
struct AttachAimingComponent {
    bool Override = false; // true: searches for a new aim each frame
    bool IsTargetWeakPoint = true, IsTargetSpecifiedPoint = false;
    Name SpecifiedPointName;
    REFLECT(AttachAimingComponent, Override, IsTargetWeakPoint, IsTargetSpecifiedPoint, SpecifiedPointName)
};

void RegisterTargetDetection(SystemList& systems); // also registers its converters

struct RecycleFindTargetComponentSystem;
struct FinalizeFindTargetSystem;

} // namespace Foundation
