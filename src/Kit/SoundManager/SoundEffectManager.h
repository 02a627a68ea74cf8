#pragma once
// Short sounds, and loops that go by their names. A source that has fallen silent plays the next sound.

#include "Engine/Audio/AudioSource.h"

namespace Kit {

class SoundEffectManager {
public:
    // Twenty arrows that hit in one frame are heard as this many; those beyond are dropped.
    static constexpr int MaxConcurrentSameClip = 4;

    ~SoundEffectManager();

    void PlayOneShot(std::shared_ptr<AudioClip> clip, float volumeScale = 1, float pitch = 1);
    void PlayLoop(std::string_view soundName, float volumeScale = 1); // refused, with a warning, while it plays
    void StopLoop(std::string_view soundName);
    void StopAll(); // loops; short sounds end by themselves

private:
    AudioSource& FreeSource();

    std::vector<Ref<AudioSource>> sources;
    std::map<std::string, Ref<AudioSource>, std::less<>> loops;
};

} // namespace Kit
