/*
 * Presses the buttons of the settings popup and checks the effect on the settings, the haptics and
 * the account text. Each test installs its services into the project container before it opens the
 * popup.
 */
#include "Game/Rules/Settings/SettingPopup.h"

#include "Game/Data/Blueprints/Blueprints.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Kit/Auth/AuthService.h"
#include "Support/Screens.h"

using namespace Game;

TEST_F(ScreensTest, TheSettingsSwitchWhatIsHeardAndFelt) {
    BindGameBlueprints(project);
    InstallGameSounds(project);
    InstallSettings(project);
    Open<SettingPopupPresenter>();
    auto& settings = project.Resolve<GameSettingManager>();
    auto& device = project.Resolve<LocalHaptics>();
    // The first pass mutes and the second unmutes. Only the press that turns vibration back on is
    // felt, so the count goes from 0 to 1.
    for (bool off : {true, false}) {
        for (const char* button : {"btnSound", "btnMusic", "btnVibration"}) Press(button);
        EXPECT_EQ(settings.IsMuteSound(), off);
        EXPECT_EQ(settings.IsMuteMusic(), off);
        EXPECT_EQ(settings.IsMuteVibration(), off);
        EXPECT_EQ(device.Count, off ? 0 : 1) << "the phone answers when it may";
    }
}

TEST_F(ScreensTest, TheAccountPageFollowsTheAccount) {
    BindGameBlueprints(project);
    InstallAuth(project);
    InstallGameSounds(project);
    InstallSettings(project);
    Open<SettingPopupPresenter>();
    Press("btnAccount");
    const std::string guest = TextOf("txtAccount");
    auto& auth = project.Resolve<IAuthService>();
    Finish(auth.SignInAnonymouslyAsync());
    Finish(auth.LinkAccountAsync(AuthProvider::Apple, "me"));
    // The text is read after the page is asked for again, now with a linked account.
    Press("btnAccount");
    EXPECT_NE(TextOf("txtAccount"), guest);
}
