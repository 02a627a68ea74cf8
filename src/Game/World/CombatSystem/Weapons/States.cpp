// Abilities of a weapon say what its view shows, and wait until the weapon has time for them.

#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CombatSystem/Weapons/Systems.h"
#include "Game/World/View/WeaponSlotView.h"

namespace Game {

namespace {

// Asks the view of the caster for a state, once.
struct TriggerWeaponSlotAnimation {
    float Duration = 0; // seconds into which it has to fit; 0: its own
    Name AnimationName = "Attack";
    REFLECT(TriggerWeaponSlotAnimation, Duration, AnimationName)
};
// The same, as long as the caster takes from one attack to the next.
struct TriggerWeaponSlotAnimationOnCasterCooldown {
    Name AnimationName = "Attack";
    float DurationScale = 1;
    REFLECT(TriggerWeaponSlotAnimationOnCasterCooldown, AnimationName, DurationScale)
};
struct TriggerWhenWeaponIdle {};       // the caster is not out flying
struct BlockWeaponAbilityComponent {}; // says something about an ability; nothing happens by it

struct TriggerWeaponAnimationSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([&](Entity who, const CasterComponent& caster, const TriggerWeaponSlotAnimation& request) {
            WeaponSlotView* view = FindView<WeaponSlotView>(world, caster.Value);
            if (!view) return; // it may still come
            view->SetState(request.AnimationName.View(), request.Duration);
            world.Remove<TriggerWeaponSlotAnimation>(who);
        });
    }
};

struct TriggerWeaponSlotAnimationOnCasterCooldownSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    // Again as soon as the last one has been shown.
    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<Changed<TriggerWeaponSlotAnimationOnCasterCooldown>, Without<TriggerWeaponSlotAnimation>>(
            [&](Entity who, const TriggerWeaponSlotAnimationOnCasterCooldown& request, const CasterComponent& caster) {
                const StatHashMap* stats = world.Find<StatHashMap>(caster.Value);
                if (!stats) return;
                const float period = 1 / stats->Current(StatName::AttackSpeed);
                commands.Add(who, TriggerWeaponSlotAnimation{period * request.DurationScale, request.AnimationName});
            });
    }
};

struct TriggerWhenWeaponIdleSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        ForEach<With<TriggerWhenWeaponIdle>>([&](Entity trigger, const CasterComponent& caster) {
            if (!world.Has<WeaponMovingToAffectedTargetInRange>(caster.Value) &&
                !world.Has<WeaponMovingBackToLocal>(caster.Value))
                CompleteTrigger<TriggerWhenWeaponIdle>(world, trigger);
        });
    }
};

} // namespace

void RegisterWeaponStates(SystemList& systems) {
    systems.Add<TriggerWeaponAnimationSystem, TriggerWeaponSlotAnimationOnCasterCooldownSystem,
                TriggerWhenWeaponIdleSystem>();
    CombatWords()
        .Add<MarkWord<BlockWeaponAbilityComponent>>("BlockWeaponAbilityComponent+_")
        .Add<ConditionWord<TriggerOnCounterWeaponAttacked>>("TriggerOnCounterWeaponAttacked+_")
        .Add<ConditionWord<TriggerOnWeaponCritAttack>>("TriggerOnWeaponCritAttack+_")
        .Add<ActionWord<TriggerWeaponSlotAnimation>>("TriggerWeaponSlotAnimation+_")
        .Add<ActionWord<TriggerWeaponSlotAnimationOnCasterCooldown>>("TriggerWeaponSlotAnimationOnCasterCooldown+_")
        .Add<ConditionWord<TriggerWhenWeaponIdle>>("TriggerWhenWeaponIdle+_");
}

} // namespace Game
