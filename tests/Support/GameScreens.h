#pragma once
// Fixture for screens of the game itself: all tables and texts, and a new player. The test installs whatever else the
// screen needs.
//
//     TEST_F(GameScreensTest, GoldIsHandedOver) {
//         InstallClaimReward(project);
//         InstallSwapItem(project);
//         Own("gold", 100);
//         Open<ProvidePopupPresenter>(ProvidePopupModel{{{"gold", 80, "Currency"}}});
//         Press("submitBtn");
//         Frames(30);
//         EXPECT_EQ(Owned("gold"), 20);
//     }

#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Support/Screens.h"

struct GameScreensTest : ScreensTest {
    GameScreensTest();

    void Own(const std::string& currency, int amount); // sets the exact amount
    int Owned(const std::string& currency);
    Game::UserDataManager& User() { return Loaded<Game::UserDataManager>(); }
    Game::UnlockManager& Unlocks() { return Loaded<Game::UnlockManager>(); }
    Game::InventoryManager& Inventory() { return Loaded<Game::InventoryManager>(); }

private:
    template<class T> T& Loaded() {
        Start();
        return project.Resolve<T>();
    }
};
