#pragma once
// Haptic feedback by presets. Silent when the player has disabled vibration.
//
//     vibration.PlayPresetType(IFeatureVibrationPresetType::LightImpact);        // an item is put into the backpack

#include "Engine/Services/Device.h"
#include "Game/Rules/Settings/GameSettingManager.h"

namespace Game {

enum class IFeatureVibrationPresetType {
    None = -1,
    Selection,
    Success,
    Warning,
    Failure,
    LightImpact,
    MediumImpact,
    HeavyImpact,
    RigidImpact,
    SoftImpact
};
REFLECT_ENUM(IFeatureVibrationPresetType, None, Selection, Success, Warning, Failure, LightImpact, MediumImpact,
             HeavyImpact, RigidImpact, SoftImpact)

class VibrateServices {
public:
    VibrateServices(GameSettingManager& settings, IHaptics& haptics) : settings(settings), haptics(haptics) {}

    void PlayPresetType(IFeatureVibrationPresetType preset) {
        if (!settings.IsMuteVibration()) haptics.PlayPreset(GetHapticPatternsPresetType(preset));
    }
    void PlayEmphasis(float amplitude, float frequency) {
        if (!settings.IsMuteVibration()) haptics.PlayEmphasis(amplitude, frequency);
    }
    void PlayConstant(float amplitude, float frequency, float duration) {
        if (!settings.IsMuteVibration()) haptics.PlayConstant(amplitude, frequency, duration);
    }

    // The device's id of a preset. Throws an Error for an unknown preset.
    static int GetHapticPatternsPresetType(IFeatureVibrationPresetType preset);

private:
    GameSettingManager& settings;
    IHaptics& haptics;
};

} // namespace Game
