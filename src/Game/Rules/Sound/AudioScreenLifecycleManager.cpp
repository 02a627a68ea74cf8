/*
 * Follows the active screen: each change walks the whole table, loading what the new screen lists
 * and erasing the rest from one map keyed by address.
 */
#include "Game/Rules/Sound/AudioScreenLifecycleManager.h"

#include "Engine/Audio/AudioDevice.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void AudioScreenLifecycleManager::Initialize() {
    screenChanged = screens.CurrentActiveScreen.Subscribe([this](const auto& screen) {
        if (screen) CheckToLoadOrUnloadSound(screen->Class().Name);
    });
}

void AudioScreenLifecycleManager::CheckToLoadOrUnloadSound(std::string_view screen) {
    for (const auto& [id, row] : table) {
        for (const SoundDataRecord& sound : row.SoundList) {
            if (row.ScreenActive != screen) {
                // A DontDestroy sound keeps its entry once loaded, so coming back to its screen
                // doesn't load it again.
                if (!sound.DontDestroy) loadedAddresses.erase(sound.Address);
            } else if (auto [clip, isNew] = loadedAddresses.try_emplace(sound.Address); isNew) {
                clip->second = Assets::Load<AudioClip>(sound.Address);
                if (clip->second.Succeeded()) AudioDevice::Prepare(*clip->second);
            }
        }
    }
}

} // namespace Game
