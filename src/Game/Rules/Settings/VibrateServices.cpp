/*
 * Checks a preset against the enum's range, None (-1) to SoftImpact (8), and returns its number
 * unchanged.
 */
#include "Game/Rules/Settings/VibrateServices.h"

namespace Game {

int VibrateServices::GetHapticPatternsPresetType(IFeatureVibrationPresetType preset) {
    const int number = static_cast<int>(preset);
    if (preset < IFeatureVibrationPresetType::None || preset > IFeatureVibrationPresetType::SoftImpact)
        throw Error("There is no vibrationPresetType {0}", number);
    return number;
}

} // namespace Game
