// Feedback of hits: camera shake, camera state, vibration, slow motion, red screen edge.

#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Foundation/REDIzar/ViewSystems/FightEffects.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Presentation.h"
#include "Game/Rules/Settings/VibrateServices.h"
#include "Game/World/CombatSystem/Damage/Systems.h"
#include "Game/World/View/CameraController.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Game {

namespace {

// The values are passed to the camera unchanged.
struct TriggerCameraShake {
    float Amplitude = 0, Frequency = 0;
    float Duration = 0; // seconds
    REFLECT(TriggerCameraShake, Amplitude, Frequency, Duration)
};
struct TriggerHaptic {
    Name PresetId;
    REFLECT(TriggerHaptic, PresetId)
};
// Changes the camera state. It isn't reset when the effect ends.
struct ManualChangeCameraStateComponent {
    Name StateName;
    REFLECT(ManualChangeCameraStateComponent, StateName)
};
struct ChangeTimeScaleComponent {
    float Value = 0;
    REFLECT(ChangeTimeScaleComponent, Value)
};

// The Changed filter starts a shake when the component is written and not again in each frame of
// the effect. Without a camera the shake is dropped.
struct TriggerCameraShakeSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach<Changed<TriggerCameraShake>>([&](const TriggerCameraShake& shake) {
            if (auto* camera = SingleView<CameraController>(world))
                camera->ShakePlayerCamera(shake.Amplitude, shake.Frequency, shake.Duration);
        });
    }
};

class TriggerHapticSystem final : public System {
public:
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    TriggerHapticSystem(VibrateServices& vibration, const HapticPresetBlueprint& presets, const MiscParam& params)
        : vibration(vibration), presets(presets), params(params) {}

    void OnUpdate() override {
        // There is no Changed filter here: the preset is played in each update in which the effect
        // is found.
        ForEach([&](const TriggerHaptic& haptic) { Play(haptic.PresetId.ToString()); });
        // Vibrates at each hit on the hero.
        ForEach<With<DealDamageTag, CasterComponent>, Without<EndTimeComponent>>(
            [&](const AffectedTargetComponent& target) {
                // Only the presence of DealDamageTag counts, not the amount. ShowHeroHurtSystem,
                // in contrast, requires OutputDamage above 0.
                if (world.Has<CharacterTag>(target.Value)) Play(params.HapticPresetReceiveDamage);
            });
    }

private:
    void Play(const std::string& id) {
        // An unknown id is logged and nothing vibrates, so a wrong name in the data doesn't stop
        // the game.
        if (const HapticPresetRecord* preset = presets.TryGetValue(id)) {
            vibration.PlayConstant(preset->Amplitude, preset->Frequency, preset->Duration);
        } else {
            Log::Error("There is no HapticPreset {0}", id);
        }
    }

    // The system keeps references only, so these objects must outlive it.
    VibrateServices& vibration;
    const HapticPresetBlueprint& presets;
    const MiscParam& params;
};

// Red screen edge and sound when the hero is damaged. Hits in quick succession are merged.
class ShowHeroHurtSystem final : public System {
public:
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    explicit ShowHeroHurtSystem(AudioManager& audio) : audio(audio) {}

    void OnUpdate() override {
        ForEach<Without<EndTimeComponent>>([&](const AffectedTargetComponent& target, const DealDamageTag& blow) {
            // A hit at 10.0 s sets quietUntil to 10.2. One at 10.1 s shows nothing and doesn't
            // extend the pause, so steady damage still gives feedback about every 0.2 s.
            if (!(blow.OutputDamage > 0) || Time().Elapsed < quietUntil || !world.Has<CharacterTag>(target.Value))
                return;
            quietUntil = Time().Elapsed + 0.2;
            ShowEffect("Fx_HeroHit", {}, 0.2f);
            audio.PlaySound("hero_hurt");
            if (auto* camera = SingleView<CameraController>(world)) camera->ShakePlayerCamera(0.07f, 14, 0.18f);
        });
        // DeathTag stays on the hero, so the Changed filter is what keeps the sound from starting
        // again in each update.
        ForEach<With<CharacterTag, DeathTag>, Changed<DeathTag>>([&](Entity) { audio.PlaySound("defeat"); });
    }

private:
    AudioManager& audio;
    // Elapsed time of the last feedback plus the pause. It starts at 0 so that the first hit isn't
    // held back.
    double quietUntil = 0;
};

// Works as a pair with RemoveManualChangeCameraStateSystem: this one sets ManualStateHandling on
// the camera's entity while the effect has a Duration, the other clears it afterwards.
struct ManualChangeCameraStateSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        ForEach<With<Duration>, Changed<ManualChangeCameraStateComponent>>(
            [&](const ManualChangeCameraStateComponent& wish) {
                // Without a camera neither the state nor the flag is changed.
                auto* camera = SingleView<CameraController>(world);
                if (!camera) return;
                camera->TransitToState(wish.StateName.ToString());
                world.Switch<ManualStateHandling>(camera->LinkedEntity, true);
            });
    }
};

// An effect that has the component but no Duration has run out. Only the flag is cleared, and the
// camera stays in its state until something else changes it.
struct RemoveManualChangeCameraStateSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnUpdate() override {
        ForEach<With<ManualChangeCameraStateComponent>, Without<Duration>>([&](Entity) {
            if (auto* camera = SingleView<CameraController>(world))
                world.Switch<ManualStateHandling>(camera->LinkedEntity, false);
        });
    }
};

struct SetTimeScaleSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        // The time scale is global and is written in each update while such an effect exists. With
        // several of them, the last one visited decides.
        ForEach([](const ChangeTimeScaleComponent& change) { Clock::SetTimeScale(change.Value); });
    }
};

} // namespace

void RegisterFeel(SystemList& systems) {
    systems.Add<ManualChangeCameraStateSystem, RemoveManualChangeCameraStateSystem, SetTimeScaleSystem,
                ShowHeroHurtSystem, TriggerCameraShakeSystem, TriggerHapticSystem>();
    CombatWords()
        .Add<ActionWord<ChangeTimeScaleComponent>>("ChangeTimeScaleComponent+_")
        .Add<ActionWord<ManualChangeCameraStateComponent>>("ManualChangeCameraStateComponent+_")
        .Add<ActionWord<TriggerCameraShake>>("TriggerCameraShake+_")
        .Add<ActionWord<TriggerHaptic>>("TriggerHaptic+_");
}

} // namespace Game
