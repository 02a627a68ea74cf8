#pragma once
// The game's music and its short sounds. Whatever is going on brings its own music, and what counts most is heard:
//
//     sounds.PushBackGroundMusic(StaticValue::SoundString::BossBGM, BGMPriority::BossBgm);
//     sounds.ChangeBgmPriority(StaticValue::SoundString::BossBGM, 0);                      // the fight is over
//
// Buttons click when their object has a SoundButtonComponent.

#include "Engine/Inject/Container.h"
#include "Engine/Scene/Component.h"

namespace Kit {
class AudioManager;
}

namespace Game {

enum BGMPriority : int {
    BaseBgm = 5,
    ZoneBgm = 6,
    DungeonBgm = 10,
    StoryBgm = 15,
    PoiBgm = 20,
    BossBgm = 30,
    TownBgm = 40
};

class GameSoundServices {
public:
    explicit GameSoundServices(AudioManager& audio);

    void PlaySound(std::string_view address);
    void PushBackGroundMusic(std::string_view address, int priority);
    void ChangeBgmPriority(std::string_view address, int priority); // below 1 it ends
    void SetMusicPitch(float pitch);                                // and its pace

private:
    AudioManager& audio;
};

class SoundButtonComponent final : public Component {
public:
    std::string specialSoundAddress; // instead of the usual click
    REFLECT(SoundButtonComponent, specialSoundAddress)

    void Awake() override;
};

void InstallGameSounds(Container& container);

} // namespace Game
