// Effects that play animations and sounds.

#include "Foundation/REDIzar/VisualEffectSystems/Triggers.h"

#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Foundation {

namespace {

// Sits on the effect entity and names an animation for another entity. AnimationTriggerAuthoring
// below instead gives the created entity its own trigger component.
struct PlayAnimation {
    AnimationTrigger Value = AnimationTrigger::AttackA; // played by the affected target
    REFLECT(PlayAnimation, Value)
};
struct PlaySoundComponent {
    Name SoundAssetPath;
    bool IsLoop = false;
    REFLECT(PlaySoundComponent, SoundAssetPath, IsLoop)
};

// Triggers the animation in each frame in which no timer is running.
struct TriggerTargetAnimationSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach<Without<EndTimeComponent>>([&](const PlayAnimation& animation, const AffectedTargetComponent& target) {
            // A target without an AnimationTriggerComponent is skipped, so an effect can be
            // applied to things that have no animations.
            if (auto* trigger = world.TryEdit<AnimationTriggerComponent>(target.Value))
                trigger->ChangeState(animation.Value);
        });
    }
};

// Plays the sound once for each new entity.
struct PlaySoundSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        // Fetched once per update. There may be no audio manager, hence the check before playing.
        AudioManager* audio = AudioManager::Instance();
        ForEach<Changed<PlaySoundComponent>>([audio](const PlaySoundComponent& sound) {
            if (audio) audio->PlaySound(sound.SoundAssetPath, sound.IsLoop);
        });
    }
};

// Effects that stop the target's view from following its entity.
struct IgnoreSysnTransformSystem final : System {
    // Runs in SimulationGroup, unlike the other two systems here, which belong to
    // AbilityVisualEffectGroup.
    static constexpr auto Order = In<SimulationGroup>;

    void OnUpdate() override {
        // The Changed filter limits this to effects whose component is new or was written to, so
        // the target isn't given the component again in each update.
        ForEach<Changed<IgnoreSysnTransformComponent>>(
            [&](const IgnoreSysnTransformComponent& ignore, const AffectedTargetComponent& target) {
                // The target may have been destroyed since the effect was created.
                if (ignore.IsAddForAffectTarget && world.Exists(target.Value))
                    world.Add(target.Value, IgnoreSysnTransformComponent{false});
            });
    }
};

// ---- Converters

struct AnimationTriggerAuthoring : IAbilityActionComponentConverter {
    // Initial state of the component that TriggerTargetAnimationSystem looks for when this entity
    // is the affected target.
    AnimationTrigger Trigger = AnimationTrigger::AttackA;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, AnimationTriggerComponent{Trigger});
    }
    REFLECT(AnimationTriggerAuthoring, Trigger)
};

} // namespace

// Called from RegisterAbilityViews. The converter for IgnoreSysnTransformComponent isn't in this
// list; RegisterBodies adds it, while the system that reacts to it is added here.
void RegisterTriggers(SystemList& systems) {
    RegisterComponents<TargetViewOfProjectile>();
    systems.Add<TriggerTargetAnimationSystem, PlaySoundSystem, IgnoreSysnTransformSystem>();
    ConverterNames("REDIzar.Systems.VisualEffectSystems.Components", "REDIzar")
        .Add<Sets<PlayAnimation, IAbilityActionComponentConverter>>("PlayAnimation+_")
        .Add<AnimationTriggerAuthoring>("AnimationTriggerAuthoring");
    // Sounds have a prefix of their own in data, so they need a second name list.
    ConverterNames("REDIzar.Systems.SoundSystems.Components", "REDIzar")
        .Add<Sets<PlaySoundComponent, IAbilityActionComponentConverter>>("PlaySoundComponent+_");
}

} // namespace Foundation
