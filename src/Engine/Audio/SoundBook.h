#pragma once
// Finds the sound for an address: the .sound file of that name, else the one whose `words` match the address best. No
// address stays silent.

#include "Engine/Audio/AudioClip.h"

namespace Engine {

class SoundBook {
public:
    SoundBook(); // reads all .sound files of the assets; invalid ones are logged and skipped

    // Null only if there are no sounds at all.
    std::shared_ptr<AudioClip> Make(const std::string& address) const;

private:
    struct Sound {
        std::string Name;
        Engine::Score Score;
    };
    std::vector<Sound> sounds;
};

} // namespace Engine
