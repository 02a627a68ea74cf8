#pragma once
// A sound effect or a piece of music. The length is known at once; the samples are rendered on another thread, and only
// once an audio device wants to play them.

#include "Engine/Audio/Score.h"
#include <future>

namespace Engine {

class AudioClip {
public:
    AudioClip(std::string name, Score score);

    const std::string Name; // address that it was loaded by
    const float Length;     // seconds

    // Starts rendering; Samples() is null until that is finished. Thread-safe.
    void Prepare() const;
    const std::vector<int16_t>* Samples() const;

private:
    Score score;
    mutable std::once_flag begun;
    mutable std::shared_future<std::vector<int16_t>> samples;
    mutable std::atomic<bool> preparing = false;
};

} // namespace Engine
