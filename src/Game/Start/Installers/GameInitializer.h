#pragma once
// Start sequence of the game behind the loading screen: account, save and backup, design tables, player data, music,
// then the main scene. Stands in the loading scene, so a reload of the game repeats all of it.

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
    static inline bool ChecksTables = false; // logs the mistakes that TableCheck.h finds

    void OnConstructed(ApplicationVersionService& version, GameSceneDirector& director, MasterDataManager& data,
                       ScreenManager& screens, GameSoundServices& sounds, IAuthService& auth,
                       RemoteConfigHandler& remote, AppUpdateGateService& updates, IAdServices& ads,
                       PlayerSignIn& account, OpeningStory& story, const BlueprintService& blueprints,
                       Container& services);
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
    Container* services = nullptr; // for the table check
    CancelSource lifetime;
};

} // namespace Game
