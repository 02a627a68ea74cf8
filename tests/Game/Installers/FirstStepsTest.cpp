// The game as a player starts it: the real scenes, tables and texts, a folder for his progress, and his finger.

#include "Engine/Application/Application.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Outside/Device.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/UI/Testing.h"
#include "Foundation/REDIzar/ViewSystems/TestBattle.h"
#include "Game/Installers/GameProjectInstaller.h"
#include "Game/Installers/GameSceneDirector.h"
#include "Game/Settings/SettingPopup.h"
#include "Kit/SoundManager/AudioManager.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Game;
using namespace Engine::Testing;

namespace {

// Plays the game through its controls: StartGame builds a new application on the same folder,
// Comes waits for a screen, Tap presses and lets animations end. Each test begins and ends without
// the folder, so no progress passes from one to the next.
struct FirstStepsTest : testing::Test {
    FirstStepsTest() { std::filesystem::remove_all(folder); }
    ~FirstStepsTest() override {
        // The application goes first, while the folder and the clock it works with are still as it
        // knows them.
        game.reset();
        Clock::Reset();
        StringTables::Select(0);
        std::filesystem::remove_all(folder);
    }

    void StartGame() {
        Preferences::Shared().Flush(); // the last one ends as programs do
        game.reset();
        // The chosen language outlives the application. Without this, the language picked before a
        // restart would still be set, and the test could not tell whether it had been saved.
        StringTables::Select(0); // as a new process has it
        Options options;
        options.Headless = true;
        options.Data = folder;
        game = std::make_unique<Application>(options);
        Foundation::RegisterTestBattle();
        InstallGame(game->Services());
        game->Services().Start();
        // Nobody waits for the scene here; it loads during the frames that follow, which is why
        // tests go on with Comes.
        SceneManager::Load(GameSceneDirector::LoadingScene).Forget();
    }

    // Whoever waits for nothing lets animations end.
    void Frames(int count = 40) {
        while (count-- > 0) game->Frame(1 / 60.f);
    }
    // Waits up to 300 frames, five seconds of the game, and then 40 more so that the control has
    // finished moving in. IsShown is asked only after Look has found something.
    bool Comes(std::string_view control) {
        for (int i = 0; i < 300; ++i) {
            Frames(1);
            if (Object* there = Look(control); there && IsShown(control)) {
                Frames();
                return true;
            }
        }
        return false;
    }
    // Turns the error for a missing control into null, so that a test can also check that
    // something is not there.
    static Object* Look(std::string_view control) {
        try {
            return &FindControl(control);
        } catch (const Error&) { return nullptr; }
    }
    void Tap(std::string_view control) {
        Press(control);
        Frames();
    }

    std::string folder = testing::TempDir() + "first-steps";
    std::unique_ptr<Application> game;
};

} // namespace

TEST_F(FirstStepsTest, ThePlayerIsWelcomedOnceAndHisSettingsAreKept) {
    // The count runs on through all tests of the program, so only its growth says anything about
    // this one.
    const int errors = Log::ErrorCount();
    StartGame();
    EXPECT_TRUE(Comes("LoadingScreenView"));
    ASSERT_TRUE(Comes("WelcomePopupView"));
    Tap("WelcomePopupView/panel/btnClose");
    EXPECT_FALSE(IsShown("WelcomePopupView"));

    EXPECT_EQ(TextOf("btnFight/label"), "Fight");
    Tap("btnSettings");
    EXPECT_EQ(TextOf("SettingPopupView/panel/title"), "Settings");
    Tap("btnShowDropDown");
    // Pressed without frames afterwards: the texts must change at once, within the press. Only the
    // closing of the list is given time.
    Press(*Find<SettingLanguageAdapter>("settingLanguageAdapter").CellAt(1)->Root);
    EXPECT_EQ(TextOf("SettingPopupView/panel/title"), "Cài đặt");
    EXPECT_EQ(TextOf("txtCurrentLanguage"), "Tiếng Việt");
    Frames();
    EXPECT_FALSE(IsShown("dropDownBg"));
    auto& audio = game->Services().Resolve<AudioManager>();
    // Music has to be on first, or the silence after the tap would prove nothing.
    EXPECT_GT(audio.MusicVolume(), 0);
    Tap("btnMusic");
    EXPECT_EQ(audio.MusicVolume(), 0);
    Tap("SettingPopupView/panel/btnClose");
    EXPECT_EQ(TextOf("btnFight/label"), "Chiến đấu");

    Tap("btnFight");
    ASSERT_TRUE(Comes("btnBack"));
    Tap("btnBack");
    ASSERT_TRUE(Comes("CampScreenView"));

    // The same folder with a new application: language and silence must come from what was saved,
    // and the welcome must not come again.
    StartGame();
    ASSERT_TRUE(Comes("CampScreenView"));
    EXPECT_EQ(TextOf("btnFight/label"), "Chiến đấu");
    EXPECT_EQ(game->Services().Resolve<AudioManager>().MusicVolume(), 0);
    EXPECT_EQ(Look("WelcomePopupView"), nullptr);
    EXPECT_EQ(Log::ErrorCount(), errors);
}

// He has gone back to an older version of the game, which cannot read what the newer one has saved.
TEST_F(FirstStepsTest, AStartThatFailsIsExplainedAndCanBeTriedAgain) {
    const BuildInformation real = BuildInformation::Current();
    BuildInformation newer = real;
    newer.Version = "99.0.0";
    BuildInformation::Set(newer);
    StartGame();
    ASSERT_TRUE(Comes("CampScreenView"));
    // The progress now carries 99.0.0, and the game is its real self again, so the next start
    // meets a save newer than itself.
    BuildInformation::Set(real);

    Log::Capture log;
    StartGame();
    ASSERT_TRUE(Comes("UIPopupNotice"));
    EXPECT_NE(TextOf("TxtContent").find("99.0.0"), std::string::npos);
    // With the unreadable save gone, the button of the notice has to bring the game up by itself;
    // StartGame is not called again.
    std::filesystem::remove_all(folder + "/SaveData");
    Tap("BtnOkNotice");
    EXPECT_TRUE(Comes("CampScreenView"));
}
