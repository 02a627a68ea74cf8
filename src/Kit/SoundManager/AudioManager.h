#pragma once
// Plays all sounds and music, at the volumes set by the player.
//
//     audio.PlaySound("button_click");
//     audio.PlaySound("rain", true);                  audio.StopSound("rain");           // a loop, by name
//     audio.SetBaseBGM("town_music");                 // plays while no other music is pushed
//     audio.PushContextBGM("boss_music", 30);         // fades over if no other music has a higher priority …
//     audio.AdjustContextPriority("boss_music", 0);   // … and back when the fight is over
//
// Names are asset addresses. Views and other objects without injection use AudioManager::Instance().

#include "Engine/Async/Observable.h"
#include "Engine/Inject/Container.h"
#include "Kit/DataManager/BaseDataManager.h"
#include "Kit/SoundManager/MusicPlaylistManager.h"
#include "Kit/SoundManager/SoundEffectManager.h"

namespace Kit {

struct SoundSetting {
    Observable<bool> MasterVolume = true; // false mutes everything
    Observable<bool> MuteMusic = false, MuteSound = false;
    Observable<float> MusicValue = 1, SoundValue = 1; // 0 to 1
    REFLECT(SoundSetting, MasterVolume, MuteMusic, MuteSound, MusicValue, SoundValue)
};

class AudioManager : public BaseDataManager<SoundSetting> {
public:
    AudioManager() { instance = this; }
    ~AudioManager() override;
    static AudioManager* Instance() { return instance; } // the newest one; null when there is none

    // Both are 0 until the settings are loaded.
    float MusicVolume() const { return VolumeOf(&SoundSetting::MuteMusic, &SoundSetting::MusicValue); }
    float SoundVolume() const { return VolumeOf(&SoundSetting::MuteSound, &SoundSetting::SoundValue); }
    void SetMusicValue(float value) { // affects playing music at once
        if (Data) Data->MusicValue = value;
    }
    void SetSoundValue(float value) { // affects sounds that start from now on
        if (Data) Data->SoundValue = value;
    }

    void PlaySound(std::string_view name, bool isLoop = false, float volumeScale = 1);
    void PlaySound(const std::shared_ptr<AudioClip>& clip, float pitch = 1);
    void PlaySound(std::string_view name, AudioSource& sender); // from an audio source of the scene, at its own volume
    void StopSound(std::string_view name) { sounds.StopLoop(name); }
    void StopAllSound() { sounds.StopAll(); }

    void SetBaseBGM(std::string_view name) { music.SetBaseBGM(name); }
    void PushContextBGM(std::string_view name, int priority, float fade = 1, float volume = 1) {
        music.PushContextBGM(name, priority, fade, volume);
    }
    void AdjustContextPriority(std::string_view id, int newPriority) { music.AdjustContextPriority(id, newPriority); }
    MusicPlaylistManager& PlayList() { return music; } // for pause, position and pitch

    void StopAll();
    void PauseEverything(); // stops loops for good, and pauses music and short sounds
    void ResumeEverything();

    void OnDataInitialized() override;

private:
    float VolumeOf(Observable<bool> SoundSetting::*mute, Observable<float> SoundSetting::*value) const {
        return Data && Data->MasterVolume.Get() && !((*Data).*mute).Get() ? ((*Data).*value).Get() : 0;
    }

    static inline AudioManager* instance = nullptr;
    SoundEffectManager sounds;
    MusicPlaylistManager music;
};

void InstallSound(Container& container);

} // namespace Kit
