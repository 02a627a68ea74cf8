// Life cycle of a find-target step: enabled, filled with candidates, filtered, and met when any are left.

#include "Engine/Navigation/AgentIndex.h"
#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"

namespace Foundation {

// Arms steps that are disabled, at the start of the find-target group, so that a step armed here
// is searched in the same update. The steps that FinalizeFindTargetSystem has switched off come
// back through here as well.
struct RecycleFindTargetComponentSystem final : System {
    static constexpr auto Order = In<FindTargetGroup>.First();

    void OnUpdate() override {
        ForEach<Off<FindTargetTagComponent>>([](const FindTargetTagComponent& step,
                                                const TriggerConditionAmount& amount,
                                                const CompletedTriggerHashSet& met, Buffer<TargetableElement>& targets,
                                                Switch<FindTargetTagComponent> armed) {
            // One condition is left out of the count because the step itself is a condition of the
            // trigger. With an amount of 3, the step waits while 0 or 1 conditions are met and is
            // armed from 2 on. Counting up to 3 would block it forever, since the third can be the
            // step itself.
            if (step.WaitForOtherTriggers && static_cast<int>(met.Value.Count()) < amount.Value - 1) return;
            armed.On();
            // FilterOnHitSystem only appends to this buffer, so targets of the previous search
            // would otherwise count as found again.
            targets.clear();
        });
    }
};

// Collects all targetable entities. If a filter limits the range, only the grid cells nearby are searched: comparing
// everything with everything would be too slow for thousands of units.
struct FindAllTargetSystem final : System {
    static constexpr auto Order = In<FindTargetGroup>;

    void OnUpdate() override {
        // Candidates are gathered anew in each update, but not before a step asks for them. An
        // update without a matching step costs no pass over the units.
        collected = false;
        ForEach<With<FindAllTargetTag, FindTargetTagComponent>, Without<OverrideFindAllTargetTag>>(
            [&](Buffer<TargetableElement>& targets, const FilterInsideCastRange* near,
                const ActivatedStateEntityOwner* owner, const CasterComponent* caster) {
                // The exchange returns the old value and sets the flag, so the first step of the
                // update collects and the later ones share the result.
                if (!std::exchange(collected, true)) Collect();
                targets.clear();
                // The search by range needs a range filter, an activation with a cast range, and a
                // caster with a transform. If one of them is missing, `place` ends up null and the
                // step receives every candidate.
                const CastRangeComponent* range =
                    near && owner ? world.Find<CastRangeComponent>(owner->Value) : nullptr;
                const WorldTransform* place = range && caster ? world.Find<WorldTransform>(caster->Value) : nullptr;
                if (!place) {
                    for (const AgentIndex::Entry& candidate : candidates) targets.push_back({candidate.Who});
                    return;
                }
                nearby.Visit(place->Position(), range->MaxValue, AllLayers,
                             [&](const AgentIndex::Entry& candidate) { targets.push_back({candidate.Who}); });
                // Puts the result in entity order, whatever the order in which the grid reports
                // its cells.
                std::sort(targets.begin(), targets.end(), [](auto& a, auto& b) { return a.Value < b.Value; });
            });
    }

    // Fills both forms of the candidates: the plain list for steps without a range and the grid
    // for those with one. The grid is built from the list, so the rebuild has to come last.
    void Collect() {
        candidates.clear();
        // An entity counts as targetable when it has stats, a team and a transform and is not
        // marked untargetable.
        ForEach<With<StatHashMap, TeamOwnerId>, Without<UntargetableTag>>([&](Entity who, const WorldTransform& place) {
            candidates.push_back({who, place.Position(), 0, AllLayers});
        });
        nearby.Rebuild(candidates);
    }

    bool collected = false;
    // Kept as a member so that the vector's memory is reused from one update to the next.
    std::vector<AgentIndex::Entry> candidates;
    AgentIndex nearby{world};
};

// Decides the outcome of a search after the filters have run. A step with targets left is switched
// off and reported as met. An empty one either has its trigger destroyed or stays enabled and
// searches again in the next update.
struct FinalizeFindTargetSystem final : System {
    static constexpr auto Order = In<FinalizeFindTargetGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](Entity trigger, const FindTargetTagComponent& step, const Buffer<TargetableElement>& targets,
                    Switch<FindTargetTagComponent> armed) {
            if (!targets.empty()) {
                // Off makes the step match the query of RecycleFindTargetComponentSystem, which
                // clears the targets when it arms the step again. The targets stay in the buffer
                // until then, and DestroyEntityOnHitSystem reads them later in this group.
                armed.Off();
                CompleteTrigger<FindTargetTagComponent>(world, trigger);
            } else if (step.DestroyTriggerWhenEmpty) {
                RequestDeferredDestroy(commands, trigger);
            }
        });
    }
};

// Tracks which targets are in range of an activation, so that it reacts once to each arrival and departure.
struct TrackTargetInsideCastRangeSystem final : System {
    static constexpr auto Order = In<TrackTargetGroup>;

    void OnCreate() override { Require<FilterOutsideCastRange>(); }
    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<FindTargetTagComponent>>([&](const FilterInsideCastRange& filter,
                                                  const Buffer<TargetableElement>& targets,
                                                  const ActivatedStateEntityOwner& owner) {
            if (!filter.Track) return;
            for (TargetableElement target : targets) {
                // Recorded ahead of the function below, so the target has its buffer by the time
                // that function looks for it.
                commands.EnsureBuffer<TrackTargetInCastRange>(target.Value);
                // Runs after this loop has ended, so the target and the activation are captured by
                // value and not through the component references.
                commands.Run([=, state = owner.Value](World& world) {
                    Buffer<TrackTargetInCastRange>* tracks = world.TryEdit<TrackTargetInCastRange>(target.Value);
                    if (!tracks) return;
                    // An activation that has ended reports no more departures. Its entries are
                    // dropped here, when the next arrival is recorded on the same target.
                    tracks->RemoveIf([&](TrackTargetInCastRange track) { return !world.Exists(track.Owner); });
                    // Adds without looking for an existing entry. This relies on the filter with
                    // Track letting through only targets that have just entered the range.
                    tracks->push_back({state});
                });
            }
        });
        // The counterpart for departures: takes the entry of this activation off each target that
        // has left, so that a later return counts as a new arrival. A target without the buffer or
        // the entry is passed over.
        ForEach<With<FindTargetTagComponent, FilterOutsideCastRange>>(
            [&](const Buffer<TargetableElement>& targets, const ActivatedStateEntityOwner& owner) {
                for (TargetableElement target : targets) {
                    commands.Run([=, state = owner.Value](World& world) {
                        if (auto* tracks = world.TryEdit<TrackTargetInCastRange>(target.Value)) {
                            auto found = std::find(tracks->begin(), tracks->end(), TrackTargetInCastRange{state});
                            if (found != tracks->end()) tracks->erase(found);
                        }
                    });
                }
            });
    }
};

void BaseFindTargetAuthoring::Convert(CommandBuffer& commands, Entity entity) const {
    // Added switched off: the step does not search until RecycleFindTargetComponentSystem has
    // checked the other conditions and armed it.
    commands.AddSwitched(entity, FindTargetTagComponent{WaitForOtherTriggers, DestroyTriggerWhenEmpty}, false);
    // The options convert onto the same entity, because the filter systems look for their
    // components next to the step.
    for (const auto& option : Options) option->Convert(commands, entity);
}

void RegisterFindTargets(SystemList& systems) {
    systems.Add<FindTargetGroup, FilterTargetGroup, TrackTargetGroup, FinalizeFindTargetGroup,
                RecycleFindTargetComponentSystem, FindAllTargetSystem, FinalizeFindTargetSystem,
                TrackTargetInsideCastRangeSystem>();
}

} // namespace Foundation
