#pragma once
// Screens of the game itself: all its tables and texts, and a player who has just begun. Whatever the screen needs beyond
// that, the test installs.
//
//     TEST_F(GameScreensTest, ASwordCostsGold) {
//         InstallShop(project);
//         Own("gold", 100);
//         Open<ShopPresenter>(ShopModel{"Swords"});
//         Press("btnBuy");
//         EXPECT_EQ(Owned("gold"), 20);
//     }

#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Support/Screens.h"

struct GameScreensTest : ScreensTest {
    GameScreensTest();

    void Own(const std::string& currency, int amount); // exactly so much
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
