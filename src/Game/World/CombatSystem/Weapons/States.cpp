// Abilities set the animation state of their weapon's view, and wait until the weapon is idle.

#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CombatSystem/Weapons/Systems.h"
#include "Game/World/View/WeaponSlotView.h"

namespace Game {

namespace {

// Sets an animation state of the caster's view, once.
struct TriggerWeaponSlotAnimation {
    float Duration = 0; // the animation is scaled to these seconds; 0: its own length
    Name AnimationName = "Attack";
    REFLECT(TriggerWeaponSlotAnimation, Duration, AnimationName)
};
// Sets an animation state that lasts for the caster's attack interval.
struct TriggerWeaponSlotAnimationOnCasterCooldown {
    Name AnimationName = "Attack";
    float DurationScale = 1;
    REFLECT(TriggerWeaponSlotAnimationOnCasterCooldown, AnimationName, DurationScale)
};
struct TriggerWhenWeaponIdle {};       // trigger condition: the caster is not flying
struct BlockWeaponAbilityComponent {}; // data only: no system uses it

struct TriggerWeaponAnimationSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([&](Entity who, const CasterComponent& caster, const TriggerWeaponSlotAnimation& request) {
            WeaponSlotView* view = FindView<WeaponSlotView>(world, caster.Value);
            if (!view) return; // the view may not exist yet
            view->SetState(request.AnimationName.View(), request.Duration);
            world.Remove<TriggerWeaponSlotAnimation>(who);
        });
    }
};

struct TriggerWeaponSlotAnimationOnCasterCooldownSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    // The state may be requested again after it has ended.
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
