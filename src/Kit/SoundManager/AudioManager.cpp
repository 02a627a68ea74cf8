/*
 * Applies the player's settings to sounds and music: a sound takes its volume when it starts,
 * while music follows each change through the subscriptions made once the settings are loaded.
 */
#include "Kit/SoundManager/AudioManager.h"

#include "Engine/Scene/Assets.h"

namespace Kit {

SAVED_RECORD(SoundSetting)

AudioManager::~AudioManager() {
    // A newer manager may have taken over the pointer already; then it must stay.
    if (instance == this) instance = nullptr;
}

void AudioManager::OnDataInitialized() {
    auto update = [this] { music.UpdateVolume(MusicVolume()); };
    // The handlers ignore the new value and compute the volume afresh, because it depends on all
    // three settings: a MusicValue of 0.5 still gives 0 while muted.
    for (auto* setting : {&Data->MasterVolume, &Data->MuteMusic})
        subscriptions += setting->Subscribe([update](bool) { update(); });
    subscriptions += Data->MusicValue.Subscribe([update](float) { update(); });
}

void AudioManager::PlaySound(std::string_view name, bool isLoop, float volumeScale) {
    if (isLoop) return sounds.PlayLoop(name, SoundVolume() * volumeScale);
    sounds.PlayOneShot(Assets::Load<AudioClip>(name).Result(), SoundVolume() * volumeScale);
}

void AudioManager::PlaySound(const std::shared_ptr<AudioClip>& clip, float pitch) {
    sounds.PlayOneShot(clip, SoundVolume(), pitch);
}

void AudioManager::PlaySound(std::string_view name, AudioSource& sender) {
    sender.PlayOneShot(Assets::Load<AudioClip>(name).Result());
}

void AudioManager::StopAll() {
    sounds.StopAll();
    music.Stop();
}

void AudioManager::PauseEverything() {
    sounds.StopAll();
    Audio::SetPaused(true);
}

void AudioManager::ResumeEverything() { Audio::SetPaused(false); }

// The constructor sets Instance(), so the service must not wait for its first injection.
void InstallSound(Container& container) { container.Bind<AudioManager>().NonLazy(); }

} // namespace Kit
