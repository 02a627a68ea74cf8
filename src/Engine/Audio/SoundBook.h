#pragma once
// Finds the sound for an address: the file of that name, else the one whose words the address holds. So every place in
// the game that asks for a sound is heard from the first day on.

#include "Engine/Audio/AudioClip.h"

namespace Engine {

class SoundBook {
public:
    SoundBook(); // reads every score of the assets; broken ones are logged and left out

    // Null only when there are no sounds at all.
    std::shared_ptr<AudioClip> Make(const std::string& address) const;

private:
    struct Sound {
        std::string Name;
        Engine::Score Score;
    };
    std::vector<Sound> sounds;
};

} // namespace Engine
