// Passes a caster's aim on to the entities of its ability, and lets effects suspend the aim of weapons.

#include "Game/World/CombatSystem/Activation/Systems.h"

namespace Game {

namespace {

// An empty mark on an effect; the system below acts on the effect's target, not on the effect
// itself.
struct StopAimOnAffectedTargetComponent {};
struct AttachAimedChaseEntity {};    // chases the caster's aim
struct AttachAimedTargetPosition {}; // moves to the current position of the caster's aim

// Suspends the aim of the effect's target and notes that target on the effect as TargetOf.
// RevertStopAimOnAffectedTargetSystem works from this note alone.
struct StopAimOnAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<StopAimOnAffectedTargetComponent>, Changed<StopAimOnAffectedTargetComponent>>(
            [&](Entity effect, const AffectedTargetComponent& target) {
                // The tag waits in the command buffer, whereas the note in the next line is
                // written directly.
                commands.Add(target.Value, StopAimComponentTag{});
                world.Add(effect, TargetOf<StopAimOnAffectedTargetComponent>{target.Value});
            });
    }
};

// Gives the aim back once the effect has no Duration.
struct RevertStopAimOnAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach<Without<Duration>>([&](Entity effect, const TargetOf<StopAimOnAffectedTargetComponent>& target) {
            commands.Remove<StopAimComponentTag>(target.Value);
            // The note goes as well, otherwise the effect would match again in later frames.
            commands.Remove<TargetOf<StopAimOnAffectedTargetComponent>>(effect);
        });
    }
};

} // namespace

// Hands the caster's aim on in two ways: as an entity to follow, or as a position read once.
// Without keeps a target that has already been set.
struct TransferAimingToTargetSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<AttachAimedChaseEntity>, Changed<AttachAimedChaseEntity>, Without<ChaseTargetEntity>>(
            [&](Entity who, const CasterComponent& caster) {
                const AimingComponent* aim = world.Find<AimingComponent>(caster.Value);
                // Only something with a transform can be followed; for other aims nothing is
                // added.
                if (aim && world.Has<LocalTransform>(aim->Value)) commands.Add(who, ChaseTargetEntity{aim->Value});
            });
        ForEach<With<AttachAimedTargetPosition>, Changed<AttachAimedTargetPosition>, Without<TargetPosition>>(
            [&](Entity who, const CasterComponent& caster) {
                const AimingComponent* aim = world.Find<AimingComponent>(caster.Value);
                if (!aim) return;
                // A squared distance, so about 0.71 in length.
                constexpr float arrivedSq = 0.5f;
                const bool isThere = world.Has<LocalTransform>(aim->Value);
                // When the aimed entity has no transform, for example because it is gone, the last
                // known position takes its place. Unlike the chase above, this one therefore gets
                // a target from any AimingComponent.
                commands.Add(who, TargetPosition{isThere ? ComputeWorldPosition(world, aim->Value) : aim->LastPosition,
                                                 arrivedSq});
            });
    }
};

// Adds the systems and registers the three marks by name. The names are separate strings, so
// renaming a type doesn't change them.
void RegisterAimControl(SystemList& systems) {
    systems.Add<RevertStopAimOnAffectedTargetSystem, StopAimOnAffectedTargetSystem, TransferAimingToTargetSystem>();
    CombatWords().Add<MarkWord<StopAimOnAffectedTargetComponent>>("StopAimOnAffectedTargetComponent");
    ConverterNames("WayfarWorld.CombatSystem.AbilitySystemExtension.Systems", "Game.Scripts")
        .Add<MarkWord<AttachAimedChaseEntity>>("AttachAimedChaseEntity")
        .Add<MarkWord<AttachAimedTargetPosition>>("AttachAimedTargetPosition");
}

} // namespace Game
