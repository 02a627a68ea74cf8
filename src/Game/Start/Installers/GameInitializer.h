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
class IBackupService;
class LoadingScreenPresenter;
class MasterDataManager;
class ScreenManager;
struct BlueprintConfig;
} // namespace Kit

namespace Platform {
class IAdServices;
}

namespace Game {

class GameSceneDirector;
class GameSoundServices;
class OpeningStory;
class RemoteConfigHandler;

class GameInitializer final : public Component {
public:
    REFLECT(GameInitializer)
    static inline bool ChecksTables = false; // tells in the log what in them does not fit together

    void OnConstructed(ApplicationVersionService& version, GameSceneDirector& director, MasterDataManager& data,
                       ScreenManager& screens, const BlueprintConfig& tables, GameSoundServices& sounds,
                       IAuthService& auth, IBackupService& backups, RemoteConfigHandler& remote,
                       AppUpdateGateService& updates, IAdServices& ads, OpeningStory& story);
    void Start() override;

private:
    Task<> Initialize();
    Task<> WakeUp();
    Task<> SignIn();
    Task<> GetPrivacyPolicyConsent();
    Task<> CheckBackup();
    void Advance(float progress, float seconds, std::string_view doing);
    void TellFailure(std::string_view reason);

    ApplicationVersionService* version = nullptr;
    GameSceneDirector* director = nullptr;
    MasterDataManager* data = nullptr;
    ScreenManager* screens = nullptr;
    const BlueprintConfig* tables = nullptr;
    GameSoundServices* sounds = nullptr;
    IAuthService* auth = nullptr;
    IBackupService* backups = nullptr;
    RemoteConfigHandler* remote = nullptr;
    AppUpdateGateService* updates = nullptr;
    IAdServices* ads = nullptr;
    OpeningStory* story = nullptr;
    std::shared_ptr<LoadingScreenPresenter> loadingScreen;
    CancelSource lifetime;
};

} // namespace Game
