// A hired hero can be played.

#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/HeroScreens/HeroDetail.h"
#include "Game/World/CommonSystems/Components.h"
#include "Journey/Player.h"
#include "Kit/UIModule/ScreenManager.h"

#include <gtest/gtest.h>

using namespace Game;

TEST(OtherHero, ComesAlong) {
    Player player;
    player.Start();
    player.Get<WalletManager>().Add("luna_heroshard", 1000);
    player.Tap("BtnInventory");
    player.Wait(1);
    player.Tap("btnCharacterTab");
    player.Wait(0.5f);
    player.Tap("allHeroesButton");
    player.Wait(1);
    player.Tap("Luna/openHeroInventoryButton");
    player.Wait(1);
    EXPECT_FALSE(player.Sees("HeroDetailView/switchToThisHeroButton")) << "she is not hired yet";
    player.Tap("HeroDetailView/upgradeHeroButton");
    player.Wait(0.5f);
    player.Tap("HeroDetailView/switchToThisHeroButton");
    player.Wait(1);
    EXPECT_FALSE(player.Sees("HeroDetailView/switchToThisHeroButton"));
    for (const char* exit : {"HeroDetailView/closeButton", "BastionBuildingView/btnClose"}) {
        player.Tap(exit);
        player.Wait(1);
    }
    auto& pack = player.Get<ScreenManager>().CurrentActiveScreen.Get()->CurrentView()->Owner();
    EXPECT_EQ(pack.GetAllInChildren<HeroDetailTab>(true).front()->heroName->Value, "Luna");
    player.Picture(testing::TempDir() + "other-hero-pack.png");
    player.Tap("btnBack");
    player.Wait(1);

    const auto isLuna = [&] {
        const Character* hero = player.Get<UserDataManager>().GetSelectedCharacter();
        return hero->Id == "Luna" && hero->CharacterEntity == player.Hero() &&
               player.World().Get<StatHashMap>(player.Hero()).Current(StatName::Health) > 0;
    };
    EXPECT_TRUE(isLuna());
    EXPECT_TRUE(player.WalkTo({0, 0, -20}));
    player.Picture(testing::TempDir() + "other-hero.png");
    player.Close();
    player.Start();
    EXPECT_TRUE(isLuna()) << "also on the next day";
}
