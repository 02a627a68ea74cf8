#pragma once
// Component that plays sounds. It keeps the play position itself, in real time: a sound ends after its length with or
// without an audio device.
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
    std::string Address; // of the clip, for sources in templates and scenes
    bool PlaysOnEnable = false, Loop = false;
    float Volume = 1, Pitch = 1;
    REFLECT(AudioSource, Address, PlaysOnEnable, Loop, Volume, Pitch)

    void Play(); // resumes after Pause(), else starts at the position set by SetTime(), by default 0
    // Plays another clip at the same time as `Clip`.
    void PlayOneShot(std::shared_ptr<AudioClip> clip, float volume = 1);
    void Stop(); // ends all clips and resets the position
    void Pause();
    void UnPause();
    bool IsPlaying() const; // false while paused
    float Time() const { return main.Position; }
    void SetTime(float seconds);

    void OnEnable() override;
    void OnDisable() override { Stop(); }
    void Update() override;

private:
    struct Playing {
        std::shared_ptr<AudioClip> Clip; // null: not playing
        float Position = 0, Volume = 1;
        int Device = 0;
    };
    Sound Describe(const Playing& playing, bool loop) const;
    bool Advance(Playing& playing, bool loop, float delta); // false when the clip has ended

    Playing main;
    std::vector<Playing> shots;
    bool paused = false;
};

struct Audio {
    static void SetPaused(bool paused); // pauses all sources, with their play positions
    static bool IsPaused();
};

// Registers the loader for AudioClip addresses, and AudioSource for templates. Call it once, before the first scene.
void RegisterAudio();

} // namespace Engine
