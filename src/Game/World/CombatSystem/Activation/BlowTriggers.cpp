// Triggers and target finders for hits: the caster has hit or was hit.

#include "Game/World/CombatSystem/Activation/Systems.h"
#include "Game/World/CommonSystems/Hits.h"

namespace Game {

namespace {

struct TriggerOnAttack {};         // the caster has attacked, even if he missed
struct TriggerOnAttacked {};       // the caster was damaged
struct TriggerOnBarrierBlocked {}; // the caster's barrier has blocked a hit
struct FindAttackedComponent {};   // finds the units that the caster has damaged
struct FindAttackerComponent {};   // finds the units that have damaged the caster

// Runs last in its group, when the result of each hit is final.
struct WaitOnTriggerWhenDealingDamage final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>.Last();

    struct Hurt {
        Entity Attacker, Victim;
    };
    std::vector<Hurt> LastHurts; // hits of the last frame; their entities are gone when abilities search for targets

    void OnUpdate() override {
        LastHurts.clear();
        // Periodic damage, such as burning, only counts when it is applied.
        ForEach<Without<EndTimeComponent>>([&](const DealDamageTag& blow, const AffectedTargetComponent& target,
                                               const CasterComponent& caster, const BackPackDealDamageTag* details) {
            const Entity attacker = caster.Value;
            if (blow.OutputDamage > 0) LastHurts.push_back({attacker, target.Value});
            CompleteTriggersOf<TriggerOnAttack>(world, world, attacker);

            const Entity victim = TargetOwnerProxy::Resolve(world, target.Value);
            if (details && details->IsBarrierBlocked) return CompleteFor<TriggerOnBarrierBlocked>(victim);
            if (blow.IsMiss || !(blow.OutputDamage > 0)) return;
            if (blow.IsCritical) {
                CompleteTriggersOf<TriggerOnWeaponCritAttack>(world, world, attacker);
                if (const WeaponOwner* owner = world.Find<WeaponOwner>(attacker))
                    CompleteTriggersOf<TriggerOnWeaponCritAttack>(world, world, owner->Value);
            }
            CompleteFor<TriggerOnAttacked>(victim);
            const StatDataElement* answers = FindStat(world, victim, StatName::ReflectCounterType);
            if (details && details->HasCounterType && answers &&
                static_cast<int>(answers->CurrentValue()) == static_cast<int>(details->CounterType))
                CompleteFor<TriggerOnCounterWeaponAttacked>(victim);
        });
    }

private:
    // Hits on a body part count for its owner.
    template<class Condition> void CompleteFor(Entity victim) {
        ForEach<With<Condition>>([&](Entity trigger, const CasterComponent& caster) {
            if (TargetOwnerProxy::Resolve(world, caster.Value) == victim) CompleteTrigger<Condition>(world, trigger);
        });
    }
};

struct FindByBlowsSystem final : System {
    static constexpr auto Order = In<FindTargetGroup>;

    void OnUpdate() override {
        const auto& hurts = world.FindSystem<WaitOnTriggerWhenDealingDamage>()->LastHurts;
        if (hurts.empty()) return;
        using Hurt = WaitOnTriggerWhenDealingDamage::Hurt;
        Find<FindAttackedComponent>(hurts, &Hurt::Attacker, &Hurt::Victim);
        Find<FindAttackerComponent>(hurts, &Hurt::Victim, &Hurt::Attacker);
    }

private:
    template<class Step, class Hurts, class Side> void Find(const Hurts& hurts, Side own, Side other) {
        ForEach<With<FindTargetTagComponent, Step>>(
            [&](const CasterComponent& caster, Buffer<TargetableElement>& targets) {
                for (const auto& hurt : hurts) {
                    if (hurt.*own == caster.Value && world.Exists(hurt.*other)) targets.push_back({hurt.*other});
                }
            });
    }
};

} // namespace

void RegisterBlowTriggers(SystemList& systems) {
    systems.Add<FindByBlowsSystem, WaitOnTriggerWhenDealingDamage>();
    CombatWords()
        .Add<FinderWord<FindAttackedComponent>>("FindAttackedComponent+_")
        .Add<FinderWord<FindAttackerComponent>>("FindAttackerComponent+_")
        .Add<ConditionWord<TriggerOnAttack>>("TriggerOnAttack+_")
        .Add<ConditionWord<TriggerOnAttacked>>("TriggerOnAttacked+_")
        .Add<ConditionWord<TriggerOnBarrierBlocked>>("TriggerOnBarrierBlocked+_");
}

} // namespace Game
