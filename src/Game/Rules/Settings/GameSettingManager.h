/*
 * Puts settings from two places behind one class: switches and language are in the saved record,
 * while volumes are passed to the audio manager. OnDataInitialized chooses the language from that
 * record, so the record has to be filled by then.
 */
#pragma once
// Player settings: volumes, vibration, camera shake, floating text, language. `AudioManager` saves the volumes.

#include "Game/Rules/UserData/Types.h"
#include "Kit/DataManager/BaseDataManager.h"
#include "Kit/Localization/LocalizationService.h"

namespace Kit {
class AudioManager;
}

namespace Game {

class GameSettingManager : public BaseDataManager<GameSettingData> {
public:
    GameSettingManager(AudioManager& audio, LocalizationService& localization)
        : audio(audio), localization(localization) {}

    void UpdateSoundValue(float value); // from 0 to 1
    void UpdateMusicValue(float value);
    void UpdateVibrationValue(bool on) { Data->isVibration = on; }
    void UpdateCameraShakeValue(bool on) { Data->isCameraShake = on; }
    void UpdateFloatingTextValue(bool on) { Data->isFloatingText = on; }

    // Muted means a volume of exactly 0; there is no separate flag.
    bool IsMuteSound() const;
    bool IsMuteMusic() const;
    // The reverse of the stored flag, so passing it to UpdateVibrationValue toggles the setting.
    bool IsMuteVibration() const { return !Data->isVibration; }
    bool IsMuteCameraShake() const { return !Data->isCameraShake; }
    bool IsFloatingTextEnabled() const { return Data->isFloatingText; }

    const std::string& Language() const { return Data->language; } // language code
    void ChangeLanguage(const LanguageInfo& language);
    bool IsAutoLanguage() const { return Data->isAutoLanguage; }
    void SetAutoLanguage(bool on) { Data->isAutoLanguage = on; } // applied at the next start

    void OnDataInitialized() override { CheckAutoLocalization(); }

private:
    void CheckAutoLocalization();

    // Both are held by reference and must outlive the manager.
    AudioManager& audio;
    LocalizationService& localization;
};

} // namespace Game
