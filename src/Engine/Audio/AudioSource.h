#pragma once
// Something in the scene that can be heard. It keeps its own play head, in real time: with or without a device, a sound
// is over when it has lasted its length.
//
//     source.Clip = Assets::Load<AudioClip>("BGM/boss_bgm.wav").Wait();
//     source.Loop = true;
//     source.Play();

#include "Engine/Audio/AudioDevice.h"
#include "Engine/Scene/Object.h"

namespace Engine {

class AudioSource : public Component {
public:
    std::shared_ptr<AudioClip> Clip;
    std::string Address; // of the clip, for sources that stand in files
    bool PlaysOnEnable = false, Loop = false;
    float Volume = 1, Pitch = 1;
    REFLECT(AudioSource, Address, PlaysOnEnable, Loop, Volume, Pitch)

    void Play(); // goes on after a pause; else from the position, which is the start unless it was set
    // Besides what plays already.
    void PlayOneShot(std::shared_ptr<AudioClip> clip, float volume = 1);
    void Stop(); // all, and back to the start
    void Pause();
    void UnPause();
    bool IsPlaying() const; // not while it is paused
    float Time() const { return main.Position; }
    void SetTime(float seconds);

    void OnEnable() override;
    void OnDisable() override { Stop(); }
    void Update() override;

private:
    struct Playing {
        std::shared_ptr<AudioClip> Clip; // none: it does not play
        float Position = 0, Volume = 1;
        int Device = 0;
    };
    Sound Describe(const Playing& playing, bool loop) const;
    bool Advance(Playing& playing, bool loop, float delta); // false at the end

    Playing main;
    std::vector<Playing> shots;
    bool paused = false;
};

struct Audio {
    static void SetPaused(bool paused); // everything that is heard; play heads stand still, too
    static bool IsPaused();
};

// Lets addresses find sounds and text files name sources. Once, before the first scene.
void RegisterAudio();

} // namespace Engine
