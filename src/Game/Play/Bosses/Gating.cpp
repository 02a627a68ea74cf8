// When a boss may act, and what he looks like then.

#include "Game/Play/Bosses/Systems.h"
#include "Game/World/View/VisualController.h"

namespace Game {

namespace {

struct TriggerOnBossAbilityNonAvailable {}; // met while the caster, a boss, is busy with no ability

// On an effect: its target becomes somebody else.
struct TransformAffectedTarget {
    Name TransformName; // whose animations it has then
    Name SkeletonDataAsset, InitialSkinName;
    float Scale = 1;
    Vector3 Position; // of the figure in its view
    REFLECT(TransformAffectedTarget, TransformName, SkeletonDataAsset, InitialSkinName, Scale, Position)
};

struct TransformedTag {}; // on the effect that has done it

// An effect stops its target's abilities, and nobody starts them again. A summon that goes bears the same mark for itself.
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
            // Whichever comes last makes it a target: this, or its abilities.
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
