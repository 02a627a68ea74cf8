/*
 * Opens the camp screen and wires the buttons that lead into battle, to the settings and back to
 * the camp. CampOpening::Start runs OpenCamp, which loads the data, then opens the screen and, for
 * a newcomer, the welcome popup after it. The popup's presenter writes the flag that OpenCamp
 * reads, so the welcome is opened only while that flag is missing.
 */
#include "Game/Home/CampScreen.h"

#include "Engine/Data/Preferences.h"
#include "Game/Services/StaticValue.h"
#include "Game/Settings/SettingPopup.h"
#include "Game/Sound/GameSoundServices.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Kit/UIModule/SceneDirector.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

constexpr auto welcomed = "WasWelcomed";

Task<> OpenCamp() {
    Container& services = InjectionUtils::GetCurrentContainer();
    // Awaited before any screen opens, since a presenter may read the data managers as soon as it
    // binds.
    co_await services.Resolve<MasterDataManager>().InitializeAllRegisteredDataManagers();
    auto& screens = services.Resolve<ScreenManager>();
    co_await screens.OpenScreen<CampScreenPresenter>();
    if (!Preferences::Shared().Has(welcomed)) co_await screens.OpenScreen<WelcomePopupPresenter>();
}

} // namespace

Task<> CampScreenPresenter::BindData() {
    subscriptions += View->btnFight->OnClick.Subscribe([this] {
        sounds.PushBackGroundMusic(StaticValue::SoundString::BossBGM, BGMPriority::BossBgm);
        director.LoadMultipleSceneAsync("Battle", {"Battle", "BattleControls"}).Forget();
    });
    subscriptions +=
        View->btnSettings->OnClick.Subscribe([this] { Screens().OpenScreen<SettingPopupPresenter>().Forget(); });
    return {};
}

Task<> WelcomePopupPresenter::BindData() {
    // Written when the popup is filled, not when it is closed, so a player who never presses the
    // button still counts as welcomed.
    Preferences::Shared().Set(welcomed, 1);
    subscriptions += View->btnClose->OnClick.Subscribe([this] { CloseView(); });
    return {};
}

void CampOpening::Start() { OpenCamp().Forget(); }

void CampButton::Awake() {
    Owner().Require<Button>().OnClick.Add([] {
        Container& services = InjectionUtils::GetCurrentContainer();
        // Lowers the music that btnFight pushed with boss priority, before the scene is left.
        services.Resolve<GameSoundServices>().ChangeBgmPriority(StaticValue::SoundString::BossBGM, 0);
        services.Resolve<SceneDirector>().LoadSingleSceneAsync("1.MainScene").Forget();
    });
}

void InstallCamp() { RegisterComponents<CampScreenView, WelcomePopupView, CampOpening, CampButton>(); }

} // namespace Game
