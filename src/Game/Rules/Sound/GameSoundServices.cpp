/*
 * Passes sound requests on to the AudioManager, which holds the playing state. PlayEffect reaches
 * it through its static instance, so buttons need no injected sound service.
 */
#include "Game/Rules/Sound/GameSoundServices.h"

#include "Engine/UI/Button.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/Sound/AudioScreenLifecycleManager.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Game {

GameSoundServices::GameSoundServices(AudioManager& audio) : audio(audio) {
    audio.SetBaseBGM(StaticValue::SoundString::Region1BGM);
}

void GameSoundServices::PlaySound(std::string_view address) { audio.PlaySound(address); }

void GameSoundServices::PushBackGroundMusic(std::string_view address, int priority) {
    audio.PushContextBGM(address, priority);
}

void GameSoundServices::ChangeBgmPriority(std::string_view address, int priority) {
    audio.AdjustContextPriority(address, priority);
}

void GameSoundServices::SetMusicPitch(float pitch) { audio.PlayList().SetPitch(pitch); }

void PlayEffect(std::string_view sound) {
    if (auto* audio = AudioManager::Instance()) audio->PlaySound(sound);
}

void SoundButtonComponent::OnConstructed(const MiscParam* params) {
    // The address is copied here, so a later change of specialSoundAddress doesn't alter the
    // click. The params are kept as a pointer and have to outlive the button's handler.
    Owner().Require<Button>().OnClick.AddPermanent([params, special = specialSoundAddress] {
        if (params || !special.empty()) PlayEffect(special.empty() ? params->ButtonClickSound : special);
    });
}

void InstallGameSounds(Container& container) {
    RegisterComponents<SoundButtonComponent>();
    InstallSound(container);
    // Neither binding waits for a first request: the constructor sets the base music, and
    // Initialize subscribes to screen changes.
    container.Bind<GameSoundServices>().NonLazy();
    container.Bind<AudioScreenLifecycleManager>().NonLazy();
}

} // namespace Game
