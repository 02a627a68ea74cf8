// Camera flights may overlap; afterwards camera, screens and settings are restored.

#include "Game/Play/Links/CameraTrip.h"

#include "Engine/UI/EventSystem.h"
#include "Foundation/EntityCore/GameState.h"
#include "Game/Rules/Settings/SettingPopup.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldController/GameStates.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {

struct CameraTripTest : SeenWorldsTest {
    CameraTripTest() {
        AddHero();
        // Switched on beforehand, so that a trip visibly turns it off and has something to
        // restore.
        User().SetEnableAfkMode(true);
    }
    UserDataManager& User() { return Get<UserDataManager>(); }
    bool IsPaused() { return World().GetSingle<CurrentGameState>().Value == Name(GameStates::Pause); }
    // The callback counts finished trips in back, so a test can tell a trip that never ends from
    // one that ends twice.
    void Lead(float x, float seen, bool isBack = true) {
        Get<CameraTrip>().MoveCameraToPos({x, 0, 0}, 0.2f, seen, isBack, [this] { ++back; }).Forget();
    }
    int back = 0;
};

TEST_F(CameraTripTest, TheNewestPlaceIsSeenAndAllComesBackOnce) {
    const auto& eye = *cameras->Get<CameraController>();
    Lead(50, 0.1f);
    Frames(24); // the camera is flying back
    EXPECT_FALSE(User().IsEnableAfkMode());
    // Starts while the mode is still off because of the first trip. If this trip restored the
    // value it found, the mode would stay off for good. It has to come back as it was before both
    // trips.
    Lead(-50, 1);
    Frames(40);
    EXPECT_LT(eye.tutorialCamera->Owner().Position().x, -49) << "nobody has called it back";
    EXPECT_TRUE(IsPaused());
    EXPECT_FALSE(canvas->IsActive());
    // The first trip doesn't report its end while the second goes on. Both callbacks are due once
    // the camera is back.
    EXPECT_EQ(back, 0);
    ASSERT_TRUE(Comes([&] { return back == 2; }, 3));
    Frames(2);
    EXPECT_FALSE(IsPaused());
    EXPECT_TRUE(canvas->IsActive());
    EXPECT_TRUE(User().IsEnableAfkMode());
    EXPECT_EQ(eye.CurrentState.Get(), StaticValue::CameraController::StatePlayer);
}

TEST_F(CameraTripTest, ATouchEndsTheLook) {
    // The look would last 60 seconds, so an end within one second can come only from the touch.
    Lead(50, 60);
    Frames(20);
    for (auto phase : {PointerInput::Down, PointerInput::Up}) EventSystem::Current().Feed({phase, 0, {300, 300}});
    EXPECT_TRUE(Comes([&] { return back == 1; }, 1));
}

TEST_F(CameraTripTest, AScreenThatOpenedMeanwhileHoldsTheWorldStill) {
    Lead(50, 0.5f);
    Get<ScreenManager>().OpenScreen<SettingPopupPresenter>().Forget();
    ASSERT_TRUE(Comes([&] { return back == 1; }, 3));
    Frames(2);
    // The trip is over, but the popup still needs the pause, so the end of a trip must not simply
    // resume the world.
    EXPECT_TRUE(IsPaused());
    Get<ScreenManager>().CloseAllScreen<>();
}

TEST_F(CameraTripTest, WhoLeavesTheSceneKeepsHisSettings) {
    Lead(50, 5);
    Frames(5);
    ASSERT_FALSE(User().IsEnableAfkMode());
    // Destroys the camera in the middle of the look. No frame passes before the checks: the
    // setting and the callback must be dealt with during the destruction itself.
    cameras->DestroyNow();
    EXPECT_TRUE(User().IsEnableAfkMode());
    EXPECT_EQ(back, 1);
}

} // namespace Game
