/*
 * Passes vibrations on to the device's haptics. Each call asks the settings anew, so a change of
 * the mute setting counts from the next vibration on. Both references must outlive this object.
 */
#pragma once
// What the player feels in his hand, unless he has switched it off.

#include "Engine/Outside/Device.h"
#include "Game/Settings/GameSettingManager.h"

namespace Game {

// The numbers matter: they go to the haptics as plain ints, so the order must stay, and a new
// preset at the end also moves the upper limit in PlayPresetType.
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

class VibrateServices {
public:
    VibrateServices(const GameSettingManager& settings, IHaptics& haptics) : settings(settings), haptics(haptics) {}

    void PlayPresetType(IFeatureVibrationPresetType preset) {
        if (settings.IsMuteVibration()) return;
        // Checked after the mute setting, so a wrong preset throws only while vibration is on.
        if (preset < IFeatureVibrationPresetType::None || preset > IFeatureVibrationPresetType::SoftImpact)
            throw Error("There is no vibrationPresetType {0}", static_cast<int>(preset));
        haptics.PlayPreset(static_cast<int>(preset));
    }
    void PlayEmphasis(float amplitude, float frequency) {
        if (!settings.IsMuteVibration()) haptics.PlayEmphasis(amplitude, frequency);
    }
    void PlayConstant(float amplitude, float frequency, float seconds) {
        if (!settings.IsMuteVibration()) haptics.PlayConstant(amplitude, frequency, seconds);
    }

private:
    const GameSettingManager& settings;
    IHaptics& haptics;
};

} // namespace Game
