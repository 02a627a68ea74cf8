// Ability activation: met conditions request it, the request is granted when cooldown, costs and blocks allow it, and
// the activation pays the costs, starts the cooldown and creates the first triggers.

#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/REDIzar/AbilityMainFlow/AbilityTemplates.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/REDIzar/TimelineSystems/Components.h"

namespace Foundation {

// ---- Requests

namespace {
struct HasStartedTag {}; // the condition AutoActiveOnStartTag has been met; it is met only once
} // namespace

// Works in two steps: it completes the conditions that it can judge itself, an ended cooldown and
// the start, and then requests activation for abilities whose conditions are all met.
struct AutoRequestActiveAbilitySystem final : System {
    static constexpr auto Order = In<AbilityMainFlowGroup>.After<TrackingTriggerConditionProgressSystem>();

    void OnUpdate() override {
        auto& commands = Commands<EndInitialization>();
        // Without<Duration> holds back abilities whose cooldown still runs; ActivateAbilitySystem
        // switches Duration on when it starts one.
        ForEach<With<AbilityId, Cooldown, CompletedTriggerHashSet>, Without<Duration>>(
            [&](Entity ability, const AutoActiveAfterCooldownTag& condition, const Buffer<LinkedEntity>& group) {
                if (condition.isCleanup && group.size() > 1) {
                    // Index 0 is the ability itself. With two more members, both are queued for
                    // destruction and the group shrinks to 1, so the next update doesn't request
                    // their destruction again.
                    for (size_t i = 1; i < group.size(); ++i) RequestDeferredDestroy(commands, group[i].Value);
                    world.Edit<LinkedEntity>(ability).resize(1);
                }
                CompleteTrigger<AutoActiveAfterCooldownTag>(world, ability);
            });
        ForEach<With<AbilityId, AutoActiveOnStartTag>, Without<HasStartedTag>>([&](Entity ability) {
            CompleteTrigger<AutoActiveOnStartTag>(world, ability);
            world.Add(ability, HasStartedTag{});
        });

        ForEach<With<AbilityId, CompletedAllTriggerConditionTag, AutoActiveTag>, Off<RequestActivate>>(
            [&](Entity ability, Switch<RequestActivate> request, Switch<AutoActiveTag> automatic,
                const RecycleTriggerEntityTag* repeats) {
                // A pending request, such as that of a blocked ability, needs no second one.
                if (world.Has<ActiveOneTimeTag>(ability) && world.IsOn<ActivatedTag>(ability)) return;
                // Without RecycleTriggerEntityTag the ability requests itself once and then drops
                // out of this query. With the tag it stays automatic and can request again.
                if (!repeats) automatic.Off();
                request.On();
            });
    }
};

// Turns a request into a grant when neither cooldown, block nor costs stand against it. A request
// that fails a check stays on and is tried again in later updates. Off<GrantedActivation> keeps a
// new request waiting while an earlier grant is still to be worked off.
struct ValidateRequestActiveAbilitySystem final : System {
    static constexpr auto Order = In<GameAbilityInitializeSystemGroup>;

    void OnUpdate() override {
        ForEach<With<AbilityId, RequestActivate>, Off<GrantedActivation>, Without<Duration, BlockedTag>>(
            [&](const CasterComponent& caster, const Buffer<AbilityCost>& costs, Switch<RequestActivate> request,
                Switch<GrantedActivation> granted) {
                const StatHashMap* stats = costs.empty() ? nullptr : world.Find<StatHashMap>(caster.Value);
                // With 5 left, a cost of 8 waits and a cost of 5 passes. A stat that the caster
                // doesn't have holds nothing back, and Pay skips it in the same way.
                for (const AbilityCost& cost : costs) {
                    const StatDataElement* stat = stats ? stats->Find(cost.Stat) : nullptr;
                    if (stat && stat->CurrentValue() < cost.Value) return; // pending until the caster can pay
                }
                // Both switches change together, so one request gives one grant.
                // ActivateAbilitySystem is ordered after this system and takes the grant from
                // there.
                request.Off();
                granted.On();
            });
    }
};

// Allows the next activation of ActiveOneTimeTag abilities when the last one has ended.
struct SetDisableActiveTagSystem final : System {
    static constexpr auto Order = In<AbilityMainFlowGroup>;

    void OnUpdate() override {
        ForEach<With<AbilityId, ActiveOneTimeTag, ActivatedTag>>(
            [&](Buffer<LinkedEntity>& group, Switch<ActivatedTag> active) {
                // What remains is the ability and its running activations, which carry the
                // CasterComponent given to them by ActivateAbilitySystem.
                group.RemoveIf([&](LinkedEntity member) { return !world.Has<CasterComponent>(member.Value); });
                if (group.size() <= 1) active.Off();
            });
        // An ability that isn't activated meets this condition, both before its first activation
        // and after the last one has ended.
        ForEach<With<AbilityId, ActiveOneTimeTag, CompletedTriggerHashSet>, Without<ActivatedTag>>(
            [&](Entity ability) { CompleteTrigger<ActiveOneTimeTag>(world, ability); });
    }
};

// ---- Activation

struct ActivateAbilitySystem final : System {
    static constexpr auto Order = In<GameAbilityInitializeSystemGroup>.After<ValidateRequestActiveAbilitySystem>();

    void OnUpdate() override {
        // The state entity, its triggers and the tag switches appear when this buffer is played,
        // whereas Pay changes the caster's stats right away.
        auto& commands = Commands<BeginInitialization>();
        ForEach<With<AbilityId, GrantedActivation>>(
            [&](Entity ability, const CasterComponent& caster, const Cooldown& cooldown,
                const CastRangeComponent& range, const AbilityEffectPoolComponent& pool,
                const Buffer<AbilityCost>& costs, const Buffer<AbilityTimelineInitialElement>& triggers,
                Buffer<LinkedEntity>& activations) {
                // Destroyed activations would otherwise pile up in the group of an ability that is
                // used often.
                activations.RemoveIf([&](LinkedEntity earlier) { return !world.Exists(earlier.Value); });
                // A caster without stats neither pays nor gets a cooldown. A cooldown of 0 starts
                // no Duration, so it doesn't delay the next request.
                if (world.Has<StatHashMap>(caster.Value)) {
                    if (cooldown.Value > 0) commands.AddSwitched(ability, Duration{cooldown.Value, 0}, true);
                    if (!costs.empty()) Pay(world.Edit<StatHashMap>(caster.Value), costs);
                }
                commands.Switch<GrantedActivation>(ability, false);
                commands.Switch<ActivatedTag>(ability, true);
                commands.Switch<AbilityActivatedOnceTag>(ability, true);

                // Each activation gets a state entity of its own, so several activations of one
                // ability can run side by side, each with its own triggers.
                Entity state =
                    commands.Create(EntityName{pool.Value->StateName}, caster, range, AbilityOwner{ability}, pool);
                commands.Append(ability, LinkedEntity{state});
                // This has to come before StartTrigger, which appends to the same buffer. The
                // state is its own first member, so with 2 initial triggers its group has 3
                // members.
                commands.SetBuffer<LinkedEntity>(state).push_back({state});
                for (const AbilityTimelineInitialElement& trigger : triggers)
                    StartTrigger(commands, trigger.Prefab, state, caster.Value);
            });
    }

    // Costs are booked as negative flat bonuses on the stat: a cost of 8 adds -8.
    static void Pay(StatHashMap& stats, const Buffer<AbilityCost>& costs) {
        for (const AbilityCost& cost : costs) {
            if (StatDataElement* stat = stats.Find(cost.Stat)) stat->AddBonusRunTimeFlatValue(-cost.Value);
        }
    }
};

// ---- Preparation of ability entities, once each

// Numbers the triggers, and sorts them: started by the activation, or by another trigger.
struct SetupAbilityTimelineTriggerOrderSystem final : System {
    static constexpr auto Order = In<GameAbilityInitializeSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndInitialization>();
        ForEach<IncludeTemplates, With<AbilityId>, Without<AbilityTimelineInitialElement>>(
            [&](Entity ability, const AbilityTimelinePrefabComponent& timeline) {
                // Set before the early return, because this buffer is what the query excludes and
                // what ActivateAbilitySystem requires. An ability without triggers gets an empty
                // one and isn't visited again.
                auto& initial = commands.SetBuffer<AbilityTimelineInitialElement>(ability);
                const Buffer<Child>* triggers = world.Find<Child>(timeline.Value);
                if (!triggers) return;
                for (size_t i = 0; i < triggers->size(); ++i) {
                    Entity trigger = (*triggers)[i].Value;
                    if (!world.Has<TriggerByAnotherTrigger>(trigger)) initial.push_back({trigger});
                    commands.Add(trigger, TriggerIndex{static_cast<int>(i)});

                    // Collects the triggers that this one starts. If triggers 1 and 2 both name
                    // index 0, then trigger 0 gets the two in its WaitToTrigger buffer, and the
                    // initial list holds 0 alone.
                    Buffer<WaitToTrigger> waiting;
                    for (Child other : *triggers) {
                        const auto* starter = world.Find<TriggerByAnotherTrigger>(other.Value);
                        if (starter && starter->TriggerIndex == static_cast<int>(i)) waiting.push_back({other.Value});
                    }
                    if (!waiting.empty()) commands.Add(trigger, std::move(waiting));
                }
            });
    }
};

struct CreateAbilityEffectPoolSystem final : System {
    static constexpr auto Order = In<GameAbilityInitializeSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndInitialization>();
        ForEach<IncludeTemplates, Without<AbilityEffectPoolComponent>>(
            [&](Entity entity, const AbilityId& ability, const Buffer<AbilityEffectElement>& effects) {
                // One pool serves the ability and its activations: ActivateAbilitySystem passes
                // the component on to each state entity and takes the state's name from it, so the
                // name is formatted once.
                auto pool = std::make_shared<AbilityEffectPool>();
                pool->StateName = Format("ActivatedState_{0}", ability.Value);
                // When two effects have the same id, the first counts.
                for (const AbilityEffectElement& effect : effects) {
                    pool->Effects.emplace(world.Get<AbilityEffectId>(effect.EffectPrefab).Value, effect.EffectPrefab);
                }
                // Adding the component ends the match with the query, so the pool is built once
                // for an entity.
                commands.Add(entity, AbilityEffectPoolComponent{std::move(pool)});
            });
    }
};

// Copies a trigger prefab for one activation and ties it to the state and the caster. Everything
// is recorded in the given buffer, so the returned entity gets its components when that buffer is
// played.
Entity StartTrigger(CommandBuffer& commands, Entity prefab, Entity state, Entity caster) {
    Entity trigger = commands.Instantiate(prefab);
    commands.Add(trigger, ActivatedStateEntityOwner{state}, CasterComponent{caster}, AwaitsFirstPassTag{},
                 Buffer<TargetableElement>(), Buffer<ExcludeAffectedTargetElement>());
    // The prefab is a child of the ability's timeline, and a copy must not stay attached there. It
    // belongs to the state's group instead.
    commands.Remove<Parent>(trigger);
    commands.Append(state, LinkedEntity{trigger});
    return trigger;
}

void RegisterAbilityMainFlow(SystemList& systems) {
    systems.Add<AutoRequestActiveAbilitySystem, ValidateRequestActiveAbilitySystem, SetDisableActiveTagSystem,
                ActivateAbilitySystem, SetupAbilityTimelineTriggerOrderSystem, CreateAbilityEffectPoolSystem>();
    // The strings are the names under which the converters are found. Renaming a struct doesn't
    // change them, and changing a string means changing the data that uses it.
    ConverterNames("REDIzar.Systems.AbilityMainFlow.Components", "REDIzar")
        .Add<Adds<ActiveOneTimeTag, IAbilityActivateConditionConverter>>("ActiveOneTimeTag")
        .Add<Sets<AutoActiveAfterCooldownTag, IAbilityActivateConditionConverter>>("AutoActiveAfterCooldownTag")
        .Add<Adds<AutoActiveOnStartTag, IAbilityActivateConditionConverter>>("AutoActiveOnStartTag+_")
        .Add<Adds<EndBattleComponent, IAbilityActionComponentConverter>>("EndBattleComponent+_");
}

} // namespace Foundation
