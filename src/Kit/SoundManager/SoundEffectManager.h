#pragma once
// Sound effects, and loops by name. Audio sources are pooled.

#include "Engine/Audio/AudioSource.h"

namespace Kit {

class SoundEffectManager {
public:
    // At most this many copies of one clip play at once. (Copies started within 60 ms are merged: `Mixer::Play`.)
    static constexpr int MaxConcurrentSameClip = 4;

    ~SoundEffectManager();

    void PlayOneShot(std::shared_ptr<AudioClip> clip, float volumeScale = 1, float pitch = 1);
    void PlayLoop(std::string_view soundName, float volumeScale = 1); // logs a warning if it already plays
    void StopLoop(std::string_view soundName);
    void StopAll(); // stops loops; short sounds end by themselves

private:
    AudioSource& FreeSource();

    std::vector<Ref<AudioSource>> sources;
    std::map<std::string, Ref<AudioSource>, std::less<>> loops;
};

} // namespace Kit
