#pragma once
// Sound effects and background music (BGM). Of all pushed music, the one with the highest priority plays:
//
//     sounds.PushBackGroundMusic(StaticValue::SoundString::BossBGM, BGMPriority::BossBgm);
//     sounds.ChangeBgmPriority(StaticValue::SoundString::BossBGM, 0);                      // the fight is over
//
// Objects with a SoundButtonComponent click when they are tapped.

#include "Engine/Inject/Container.h"
#include "Engine/Scene/Component.h"

namespace Kit {
class AudioManager;
}

namespace Game {

class MiscParam;

namespace StaticValue {

// Addresses of sound effects, then of music
namespace SoundString {
inline constexpr char LevelUpAudio[] = "SFX(OneShot)/world/character/level_up.wav",
                      ReviveAudio[] = "SFX(OneShot)/world/character/revive.wav",
                      WeaponPutAudio[] = "SFX(OneShot)/backpack/weapon_put.wav",
                      EquipmentPutAudio[] = "SFX(OneShot)/backpack/equipment_put.wav",
                      ItemRemoveAudio[] = "SFX(OneShot)/backpack/remove_item.wav",
                      DropItemAudio[] = "SFX(OneShot)/world/drop_item.wav", UIBGM[] = "BGM/ui_bgm.wav",
                      StoryBGM[] = "BGM/story_bgm.wav", Region1BGM[] = "BGM/region1_bgm.wav",
                      PoiBGM[] = "BGM/poi_bgm.wav", TownBGM[] = "BGM/base_bgm.wav", BossBGM[] = "BGM/boss_bgm.wav",
                      DungeonBGM[] = "BGM/dungeon_bgm.wav";
} // namespace SoundString

} // namespace StaticValue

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
    void ChangeBgmPriority(std::string_view address, int priority); // below 1: removes the music
    void SetMusicPitch(float pitch);                                // also changes the tempo

private:
    AudioManager& audio;
};

// Plays a sound effect from anywhere on the main thread; nothing without an AudioManager.
void PlayEffect(std::string_view sound);

class SoundButtonComponent final : public Component {
public:
    std::string specialSoundAddress; // replaces the default click
    REFLECT(SoundButtonComponent, specialSoundAddress)

    void OnConstructed(const MiscParam* params);
};

void InstallGameSounds(Container& container);

} // namespace Game
