/*
 * Runs the start of the game behind the loading screen and then hands over to the next scene.
 * Start launches Initialize, which waits for WakeUp: the data first, then sign-in, consent and
 * remote settings together, then the update check, the backup and the data managers. The waits in
 * WakeUp carry the token of lifetime, so an unloaded scene ends the whole chain. Any other
 * exception ends in TellFailure, whose popup offers to load the loading scene again.
 */
#include "Game/Start/Installers/GameInitializer.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Game/Play/Story/OpeningStory.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/ThirdPartyServices/PlayerSignIn.h"
#include "Game/Rules/ThirdPartyServices/RemoteConfigHandler.h"
#include "Game/Start/Installers/GameSceneDirector.h"
#include "Game/Start/Installers/TableCheck.h"
#include "Kit/AppUpdate/AppUpdate.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/DataManager/Blueprints.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/LoadingScreen.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/ApplicationVersionService.h"
#include "Platform/AdsServices/AdServices.h"

namespace Game {

constexpr double LongestAnswer = 4; // seconds; the start waits at most this long for each external service

void GameInitializer::OnConstructed(ApplicationVersionService& version, GameSceneDirector& director,
                                    MasterDataManager& data, ScreenManager& screens, GameSoundServices& sounds,
                                    IAuthService& auth, RemoteConfigHandler& remote, AppUpdateGateService& updates,
                                    IAdServices& ads, PlayerSignIn& account, OpeningStory& story,
                                    const BlueprintService& blueprints, Container& services) {
    // Only pointers are kept, so the services must outlive this object. They have to be set before
    // Start, which uses them at once.
    this->version = &version;
    this->director = &director;
    this->data = &data;
    this->screens = &screens;
    this->blueprints = &blueprints;
    this->sounds = &sounds;
    this->auth = &auth;
    this->remote = &remote;
    this->updates = &updates;
    this->ads = &ads;
    this->story = &story;
    this->account = &account;
    this->services = &services;
}

void GameInitializer::Start() { Initialize().Forget(); }

Task<> GameInitializer::Initialize() {
    std::string failure;
    // Nobody waits for this task, so failures are caught here and turned into a message for the
    // player.
    try {
        co_await WakeUp();
    } catch (const Cancelled&) {
        co_return; // the scene was unloaded
    } catch (const std::exception& error) { failure = error.what(); }
    if (!failure.empty())
        TellFailure(failure);
    else if (story->IsNext())
        director->LoadMainStoryFTUE().Forget();
    else
        director->LoadMainScene().Forget();
}

Task<> GameInitializer::WakeUp() {
    // Has to come first: Advance and the lines that show the user id and the version use
    // loadingScreen without a check.
    loadingScreen = co_await WithCancel(screens->OpenScreen<LoadingScreenPresenter>(), lifetime.Token());

    Advance(0.25f, 0.4f, "loading_awakening");
    co_await NextFrame(lifetime.Token()); // shows the loading screen before the work blocks the frame
    co_await WithCancel(data->Initialize(), lifetime.Token());
    // In parallel. A failure is not waited for, and a missing answer at most LongestAnswer.
    Task<> signIn = account->SignIn(LongestAnswer), consent = GetPrivacyPolicyConsent(),
           settings = remote->SetupConfig(LongestAnswer);
    co_await WithCancel(WhenAll(signIn, consent, settings), lifetime.Token());
    // Set only after the sign-in has ended, when the id is known; without one the player counts as
    // offline.
    loadingScreen->SetUserId(auth->PlayerId().empty() ? "Offline" : auth->PlayerId());
    co_await WithCancel(updates->CheckForUpdateAsync(), lifetime.Token());
    co_await WithCancel(account->CompareBackup(LongestAnswer), lifetime.Token());

    Advance(0.8f, 0.4f, "loading_profile");
    co_await NextFrame(lifetime.Token());
    co_await WithCancel(data->InitializeAllRegisteredDataManagers(), lifetime.Token());
    // The version info is set before the full text is read from the same service for the loading
    // screen.
    version->SetGameInfo("production", blueprints->Version(), "");
    loadingScreen->SetGameVersion(version->GetFullVersionText());
    if (ChecksTables) LogTableCheck(*services);
    sounds->PushBackGroundMusic(StaticValue::SoundString::UIBGM, BGMPriority::DungeonBgm);

    Advance(1, 0.2f, "loading_world");
    // As long as the bar's last animation above; if one of the two times changes, the other should
    // follow, or the scene changes before the bar is full.
    co_await Delay(0.2f, lifetime.Token()); // shows the full bar
}

// The ad network asks for consent during its initialisation. A missing answer does not block the start.
Task<> GameInitializer::GetPrivacyPolicyConsent() {
    // The end is fixed when the wait begins: started at game time 1.5, it gives up at 5.5. The
    // lambda copies the pointer and the end, so it does not depend on this object.
    auto isDone = [ads = ads, end = Clock::GameTime() + LongestAnswer] {
        return ads->HasAnswered() || Clock::GameTime() >= end;
    };
    co_await Until(isDone, lifetime.Token());
}

// Starts the bar's animation; the loading itself does not wait for it.
void GameInitializer::Advance(float progress, float seconds, std::string_view doing) {
    loadingScreen->SetProgressTarget(progress, seconds, StringTables::Find(DefaultTable, doing));
}

// Logs the raw reason and shows the player a localized one. The reason comes from the exception's
// text, which is looked up through Localized.
void GameInitializer::TellFailure(std::string_view reason) {
    Log::Error("The game can't start: {0}", reason);
    NotificationPopupModel model{StringTables::Find(DefaultTable, "loading_failed_title"),
                                 Localized("loading_failed_message", Localized(reason))};
    model.OkButtonText = StringTables::Find(DefaultTable, "loading_failed_again");
    // Copies the director's pointer instead of capturing this, so the button does not need this
    // object to be alive, only the director.
    model.OkAction = [director = director] {
        director->LoadSingleSceneAsync(GameSceneDirector::LoadingScene).Forget();
    };
    screens->OpenScreen<NotificationPopupPresenter>(model).Forget();
}

} // namespace Game
