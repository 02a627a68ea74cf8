#pragma once
// How abilities choose whom they are for. A find-target step is a condition of a trigger: it gathers candidates, its
// filters drop those that do not fit, and it is met as soon as somebody is left.
//
// A filter is a component on the trigger and a system in FilterTargetGroup, which prunes the candidates of armed steps
// with KeepTargets. A source filter brings its own candidates and adds OverrideFindAllTargetTag.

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

// The step itself: on while it searches.
struct FindTargetTagComponent {
    using Kind = Enableable;
    bool WaitForOtherTriggers = false;    // searches only when all other conditions are met
    bool DestroyTriggerWhenEmpty = false; // finding nobody ends the trigger
};
struct FindAllTargetTag {};         // candidates are all who can be targeted
struct OverrideFindAllTargetTag {}; // unless a filter brings its own

// The base of all finders.
struct BaseFindTargetAuthoring : ITriggerConditionActionConverter {
    bool WaitForOtherTriggers = true, DestroyTriggerWhenEmpty = false;
    std::vector<std::shared_ptr<IFilterTargetConverter>> Options;
    void Convert(CommandBuffer& commands, Entity entity) const override;
    REFLECT(BaseFindTargetAuthoring, WaitForOtherTriggers, DestroyTriggerWhenEmpty, Options)
};

// Drops the candidates that fail the test; the last one takes the place of each.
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

// ---- Filters that others look at

// Who is within the ability's reach; with Track only those who have just come.
struct FilterInsideCastRange {
    bool Track = false;
    REFLECT(FilterInsideCastRange, Track)
};
struct FilterOutsideCastRange {}; // those who have just left it
// On a target: the activations that know it to be within their reach.
struct TrackTargetInCastRange {
    using Kind = BufferElement;
    Entity Owner;
    bool operator==(const TrackTargetInCastRange&) const = default;
};

enum class FlagStatefulEventState : uint32_t { Undefined = 0, Enter = 2, Stay = 4, Exit = 8 };
REFLECT_ENUM(FlagStatefulEventState, Undefined, Enter, Stay, Exit)
// Whom an effect of the ability has touched.
struct FilterOnHit {
    bool IsLocal = true; // only effects of this activation, with this id
    Name FromAbilityEffectId;
    FlagStatefulEventState StateType = FlagStatefulEventState::Enter;
};
struct ColliderOwner { // a body of its own that counts as part of somebody
    Entity Owner;
    Entity FollowOwnerSlot; // the place of his figure that it stays with
};

// What the step finds becomes the aim of the caster.
struct AttachAimingComponent {
    bool Override = false; // looks for a new aim in every frame
    bool IsTargetWeakPoint = true, IsTargetSpecifiedPoint = false;
    Name SpecifiedPointName;
    REFLECT(AttachAimingComponent, Override, IsTargetWeakPoint, IsTargetSpecifiedPoint, SpecifiedPointName)
};

void RegisterTargetDetection(SystemList& systems); // and its converters

struct RecycleFindTargetComponentSystem;
struct FinalizeFindTargetSystem;

} // namespace Foundation
