#pragma once
// Software mixer: drops copies of a clip that start within 60 ms of each other (ten hits at once sound like one); a
// limiter prevents clipping.

#include "Engine/Audio/AudioClip.h"

namespace Engine {

struct Sound {
    std::shared_ptr<const AudioClip> Clip;
    float Volume = 1, Pitch = 1;
    bool Loop = false, Paused = false;
};

class Mixer {
public:
    // Returns a voice number for the functions below; 0 when a copy of the clip started less than 60 ms ago.
    int Play(const Sound& sound, float fromSecond = 0);
    void Change(int number, const Sound& sound); // all but the clip
    void Seek(int number, float second);
    void Stop(int number); // not needed for a sound that ends by itself
    void SetPaused(bool paused) { isPaused = paused; }

    // The next `count` samples, mono.
    std::span<const float> Mix(size_t count);

    static constexpr float Loudest = 30000;

private:
    struct Voice {
        int Number = 0;
        Engine::Sound Sound;
        double Position = 0;   // in samples
        float Heard = 0;       // current volume, which glides to Sound.Volume
        bool Stopping = false; // fades out within one block of samples, to avoid a click
    };
    bool Add(Voice& voice);
    void Limit();
    Voice* Find(int number);

    std::vector<Voice> voices;
    std::vector<float> mix, gains;
    float gain = 1; // current gain of the limiter
    bool isPaused = false;
    int lastNumber = 0;
};

} // namespace Engine
