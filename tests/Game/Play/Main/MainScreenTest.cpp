/*
 * Opens the main screen over a loaded region and checks that the portal button follows the current
 * region while the screen stays open, vanishing in region 2 and returning in region 1.
 */
#include "Game/Play/Main/MainScreen.h"

#include "Engine/Scene/EntityScene.h"
#include "Engine/UI/Testing.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {

using MainScreenTest = SeenWorldsTest;

TEST_F(MainScreenTest, TheWayHomeNeedsATown) {
    auto& common = Get<UserCommonManager>();
    common.SaveDefaultPosition(true);
    LoadRegion(World(), SceneId::Of("Region1Holder"));
    AddHero({30, 0, 0});
    Get<ScreenManager>().OpenScreen<MainScreenPresenter>().Forget();
    auto hasButton = [&] { return Engine::Testing::IsShown("btnOpenPortal"); };
    EXPECT_TRUE(Comes(hasButton, 1));
    // The button is already visible in the first region, so the test leaves first and then
    // returns, which covers both changes.
    for (const char* region : {"2", "1"}) {
        common.SetCurrentRegionId(region);
        // The conversion to std::string compares the characters. Two plain pointers would be
        // compared by address.
        EXPECT_TRUE(Comes([&] { return hasButton() == (region == std::string("1")); }, 2)) << region;
    }
    Get<ScreenManager>().CloseAllScreen<>();
}

} // namespace Game
