// Ability queue of casters with several abilities: one at a time, drawn by weight from those that are ready and have a
// target in range, unless an effect has requested one. The casting time blocks the others.

#include "Engine/Navigation/AgentIndex.h"
#include "Engine/Navigation/Agents.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/World/CombatSystem/Activation/Systems.h"
#include "Game/World/CombatSystem/Pets/Components.h"

namespace Game {

// Declared in Game rather than in the unnamed namespace below, where it would be a different type
// and the ordering would not refer to the real system.
struct TimedSummonLifetimeSystem;

namespace {

// On an ability that is activated by the queue.
struct AutoActiveQueuedAbilityTag {
    float Weight = 0;      // 0 or less: only on request
    float CastingTime = 0; // seconds in which the caster starts nothing else
    // `Cooldown` is the full length, `CurrentCooldown` what is left of it. An ability is ready at
    // 0 or less, so a positive authored `CurrentCooldown` delays its first use.
    float Cooldown = 0, CurrentCooldown = 0;
    REFLECT(AutoActiveQueuedAbilityTag, Weight, CastingTime, Cooldown, CurrentCooldown)
};
// Like AutoActiveQueuedAbilityTag, with a cooldown that depends on the caster's attack speed.
struct AutoActiveQueuedAbilityBaseOnCasterCoolDownTag {
    float Weight = 1, CastingTime = 0.1f;
    REFLECT(AutoActiveQueuedAbilityBaseOnCasterCoolDownTag, Weight, CastingTime)
};
// On an effect of a summon: its master uses that ability on the target next.
struct RequestQueuedAbility {
    Name AbilityId;
    REFLECT(RequestQueuedAbility, AbilityId)
};
struct QueuedAbilityRequest { // on the master; further requests are ignored until it is done
    Name AbilityId;
    Entity Target;
};

// Replaces the pending tag with the ordinary queue tag, so the rest of the queue knows only one
// kind. As the pending tag is removed, the attack speed is read once and later changes of it do
// not alter the cooldown.
struct ConvertCooldownStatToQueuedAbilityCastingTimeSystem final : System {
    static constexpr auto Order = In<GameAbilityInitializeSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach([&](Entity ability, const AutoActiveQueuedAbilityBaseOnCasterCoolDownTag& pending,
                    const CasterComponent& caster) {
            const StatDataElement* speed = FindStat(world, caster.Value, StatName::AttackSpeed);
            // With a casting time of 0.1 and an attack speed of 2 attacks per second, the cooldown
            // is 0.1 + 1 / 2 = 0.6 seconds. Without the stat it is just the casting time.
            const float cooldown = pending.CastingTime + (speed ? 1 / speed->CurrentValue() : 0);
            commands.Add(ability, AutoActiveQueuedAbilityTag{pending.Weight, pending.CastingTime, cooldown});
            commands.Remove<AutoActiveQueuedAbilityBaseOnCasterCoolDownTag>(ability);
        });
    }
};

// For each caster the pause is counted down, the ready abilities are collected, and then one is
// taken from a request or by weight. `ready` is shared by these steps and belongs to the caster
// being handled.
struct ActivateQueuedAbilityByWeightSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>.After<TimedSummonLifetimeSystem>();

    void OnUpdate() override {
        random = RandomOfFrame(Time());
        // Positions are valid for one update only. They are gathered when a caster first needs
        // them, so an update in which nobody draws does not pay for it.
        knowsTargets = false;
        ForEach([&](Entity caster, CasterStopActivateAbilityTag& pause, const Buffer<AbilityContainerElement>& own) {
            // Comes before all checks, so the casting time also runs out for casters that are held
            // back.
            pause.RemainCastingTime = std::fmax(pause.RemainCastingTime - Time().Delta, 0.f);
            // CollectReady has to come last: it fills `ready`, which Serve and Draw rely on.
            if (pause.RemainCastingTime > 0 || IsHeldBack(caster) || !CollectReady(own)) return;
            const Entity next = world.Has<QueuedAbilityRequest>(caster) ? Serve(caster) : Draw(caster);
            if (!next) return;
            auto& queued = world.Edit<AutoActiveQueuedAbilityTag>(next);
            // Cooldown and casting time both start at the moment of choice. With a cooldown of 3
            // and a casting time of 1, the caster may start another ability after 1 second and
            // this one again after 3.
            queued.CurrentCooldown = queued.Cooldown;
            pause.RemainCastingTime = queued.CastingTime;
            CompleteTrigger<AutoActiveQueuedAbilityTag>(world, next);
        });
    }

private:
    // Skips summons that were sent somewhere, and pets without a navigation agent.
    bool IsHeldBack(Entity caster) const {
        return world.Has<ForceCancelQueuedAbility>(caster) ||
               world.Has<SummonedEntityMovingToAffectedTargetSide>(caster) ||
               (world.Has<SummonedEntityPetBehavior>(caster) && !world.Has<AgentBody>(caster));
    }

    // Returns false while an ability is about to start.
    bool CollectReady(const Buffer<AbilityContainerElement>& own) {
        ready.clear();
        // Abilities without the queue tag are passed over, so one that is activated in another way
        // neither blocks the queue nor is drawn by it.
        for (const AbilityContainerElement& element : own) {
            const Entity ability = element.AbilityInstance;
            const auto* queued = world.Find<AutoActiveQueuedAbilityTag>(ability);
            if (!queued) continue;
            // On this return `ready` may be only partly filled and must not be used.
            if (world.IsOn<RequestActivate>(ability) || world.IsOn<GrantedActivation>(ability)) return false;
            if (!(queued->CurrentCooldown > 0)) ready.push_back(ability);
        }
        return true;
    }

    // Returns the requested ability. While it is not ready, the others continue.
    Entity Serve(Entity caster) {
        // Taken as a copy, because the component is removed below while its values are still
        // needed.
        const QueuedAbilityRequest request = world.Get<QueuedAbilityRequest>(caster);
        const WorldTransform* place = world.Find<WorldTransform>(request.Target);
        // A request whose target is gone, dead or untargetable is dropped. The caster starts
        // nothing in this update and draws normally in the next.
        if (!place || world.IsOn<UntargetableTag>(request.Target) || world.IsOn<DeathTag>(request.Target)) {
            world.Remove<QueuedAbilityRequest>(caster);
            return {};
        }
        // Looks only among the ready abilities and checks neither weight nor range. This is how an
        // ability of weight 0 gets used, and a requested one may start with its target out of
        // range.
        auto wanted = std::ranges::find_if(
            ready, [&](Entity ability) { return world.Get<AbilityId>(ability).Value == request.AbilityId; });
        if (wanted == ready.end()) return Draw(caster);
        // Fixes the requested target and its present position as the aim, which a drawn ability
        // does not get here.
        world.Add(caster, AimingComponent{request.Target, place->Position()});
        world.Remove<QueuedAbilityRequest>(caster);
        return *wanted;
    }

    // Narrows `ready` to what can be drawn. Any queued ability with a positive weight needs a
    // CastRangeComponent, since it is read without a check.
    Entity Draw(Entity caster) {
        auto weight = [&](Entity ability) { return world.Get<AutoActiveQueuedAbilityTag>(ability).Weight; };
        std::erase_if(ready, [&](Entity ability) {
            return !(weight(ability) > 0) || !IsAnybodyInReach(caster, world.Get<CastRangeComponent>(ability));
        });
        if (ready.empty()) return {};
        // Each ability owns a stretch of the total as long as its weight. With weights 1 and 3 and
        // a random 0.5, the roll is 2; subtracting 1 leaves 1, subtracting 3 gives -2, so the
        // second is chosen. It has 3 chances in 4.
        float roll = 0;
        for (Entity ability : ready) roll += weight(ability);
        roll *= random.NextFloat();
        for (Entity ability : ready) {
            if ((roll -= weight(ability)) <= 0) return ability;
        }
        // Reached only if rounding leaves a tiny remainder after the last subtraction.
        return ready.back();
    }

    // Every team other than the caster's own counts as opposing. A caster without a transform or a
    // team reaches nobody, so it draws nothing.
    bool IsAnybodyInReach(Entity caster, const CastRangeComponent& range) {
        const WorldTransform* from = world.Find<WorldTransform>(caster);
        const TeamOwnerId* own = world.Find<TeamOwnerId>(caster);
        if (!from || !own) return false;
        // Sets the flag and tests its old value in one step, so the collection runs once per
        // update, however many casters ask.
        if (!std::exchange(knowsTargets, true)) CollectTargets();
        return std::ranges::any_of(targets, [&](const Team& team) {
            return team.Number != own->Value && std::ranges::any_of(team.Places, [&](Vector3 place) {
                       return range.ContainsDistanceSq(DistanceSquared(place, from->Position()));
                   });
        });
    }

    void CollectTargets() {
        // Empties the lists but keeps the teams, so their memory is reused from update to update.
        for (Team& team : targets) team.Places.clear();
        // An infinite radius makes the centre irrelevant: the whole index is visited.
        world.GetSingle<AgentIndex>().Visit({}, INFINITY, AllLayers, [&](const AgentIndex::Entry& agent) {
            const TeamOwnerId* own = world.Find<TeamOwnerId>(agent.Who);
            if (!own || world.IsOn<UntargetableTag>(agent.Who) || world.IsOn<DeathTag>(agent.Who)) return;
            auto team = std::ranges::find(targets, own->Value, &Team::Number);
            // A team seen for the first time is appended, and insert returns the iterator to it,
            // so the next line works in both cases.
            if (team == targets.end()) team = targets.insert(team, {own->Value, {}});
            team->Places.push_back(agent.Position);
        });
    }

    // Positions of all targetable units in this frame, by team. Most casters are enemies, which have few opponents.
    struct Team {
        int Number;
        std::vector<Vector3> Places;
    };
    std::vector<Team> targets;
    bool knowsTargets = false;
    RandomStream random;
    std::vector<Entity> ready;
};

// The value may end slightly below 0, for example 0.01 - 0.016 = -0.006. That still means ready,
// because the queue tests for greater than 0 and not for equality.
struct CooldownAutoActiveBossAbilitySystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        ForEach([delta = Time().Delta](AutoActiveQueuedAbilityTag& queued) {
            if (queued.CurrentCooldown > 0) queued.CurrentCooldown -= delta;
        });
    }
};

struct RequestQueuedAbilitySystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>.First();

    void OnUpdate() override {
        ForEach([&](const RequestQueuedAbility& request, const AffectedTargetComponent& target,
                    const CasterComponent& caster) {
            // Goes two steps up: the caster of the effect is the summon, and the summon's own
            // caster is the master.
            const CasterComponent* master = world.Find<CasterComponent>(caster.Value);
            // Only a master that takes part in the queue receives a request, since otherwise
            // nothing in the queue would serve it. An open request is not overwritten.
            if (master && world.Has<CasterStopActivateAbilityTag>(master->Value) &&
                !world.Has<QueuedAbilityRequest>(master->Value))
                world.Add(master->Value, QueuedAbilityRequest{request.AbilityId, target.Value});
        });
    }
};

} // namespace

void RegisterQueue(SystemList& systems) {
    systems.Add<ActivateQueuedAbilityByWeightSystem, ConvertCooldownStatToQueuedAbilityCastingTimeSystem,
                CooldownAutoActiveBossAbilitySystem, RequestQueuedAbilitySystem>();
    CombatWords()
        .Add<Sets<AutoActiveQueuedAbilityBaseOnCasterCoolDownTag, IAbilityActivateConditionConverter>>(
            "AutoActiveQueuedAbilityBaseOnCasterCoolDownTag+_")
        .Add<Sets<AutoActiveQueuedAbilityTag, IAbilityActivateConditionConverter>>("AutoActiveQueuedAbilityTag")
        .Add<MarkWord<CasterStopActivateAbilityTag>>("CasterStopActivateAbilityTag+_")
        .Add<MarkWord<ForceCancelQueuedAbility>>("ForceCancelQueuedAbility")
        .Add<ActionWord<RequestQueuedAbility>>("RequestQueuedAbility")
        .Add<ActionWord<RequestQueuedAbility>>("RequestQueuedAbility+_");
}

} // namespace Game
