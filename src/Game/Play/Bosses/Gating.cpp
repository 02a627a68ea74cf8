// Transformation of bosses, and effects that stop a boss's abilities.

#include "Game/Play/Bosses/Systems.h"
#include "Game/World/View/VisualController.h"

namespace Game {

namespace {

struct TriggerOnBossAbilityNonAvailable {}; // met when the caster is a boss that casts no ability

// On an effect: gives its target another skeleton and other animations.
struct TransformAffectedTarget {
    Name TransformName; // key of the animation set to use
    Name SkeletonDataAsset, InitialSkinName;
    float Scale = 1;
    Vector3 Position; // of the figure in its view
    REFLECT(TransformAffectedTarget, TransformName, SkeletonDataAsset, InitialSkinName, Scale, Position)
};

struct TransformedTag {}; // on an effect that has been applied

// Effects that stop their target's abilities until the tag is removed. A summon at the end of its lifetime has the same
// tag for itself, and is skipped.
struct ForceCancelBossAbilitySystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        ForEach<With<ForceCancelQueuedAbility>, Without<TimedSummonLifetime>>(
            [&](const AffectedTargetComponent& target) { commands.Add(target.Value, ForceCancelQueuedAbility{}); });
    }
};

struct WaitOnBossAbilityNonAvailableSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        ForEach<With<TriggerOnBossAbilityNonAvailable>>([&](Entity trigger, const CasterComponent& caster) {
            const auto* pause = world.Find<CasterStopActivateAbilityTag>(caster.Value);
            if (!pause || pause->RemainCastingTime > 0 || !world.Has<BossTag>(caster.Value)) return;
            CompleteTrigger<TriggerOnBossAbilityNonAvailable>(commands, trigger);
            commands.Remove<TriggerOnBossAbilityNonAvailable>(trigger);
        });
    }
};

struct TransformAffectedTargetSystem final : System {
    static constexpr auto Order = In<PresentationGroup>;

    void OnUpdate() override {
        ForEach([&](Entity effect, const TransformAffectedTarget& look, const AffectedTargetComponent& target) {
            const Entity unit = target.Value;
            auto* figure = FindView<VisualController>(world, unit);
            if (!figure || world.Has<TransformedTag>(effect)) return;
            world.Add(effect, TransformedTag{});
            figure->VisualTransform(look.TransformName.ToString(), look.SkeletonDataAsset.ToString(),
                                    look.InitialSkinName.ToString(), look.Scale, look.Position);
            if (!world.Has<UntargetableUntilTransformTag>(unit)) return;
            // The unit becomes targetable when it is transformed and its abilities are ready, in either order.
            if (!world.Has<UntargetableUntilAbilitiesReadyTag>(unit)) world.Switch<UntargetableTag>(unit, false);
            world.Remove<UntargetableUntilTransformTag>(unit);
        });
    }
};

} // namespace

void RegisterBossAbilities(SystemList& systems) {
    systems.Add<ForceCancelBossAbilitySystem, TransformAffectedTargetSystem, WaitOnBossAbilityNonAvailableSystem>();
    CombatWords()
        .Add<ActionWord<TransformAffectedTarget>>("TransformAffectedTarget+_")
        .Add<ConditionWord<TriggerOnBossAbilityNonAvailable>>("TriggerOnBossAbilityNonAvailable+_");
}

} // namespace Game
