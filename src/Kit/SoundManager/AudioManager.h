#pragma once
// Everything that is heard goes through here, at the volumes that the player has set.
//
//     audio.PlaySound("button_click");
//     audio.PlaySound("rain", true);                  audio.StopSound("rain");           // a loop has its name
//     audio.SetBaseBGM("town_music");                 // what plays when nothing more important does
//     audio.PushContextBGM("boss_music", 30);         // fades over, since no other music has a higher priority …
//     audio.AdjustContextPriority("boss_music", 0);   // … and back when the fight is over
//
// Sounds are addresses of assets. Views and other objects that no container made use AudioManager::Instance().

#include "Engine/Async/Observable.h"
#include "Engine/Inject/Container.h"
#include "Kit/DataManager/BaseDataManager.h"
#include "Kit/SoundManager/MusicPlaylistManager.h"
#include "Kit/SoundManager/SoundEffectManager.h"

namespace Kit {

struct SoundSetting {
    Observable<bool> MasterVolume = true; // false silences everything
    Observable<bool> MuteMusic = false, MuteSound = false;
    Observable<float> MusicValue = 1, SoundValue = 1; // from 0 to 1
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
    void SetMusicValue(float value) { // heard at once
        if (Data) Data->MusicValue = value;
    }
    void SetSoundValue(float value) { // by the sounds that begin from now on
        if (Data) Data->SoundValue = value;
    }

    void PlaySound(std::string_view name, bool isLoop = false, float volumeScale = 1);
    void PlaySound(const std::shared_ptr<AudioClip>& clip, float pitch = 1);
    void PlaySound(std::string_view name, AudioSource& sender); // from a source of the scene, at its own volume
    void StopSound(std::string_view name) { sounds.StopLoop(name); }
    void StopAllSound() { sounds.StopAll(); }

    void SetBaseBGM(std::string_view name) { music.SetBaseBGM(name); }
    void PushContextBGM(std::string_view name, int priority, float fade = 1, float volume = 1) {
        music.PushContextBGM(name, priority, fade, volume);
    }
    void AdjustContextPriority(std::string_view id, int newPriority) { music.AdjustContextPriority(id, newPriority); }
    MusicPlaylistManager& PlayList() { return music; } // pause, position, pitch

    void StopAll();
    void PauseEverything(); // loops end; music and short sounds go on when everything resumes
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
