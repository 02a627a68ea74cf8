/*
 * Forwards volumes to the audio manager, and both records a chosen language and passes it to the
 * localization, at the start as well as on request.
 */
#include "Game/Rules/Settings/GameSettingManager.h"

#include "Kit/SoundManager/AudioManager.h"

namespace Game {

SAVED_RECORD(GameSettingData)

void GameSettingManager::UpdateSoundValue(float value) { audio.SetSoundValue(value); }
void GameSettingManager::UpdateMusicValue(float value) { audio.SetMusicValue(value); }
bool GameSettingManager::IsMuteSound() const { return audio.SoundVolume() == 0; }
bool GameSettingManager::IsMuteMusic() const { return audio.MusicVolume() == 0; }

void GameSettingManager::ChangeLanguage(const LanguageInfo& language) {
    Data->language = language.LanguageCode;
    localization.SetLocaleAsync(language);
}

// Uses the device's language if enabled, else the selected one, else keeps the current one.
void GameSettingManager::CheckAutoLocalization() {
    // The loop fills `wanted` only if the device's language is off or unknown. Whatever wins goes
    // through ChangeLanguage, so it also replaces the saved language code.
    const LanguageInfo* wanted = IsAutoLanguage() ? localization.GetCurrentSystemLanguageInfo() : nullptr;
    for (const LanguageInfo& language : localization.GetAvailableLanguages()) {
        if (!wanted && language.LanguageCode == Language()) wanted = &language;
    }
    ChangeLanguage(wanted ? *wanted : localization.CurrentLanguage());
}

} // namespace Game
