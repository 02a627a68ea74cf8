#pragma once
// Background music (BGM) by priority, with cross-fades in real time. When no music is pushed, the base music plays.

#include "Engine/Animation/Tween.h"
#include "Engine/Audio/AudioSource.h"

namespace Kit {

class MusicPlaylistManager {
public:
    ~MusicPlaylistManager();

    void SetBaseBGM(std::string_view name);
    // The name is the id: pushing it again changes the entry. Of equal priorities the playing one continues.
    void PushContextBGM(std::string_view name, int priority, float fadeSeconds = 0.8f, float volumeScale = 1);
    void RemoveContextBGM(std::string_view id, float fadeSeconds = 0.8f);
    void RemoveAllContextBGM(float fadeSeconds = 0.8f);
    void AdjustContextPriority(std::string_view id, int newPriority); // 0 or less removes it

    void UpdateVolume(float globalVolume); // of all music

    void Stop();
    void Pause();
    void Resume();
    bool IsPlaying() const { return active && active->IsPlaying(); }
    void SetTime(float seconds);
    float GetTime() const { return active ? active->Time() : 0; }
    void SetPitch(float pitch);
    void SetLoop(bool loop);

private:
    struct BgmContextEntry {
        std::string Id;
        std::shared_ptr<AudioClip> Clip;
        int Priority = 0;
        float Volume = 1, FadeSeconds = 1;
    };
    using Entries = std::vector<BgmContextEntry>;

    Entries::iterator Find(std::string_view id);
    void Resort(Entries::iterator entry);
    const BgmContextEntry* Top() const;
    void PlayTop(float fadeSeconds = -1); // negative: the entry's own fade time
    void CreateSources();
    static Tween Fade(AudioSource& source, float to, float seconds);
    static void FadeOut(AudioSource& source, float seconds);

    Entries contexts; // highest priority first
    std::optional<BgmContextEntry> base;
    Ref<AudioSource> active, inactive; // fading in or playing; fading out
    float globalVolume = 0;
};

} // namespace Kit
