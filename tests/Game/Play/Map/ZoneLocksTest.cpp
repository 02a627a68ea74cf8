// Lamp of a locked zone: its button appears when the hero is near, is paid once, and never while enemies attack.

#include "Game/Play/Map/ZoneLocks.h"

#include "Foundation/EntityCore/ViewLink.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

struct ZoneLocksTest : WorldsTest {
    // The hero starts 20 away from the lamp, so the sign is hidden until a test moves him. The 200
    // gold covers the 80 that zone 6 costs, but not the 500 of zone 10.
    ZoneLocksTest() {
        Get<WalletManager>().Add("gold", 200);
        AddHero({20, 0, 0});
        AddLamp();
    }
    // Replaces the lamp of the fixture, so there is one at a time. The frames at the end give the
    // new lamp time to get its view, which Sign() dereferences without a check.
    void AddLamp(Name zone = "6") {
        World().Destroy(lamp);
        lamp = World().Create(LocalTransform{}, WorldTransform{}, UnlockZonePointComponent{"1", zone},
                              AddressablePathComponent{"UnlockPoint"});
        Frames(5);
    }
    // Needs a living hero, since it edits the entity that carries CharacterTag.
    void HeroGoesTo(Vector3 place) {
        World().Edit<LocalTransform>(World().SingleOrNone<With<CharacterTag>>()).Position = place;
        Frames(3);
    }
    InteractiveButton& Sign() { return *World().Get<ViewLink<InteractiveButton>>(lamp).Value; }
    bool IsShown() { return Sign().button->Owner().IsSetActive(); }
    int Gold() { return Get<WalletManager>().Get("gold")->Get(); }
    // Asks about zone 6 of region 1 whatever lamp is present. The zone comes first here, while the
    // lamp component in AddLamp takes the region first.
    bool IsOpen() { return Get<UserCommonManager>().IsZoneUnlock("6", "1"); }

    Entity lamp;
};

} // namespace

TEST_F(ZoneLocksTest, IsPaidOnceByWhoStandsThere) {
    const int before = Gold();
    EXPECT_FALSE(IsShown());
    HeroGoesTo({1, 0, 0});
    ASSERT_TRUE(IsShown());
    HeroGoesTo({20, 0, 0});
    EXPECT_FALSE(IsShown());
    HeroGoesTo({1, 0, 0});
    // Three presses without a frame between them: the lock has to refuse the second and third by
    // itself, or 240 would be taken instead of 80.
    for (int taps = 0; taps < 3; ++taps) Sign().button->Press();
    Frames(5);
    EXPECT_TRUE(IsOpen());
    EXPECT_EQ(Gold(), before - 80);
    HeroGoesTo({20, 0, 0});
    HeroGoesTo({1, 0, 0});
    EXPECT_FALSE(IsShown()) << "it burns";
}

TEST_F(ZoneLocksTest, ItsSignDoesNotWaitForWhoWasCarriedAway) {
    auto& game = Get<WayfarWorldController>();
    HeroGoesTo({1, 0, 0});
    ASSERT_TRUE(IsShown());
    // The hero is moved while the game is paused, so the lamp may not see him leave. After
    // resuming, the sign must follow from where he is now.
    game.PauseGame();
    Frames(2);
    HeroGoesTo({20, 0, 0}); // as a teleport does
    game.ResumeGame();
    Frames(3);
    EXPECT_FALSE(IsShown());
    HeroGoesTo({1, 0, 0});
    EXPECT_TRUE(IsShown());
}

// A save that is older than the currency.
TEST_F(ZoneLocksTest, TellsWhenThereIsEnoughOfWhatTheWalletLacked) {
    auto& wallet = Get<WalletManager>();
    // The entry is removed, not set to zero, and the lamp is then made anew so that it starts with
    // no balance to watch.
    const_cast<decltype(WalletData::Balances)&>(wallet.GetAllBalances()).erase("gold");
    AddLamp();
    HeroGoesTo({1, 0, 0});
    const Color missing = Sign().state->Color;
    wallet.Add("gold", 80);
    // No frame runs after the payment into the wallet, so the sign has to react to the new balance
    // entry at once.
    EXPECT_NE(Sign().state->Color.g, missing.g);
}

// Some lamps have two costs; the sign shows the one that is missing, or what will be taken.
TEST_F(ZoneLocksTest, TellsWhatIsLackingForItsOil) {
    AddLamp("10");
    HeroGoesTo({1, 0, 0});
    // Both costs are missing at first, with 200 of 500 gold and no stones, and gold is shown
    // first. With 700 gold only the 20 stones are lacking, and when both are there the sign lists
    // the full price.
    EXPECT_EQ(Sign().state->Value, "500");
    Get<WalletManager>().Add("gold", 500);
    EXPECT_EQ(Sign().state->Value, "20") << "stones";
    Get<WalletManager>().Add("stone", 20);
    EXPECT_EQ(Sign().state->Value, "500 <sprite name=\"stone\">20");
}

TEST_F(ZoneLocksTest, NobodyLightsItWhenTheHeroHasFallen) {
    HeroGoesTo({1, 0, 0});
    ASSERT_TRUE(IsShown());
    // The hero vanishes beside the lamp without walking away, so the sign can't rely on him
    // leaving its range.
    World().Destroy(World().SingleOrNone<With<CharacterTag>>());
    Frames(3);
    EXPECT_FALSE(IsShown());
}

TEST_F(ZoneLocksTest, StaysDarkWithoutGoldAndAmongEnemies) {
    Log::Capture toasts; // without a canvas they are logged
    HeroGoesTo({1, 0, 0});
    // Leaves 79, one less than the price, to test the limit itself.
    Get<WalletManager>().Pay("gold", Gold() - 79);
    Sign().button->Press();
    EXPECT_EQ(Gold(), 79);
    Get<ScreenManager>().CloseCurrentScreen().Forget(); // the info popup about gold
    Get<WayfarWorldController>().ResumeGame();
    // 79 + 100 = 179 is more than enough, so the second press can fail only because of the slime.
    // The unchanged 179 shows that nothing was taken.
    Get<WalletManager>().Add("gold", 100);
    AddEnemy("Slime", 1, {3, 0, 0});
    Frames(20);
    Sign().button->Press();
    Frames(2);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(Gold(), 179);
    EXPECT_TRUE(toasts.Contains("toast_mes_insufficient_asset") && toasts.Contains("toast_mes_enemies_around"));
}

} // namespace Game
