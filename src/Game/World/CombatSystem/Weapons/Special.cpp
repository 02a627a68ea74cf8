// Special weapons: a basic attack and a skill that take turns.

#include "Engine/Navigation/Agents.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CombatSystem/Weapons/Systems.h"

namespace Game {

// Decides in each frame whether a special weapon's basic attack or its timed skill may start. For
// each attack ability, the system counts its timers down, finds the skill with the same parent and
// caster, and lets Advance move that skill through cooldown, waiting and casting. Advance also
// tells whether the attack is free to start, so the two never start in the same frame. An
// activation is only requested, by switching on RequestActivate through the command buffer.
struct TimedSummonLifetimeSystem;

namespace {

struct SpecialWeaponAutoAttackAbilityTag {
    float CommitTime = 0;          // duration of an attack in seconds
    float TimedSkillBlockTime = 0; // seconds after an attack in which the skill is blocked
    float CurrentCooldown = 0, CurrentCommitTime = 0, CurrentTimedSkillBlockTime = 0; // remaining seconds of each
    REFLECT(SpecialWeaponAutoAttackAbilityTag, CommitTime, TimedSkillBlockTime, CurrentCooldown, CurrentCommitTime,
            CurrentTimedSkillBlockTime)
};

// The skill is cooling down, pending or being cast. IsPending and IsActivating are never both true
// after an update.
struct SpecialWeaponTimedSkillAbilityTag {
    float Cooldown = 0, CastingTime = 0;
    float ActivationDelay = 0; // seconds between the end of the cooldown and the cast
    bool TriggerImmediatelyOnFirstRun = false;
    float CurrentCooldown = 0, CurrentCastingTime = 0, CurrentActivationDelay = 0;
    bool IsPending = false;    // its cooldown is over, and it waits for its turn
    bool IsActivating = false; // it is being cast
    REFLECT(SpecialWeaponTimedSkillAbilityTag, Cooldown, CastingTime, ActivationDelay, TriggerImmediatelyOnFirstRun,
            CurrentCooldown, CurrentCastingTime, CurrentActivationDelay, IsPending, IsActivating)

    void Rest() {
        IsPending = IsActivating = false;
        CurrentActivationDelay = 0;
        // The full cooldown starts again, whether the skill was cast, refused or skipped.
        CurrentCooldown = Cooldown;
    }
};

// In seconds: the shortest time a cast blocks the attack, the shortest time an attack blocks the
// skill, and the lifetime a summon must have left beyond the casting time.
constexpr float MinimumActivationLockTime = 0.1f, MinimumTimedSkillHandoffBlockTime = 0.7f,
                LifetimeCompletionBuffer = 0.5f;

float AtLeast(float least, float value) { return value > least ? value : least; } // NaN gives `least`

struct ActivateSpecialWeaponAbilitySystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>.After<TimedSummonLifetimeSystem>();

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach<With<AbilityId, CastRangeComponent>>([&](Entity ability, SpecialWeaponAutoAttackAbilityTag& attack,
                                                         const Parent& parent, const CasterComponent& caster) {
            CountDown(attack.CurrentTimedSkillBlockTime);
            CountDown(attack.CurrentCooldown);
            CountDown(attack.CurrentCommitTime);
            const Entity other = FindSkill(parent.Value, caster.Value);
            if (!other) {
                // Without a skill only the attack's own cooldown matters; its commit time doesn't
                // hold it back.
                if (!IsStopped(caster.Value)) Attack(commands, ability, caster.Value, attack);
                return;
            }
            // Advance works on a copy, which is written back as a whole by the command below.
            SpecialWeaponTimedSkillAbilityTag skill = world.Get<SpecialWeaponTimedSkillAbilityTag>(other);
            const bool isFree = Advance(commands, other, skill, attack, caster.Value);
            commands.Add(other, skill);
            if (isFree) Attack(commands, ability, caster.Value, attack);
        });
    }

private:
    void CountDown(float& time) const { time = AtLeast(0, time - Time().Delta); }

    Entity FindSkill(Entity parent, Entity caster) {
        Entity found;
        ForEach<With<SpecialWeaponTimedSkillAbilityTag, AbilityId, CastRangeComponent>>(
            [&](Entity skill, const Parent& hangs, const CasterComponent& by) {
                // The first match wins, so one attack is paired with at most one skill.
                if (!found && hangs.Value == parent && by.Value == caster) found = skill;
            });
        return found;
    }

    // Updates the skill. Returns true if the attack may start.
    bool Advance(CommandBuffer& commands, Entity ability, SpecialWeaponTimedSkillAbilityTag& skill,
                 const SpecialWeaponAutoAttackAbilityTag& attack, Entity caster) {
        CountDown(skill.CurrentCastingTime);
        // Drops a waiting or running cast but keeps CurrentCooldown. A skill that was pending
        // therefore becomes pending again as soon as the caster can act.
        if (IsStopped(caster)) {
            skill.IsPending = skill.IsActivating = false;
            skill.CurrentCastingTime = skill.CurrentActivationDelay = 0;
            return false;
        }
        // The attack is held back during the cast. The cooldown begins only when the cast is over,
        // and the attack may start in that same frame.
        if (skill.IsActivating) {
            if (skill.CurrentCastingTime > 0) return false;
            skill.Rest();
        } else {
            CountDown(skill.CurrentCooldown);
            if (!skill.IsPending && skill.CurrentCooldown <= 0) {
                skill.IsPending = true;
                skill.CurrentActivationDelay = AtLeast(0, skill.ActivationDelay);
            }
        }
        // A running attack is not interrupted. The activation delay doesn't count down meanwhile
        // either: with a commit time of 0.5 and a delay of 0.3, a pending skill comes about 0.8
        // seconds after the attack.
        if (attack.CurrentCommitTime > 0) return false;
        if (!skill.IsPending) return true;
        CountDown(skill.CurrentActivationDelay);
        // A pending skill reserves the next turn, so no new attack starts while it waits for its
        // delay or block time.
        if (skill.CurrentActivationDelay > 0 || attack.CurrentTimedSkillBlockTime > 0) return false;
        const TimedSummonLifetime* life = world.Find<TimedSummonLifetime>(caster);
        // A cast of 2 seconds needs more than 2.5 seconds of remaining lifetime. Otherwise the
        // skill goes back to its cooldown, and the summon spends the rest on attacks.
        if (life && !(life->RemainingTime > AtLeast(0, skill.CastingTime) + LifetimeCompletionBuffer)) {
            skill.Rest();
            return true;
        }
        // The skill stays pending, and the attack may try with its own range.
        if (!IsAnybodyInRange(ability, caster)) return true;
        const bool isCast = RequestActivation(commands, ability);
        // A refused request costs the full cooldown. After an accepted one the cooldown is set to
        // 0, because it starts only at the end of the cast.
        skill.Rest();
        if (isCast) {
            skill.CurrentCooldown = 0;
            skill.IsActivating = true;
            skill.CurrentCastingTime = AtLeast(MinimumActivationLockTime, skill.CastingTime);
        }
        return false;
    }

    void Attack(CommandBuffer& commands, Entity ability, Entity caster, SpecialWeaponAutoAttackAbilityTag& attack) {
        // The request comes last because it has an effect; the other checks only read.
        if (attack.CurrentCooldown > 0 || !IsAnybodyInRange(ability, caster) || !RequestActivation(commands, ability))
            return;
        const StatHashMap* stats = world.Find<StatHashMap>(caster);
        const float speed = stats ? stats->Current(StatName::AttackSpeed) : 0;
        // An attack speed of 2 gives 0.5 seconds between attacks. A missing or zero speed gives 1
        // second.
        attack.CurrentCooldown = speed > 0 ? 1 / speed : 1;
        attack.CurrentCommitTime = attack.CommitTime;
        attack.CurrentTimedSkillBlockTime = AtLeast(MinimumTimedSkillHandoffBlockTime, attack.TimedSkillBlockTime);
    }

    bool IsStopped(Entity caster) const {
        const TimedSummonLifetime* life = world.Find<TimedSummonLifetime>(caster);
        return world.Has<ForceCancelQueuedAbility>(caster) || world.IsOn<DeathTag>(caster) ||
               (life && life->RemainingTime <= 0);
    }

    // Looks for a living, targetable agent of another team within the ability's cast range. A
    // caster without a position or team finds nobody.
    bool IsAnybodyInRange(Entity ability, Entity caster) {
        const WorldTransform* from = world.Find<WorldTransform>(caster);
        const TeamOwnerId* own = world.Find<TeamOwnerId>(caster);
        if (!from || !own) return false;
        const CastRangeComponent& range = world.Get<CastRangeComponent>(ability);
        bool isSomebody = false;
        ForEach<With<AgentBody>, Without<UntargetableTag, DeathTag>>([&](const TeamOwnerId& team,
                                                                         const WorldTransform& place) {
            isSomebody = isSomebody || (team.Value != own->Value &&
                                        range.ContainsDistanceSq(DistanceSquared(place.Position(), from->Position())));
        });
        return isSomebody;
    }

    bool RequestActivation(CommandBuffer& commands, Entity ability) const {
        // The component must already exist, since it is only switched on. An ability that is still
        // running or blocked refuses.
        if (!world.Has<RequestActivate>(ability) || world.IsOn<Duration>(ability) || world.Has<BlockedTag>(ability))
            return false;
        commands.Switch<RequestActivate>(ability, true);
        return true;
    }
};

// Inherits the skill's fields, so the configured values can be copied to the entity as they are.
struct TimedSkillConverter : IAbilityActivateConditionConverter, SpecialWeaponTimedSkillAbilityTag {
    void Convert(CommandBuffer& commands, Entity entity) const override {
        SpecialWeaponTimedSkillAbilityTag skill = *this;
        // Otherwise the configured CurrentCooldown is kept, and with its default of 0 the skill is
        // pending at the first update in which its caster can act.
        if (!TriggerImmediatelyOnFirstRun) skill.CurrentCooldown = Cooldown;
        commands.Add(entity, skill);
    }
    REFLECT_DERIVED(TimedSkillConverter, SpecialWeaponTimedSkillAbilityTag)
};

} // namespace

void RegisterSpecialWeapons(SystemList& systems) {
    systems.Add<ActivateSpecialWeaponAbilitySystem>();
    CombatWords()
        .Add<Sets<SpecialWeaponAutoAttackAbilityTag, IAbilityActivateConditionConverter>>(
            "SpecialWeaponAutoAttackAbilityTag")
        .Add<TimedSkillConverter>("SpecialWeaponTimedSkillAbilityTag");
}

} // namespace Game
