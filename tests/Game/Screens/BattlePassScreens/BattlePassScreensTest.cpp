// Battle pass screen.

#include "Game/Screens/BattlePassScreens/BattlePassMileStoneScreen.h"

#include "Game/Rules/BattlePass/BattlePassCycleService.h"
#include "Game/Rules/BattlePass/BattlePassMileStoneManager.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Screens/BattlePassScreens/BattlePassPurchasePopup.h"
#include "Game/Screens/ClaimReward/RewardService.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

struct BattlePassScreensTest : GameScreensTest {
    // The clock is set before the services are installed and started, so they begin on a fixed day
    // within a season. The 60 frames let the start settle before a test opens its screen.
    BattlePassScreensTest() {
        Clock::Set(DateTime(2027, 1, 1, 9, 0, 0, DateKind::Utc));
        InstallEventTimeline(project);
        InstallInventoryScreens(project);
        InstallClaimReward(project);
        InstallShop(project);
        InstallBattlePass(project);
        InstallBattlePassScreens(project);
        Start();
        Frames(60);
    }
    // The clock is global, and a fixed time would leak into later tests.
    ~BattlePassScreensTest() override { Clock::Reset(); }
};

TEST_F(BattlePassScreensTest, ADoubleTapBuysOneStep) {
    auto& milestones = project.Resolve<BattlePassMileStoneManager>();
    ASSERT_TRUE(milestones.UnlockPremium(milestones.CurrentBpId(), false));
    Own("gem", 1000);
    const int level = milestones.GetCurrentAndNextProgress(1).first->Level;
    Open<BattlePassMileStoneScreenPresenter>();
    Press("btnUnlockNextMileStone");
    // The second tap comes 10 frames after the first and must be ignored. The third comes another
    // 40 frames later and has to buy again.
    Frames(10);
    Press("btnUnlockNextMileStone");
    Frames(40);
    EXPECT_EQ(milestones.GetCurrentAndNextProgress(1).first->Level, level + 1);
    // The price is taken from what the first step cost, so the test needs no fixed number. Two
    // steps at the same price must then leave 1000 - 2 * price.
    const int price = 1000 - Owned("gem");
    Press("btnUnlockNextMileStone");
    Frames(10);
    EXPECT_EQ(Owned("gem"), 1000 - 2 * price) << "the list has moved to the first step";
}

// A window reads all templates ahead, before any list has asked for its cells.
TEST_F(BattlePassScreensTest, TheOfferListsItsRewardsAlsoWhenTheirTemplateWasReadAhead) {
    // The result is kept in a variable, so the template is still loaded when the popup opens.
    const auto read = Assets::Load<Template>("BattlePassPurchaseItemView");
    ASSERT_TRUE(read.Succeeded());
    Open<BattlePassPurchasePopupPresenter>();
    EXPECT_EQ(TextOf("txtAmount"), "2950");
    EXPECT_EQ(TextOf("powerText"), " 63") << "as in the item's details";
}

// The pass is sold until its season ends, so the player has to see how soon that is.
TEST_F(BattlePassScreensTest, TheOfferSaysWhenTheSeasonEnds) {
    Open<BattlePassPurchasePopupPresenter>();
    EXPECT_EQ(TextOf("txtCountDown"), "Ends in 32d:14h");
    StringTables::Select(1);
    // 7230 seconds are 2 hours and 30 seconds: with days left, the text shows days and hours and
    // cuts off the rest.
    EXPECT_EQ(SeasonEndText(Clock::UtcNow() + TimeSpan::Seconds(3 * 86400 + 7230)), "Còn 03n:02g");
    // The language is global too. Without this line the countdown below would not begin with "Ends
    // in".
    StringTables::Select(0);
    Clock::Set(DateTime(2027, 2, 2, 21, 29, 30, DateKind::Utc));
    Frames(70);
    EXPECT_EQ(TextOf("txtCountDown"), "Ends in 02h:30m");
    EXPECT_TRUE(IsShown("btnPremium"));
    // About two and a half hours were left, so three more pass the end of the season while the
    // popup stays open.
    Clock::Advance(3 * 3600);
    Frames(90);
    EXPECT_FALSE(IsShown("btnPremium")) << "its item belongs to the season that is over";
}

// At the last level, Premium Plus adds no more levels, but it still removes advertisements until the season ends.
TEST_F(BattlePassScreensTest, PremiumPlusIsSoldAtEachLevel) {
    auto& milestones = project.Resolve<BattlePassMileStoneManager>();
    // Enough points for the last step of the season put the player at the highest level before the
    // popup opens.
    Own("bp_point", milestones.CurrentSeason()->Progresses.back().XP);
    Open<BattlePassPurchasePopupPresenter>();
    EXPECT_TRUE(IsShown("premiumPlus"));
    EXPECT_FALSE(milestones.IsInSkipAdPeriod());
    milestones.UnlockPremium(milestones.CurrentBpId(), true);
    EXPECT_TRUE(milestones.IsInSkipAdPeriod());
}

} // namespace
} // namespace Game
