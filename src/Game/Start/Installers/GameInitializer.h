#pragma once
// Wakes the game up behind its loading screen: the account, the save and its backup, the design tables, the player's data
// and the music, and then the main scene. It stands in the loading scene, so a reload of the game does all of it again.

#include "Engine/Async/Cancel.h"
#include "Engine/Async/Task.h"
#include "Engine/Scene/Component.h"

namespace Kit {
class AppUpdateGateService;
class ApplicationVersionService;
class IAuthService;
class LoadingScreenPresenter;
class MasterDataManager;
class ScreenManager;
class BlueprintService;
} // namespace Kit

namespace Platform {
class IAdServices;
}

namespace Game {

class GameSceneDirector;
class GameSoundServices;
class OpeningStory;
class PlayerSignIn;
class RemoteConfigHandler;

class GameInitializer final : public Component {
public:
    REFLECT(GameInitializer)
    static inline bool ChecksTables = false; // tells in the log what in them does not fit together

    void OnConstructed(ApplicationVersionService& version, GameSceneDirector& director, MasterDataManager& data,
                       ScreenManager& screens, GameSoundServices& sounds, IAuthService& auth,
                       RemoteConfigHandler& remote, AppUpdateGateService& updates, IAdServices& ads,
                       PlayerSignIn& account, OpeningStory& story, const BlueprintService& blueprints);
    void Start() override;

private:
    Task<> Initialize();
    Task<> WakeUp();
    Task<> GetPrivacyPolicyConsent();
    void Advance(float progress, float seconds, std::string_view doing);
    void TellFailure(std::string_view reason);

    ApplicationVersionService* version = nullptr;
    GameSceneDirector* director = nullptr;
    MasterDataManager* data = nullptr;
    ScreenManager* screens = nullptr;
    const BlueprintService* blueprints = nullptr;
    GameSoundServices* sounds = nullptr;
    IAuthService* auth = nullptr;
    RemoteConfigHandler* remote = nullptr;
    AppUpdateGateService* updates = nullptr;
    IAdServices* ads = nullptr;
    OpeningStory* story = nullptr;
    PlayerSignIn* account = nullptr;
    std::shared_ptr<LoadingScreenPresenter> loadingScreen;
    CancelSource lifetime;
};

} // namespace Game
