// A hired hero can be played.

#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/HeroScreens/HeroDetail.h"
#include "Game/Screens/HeroScreens/HeroOverview.h"
#include "Game/World/CommonSystems/Components.h"
#include "Journey/Player.h"
#include "Kit/UIModule/ScreenManager.h"

#include <gtest/gtest.h>

using namespace Game;

// Hires Luna through the screens, makes her the played hero and checks that her page, the pack,
// the world and the save agree on it. Most steps tap a control by name and then wait, since the
// next screen needs time to open.
TEST(OtherHero, ComesAlong) {
    Player player;
    player.Start();
    // Shards to hire her with; the upgrade button on her page does the hiring.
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
    auto& user = player.Get<UserDataManager>();
    Character& luna = *user.GetCharacter("Luna");
    luna.CurrentLevel = 10; // has a passive ability and a level bonus
    // Writing the level changes only the number. Her modifiers have to be worked out again before
    // she is selected, or her power would lack what level 10 brings.
    user.RefreshHeroAscendModifiers(luna);
    player.Tap("HeroDetailView/switchToThisHeroButton");
    player.Wait(1);
    // Asks for the active screen at each call, because the front changes as pages close. The
    // written return type matters: without it the lambda would return a copy of the object.
    const auto front = [&]() -> Object& {
        return player.Get<ScreenManager>().CurrentActiveScreen.Get()->CurrentView()->Owner();
    };
    // Kept as a copy of the text, since the page is closed before the comparison.
    const std::string power = front().GetAllInChildren<HeroOverviewView>(true).front()->heroCombatPower->Value;
    EXPECT_FALSE(player.Sees("HeroDetailView/switchToThisHeroButton"));
    for (const char* exit : {"HeroDetailView/closeButton", "BastionBuildingView/btnClose"}) {
        player.Tap(exit);
        player.Wait(1);
    }
    EXPECT_EQ(front().GetAllInChildren<HeroDetailTab>(true).front()->heroName->Value, "Luna");
    player.Picture(testing::TempDir() + "other-hero-pack.png");
    player.Tap("btnBack");
    player.Wait(1);
    EXPECT_EQ(std::to_string(user.PlayerPower().Get()), power) << "the same number on her page and in the world";

    // Being selected is not enough: the character must be tied to the hero in the world, and that
    // hero must be alive. Everything is fetched anew, so the check still works after the restart,
    // when "user" and "luna" no longer do.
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
