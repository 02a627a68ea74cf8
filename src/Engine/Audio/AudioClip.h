#pragma once
// A sound or a piece of music. Its length is known at once; its samples are worked out beside the game, and only when
// there is somebody to hear them.

#include "Engine/Audio/Score.h"
#include <future>

namespace Engine {

class AudioClip {
public:
    AudioClip(std::string name, Score score);

    const std::string Name; // the address it was asked for by
    const float Length;     // seconds

    // Begins to work the samples out; Samples() is null until they are ready. Any thread.
    void Prepare() const;
    const std::vector<int16_t>* Samples() const;

private:
    Score score;
    mutable std::once_flag begun;
    mutable std::shared_future<std::vector<int16_t>> samples;
    mutable std::atomic<bool> preparing = false;
};

} // namespace Engine
