#pragma once
// Many sounds become one. A battle strikes ten times in a tenth of a second: blows that fall together are heard as one,
// and what is louder than the loudspeaker can be is turned down as a whole, never cut.

#include "Engine/Audio/AudioClip.h"

namespace Engine {

struct Sound {
    std::shared_ptr<const AudioClip> Clip;
    float Volume = 1, Pitch = 1;
    bool Loop = false, Paused = false;
};

class Mixer {
public:
    // A number to change it by; 0 when the same sound has only just begun.
    int Play(const Sound& sound, float fromSecond = 0);
    void Change(int number, const Sound& sound); // all but the clip
    void Seek(int number, float second);
    void Stop(int number); // a sound that ends by itself needs none
    void SetPaused(bool paused) { isPaused = paused; }

    // The next moments, one channel.
    std::span<const float> Mix(size_t count);

    static constexpr float Loudest = 30000;

private:
    struct Voice {
        int Number = 0;
        Engine::Sound Sound;
        double Position = 0;   // in samples
        float Heard = 0;       // the volume that it has reached
        bool Stopping = false; // fades out within a piece, so that nothing cracks
    };
    bool Add(Voice& voice);
    void Limit();
    Voice* Find(int number);

    std::vector<Voice> voices;
    std::vector<float> mix, gains;
    float gain = 1; // that the limit has left
    bool isPaused = false;
    int lastNumber = 0;
};

} // namespace Engine
