// Seasons, passes and mails over several days, with restarts and a changing clock: nothing is granted twice, nothing is
// lost.

#include "Engine/Base/Clock.h"
#include "Engine/Services/Cloud.h"
#include "Engine/UI/Testing.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/BattlePass/BattlePassCycleService.h"
#include "Game/Rules/BattlePass/BattlePassMileStoneManager.h"
#include "Game/Rules/EventPasses/EventPassProvider.h"
#include "Game/Rules/MailBoxModule/Manager/MailBoxManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/BattlePassScreens/BattlePassMileStoneScreen.h"
#include "Game/Screens/EventPassScreens/ElitePassPopup.h"
#include "Journey/Player.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/UIModule/ScreenManager.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// Plays through days of seasons, passes and mails by moving the clock, completing quests and
// tapping the screens, then compares what the wallet holds. ComeBackAfter closes the game, moves
// the time and starts it again, so most tests take an amount, come back and expect it unchanged.
// Offers and reward screens can cover the main screen, so CloseAll is called before its buttons
// are tapped.
struct PassesPlayedTest : testing::Test {
    PassesPlayedTest() {
        // The clock is set before the player starts, so the first session already begins on this
        // day, with the spring season running.
        Clock::Set(DateTime(2026, 12, 24, 8, 0, 0, DateKind::Utc));
        player.Start();
    }
    ~PassesPlayedTest() override { Clock::Reset(); }

    int Owned(const char* currency) { return player.Get<WalletManager>().Get(currency)->Get(); }
    void Save() { player.Get<IHandleLocalDataServices>().SaveNow(); }
    // Saves and closes before the clock moves, so the days pass while no game is running. Zero
    // days is a plain restart, and a negative number sets the clock back. Whatever was resolved
    // from the game before must be fetched again.
    void ComeBackAfter(double days) {
        Save();
        player.Close();
        Clock::Advance(days * 86'400);
        player.Start();
        player.Wait(3);
    }
    // Completes only the tasks in progress, by the manager's own call, so that what follows from a
    // completed task happens as well. Tasks in other states stay as they are.
    void Do(QuestProviderType type) {
        auto& quests = player.Get<QuestManager>();
        for (const auto& quest : quests.GetAllQuestsType(type)) {
            for (TaskLog& task : quest->TaskProgress) {
                if (task.TaskStatus == QuestStatus::InProgress)
                    quests.UpdateTaskStatus(quest, task, QuestStatus::Completed);
            }
        }
    }
    // Goes on until one screen is left, which is the main one. The number is read again each time,
    // as another screen may open during the second of waiting.
    void CloseAll() {
        while (player.Get<ScreenManager>().ActiveScreens().size() > 1) {
            player.Get<ScreenManager>().CloseCurrentScreen().Forget();
            player.Wait(1);
        }
    }

    Player player;
};

TEST_F(PassesPlayedTest, ASeasonFromItsFirstToItsLastDay) {
    player.Wait(3);
    player.Tap("btnBattlePassMileStone");
    player.Wait(1);
    CloseAll();
    Do(QuestProviderType::BattlePass);
    ComeBackAfter(4);
    EXPECT_EQ(player.Get<QuestManager>().GetAllQuestsType(QuestProviderType::BattlePass).size(), 2u);
    player.Tap("BtnDailyAndBattlePass");
    player.Wait(1);
    CloseAll();

    player.Get<WalletManager>().Add("bp_point", 1500);
    player.Tap("btnBattlePassMileStone");
    player.Wait(1);
    const int gems = Owned("gem");
    auto& road = Engine::Testing::Find<BattlePassMileStoneAdapter>("battlePassMileStoneAdapter");
    // The presenter is found by its index, so the models are searched for the place of "spring_13"
    // first.
    for (size_t i = 0; i < road.Models().size(); ++i) { // level 13
        if (road.Models()[i].PassMileStoneProgress->Progress == "spring_13")
            player.Tap(road.GetPresenterAtIndex(static_cast<int>(i))->View->btnClaim->Owner());
    }
    player.Wait(2);
    EXPECT_EQ(Owned("gem"), gems + 25);
    CloseAll();
    player.Tap("btnBattlePassMileStone");
    player.Wait(1);
    player.Tap("btnUnlockPremium");
    player.Wait(1);
    player.Tap("btnPremium");
    player.Wait(3);
    EXPECT_TRUE(player.Get<BattlePassMileStoneManager>().IsUnlockPremium("spring"));
    CloseAll();

    // December 24 and 4 days, then 60 more, make February 26, when summer has replaced spring.
    ComeBackAfter(60); // it ends on the 3rd of February
    EXPECT_EQ(player.Get<BattlePassCycleService>().CurrentCycleId(), "summer");
    const int paid = Owned("gem"), gold = Owned("gold");
    EXPECT_GT(paid, gems + 25) << "what he had not taken, with the pass";
    CloseAll();
    // From February 26 back to January 7, within spring again. The premium pass must still be
    // there, and what was paid out at the end of the season must not be paid again.
    ComeBackAfter(-50); // the clock was wrong: spring is still running, and its rewards stay claimed
    CloseAll();
    EXPECT_EQ(player.Get<BattlePassCycleService>().CurrentCycleId(), "spring");
    EXPECT_TRUE(player.Get<BattlePassMileStoneManager>().IsUnlockPremium("spring"));
    EXPECT_EQ(Owned("gem"), paid);
    EXPECT_EQ(Owned("gold"), gold);
}

TEST_F(PassesPlayedTest, TheFirstWeekInSevenDays) {
    auto& user = player.Get<UserDataManager>();
    while (user.PlayerLevelValue() < 5) user.ReceiveExp(50);
    player.Wait(4);
    CloseAll();
    player.Wait(1);
    for (int day = 1; day <= 7; ++day) {
        Do(QuestProviderType::NewbieEvent);
        player.Wait(2);
        CloseAll(); // offers
        player.Tap("eventIcon");
        player.Wait(1);
        // Read only after the offers are closed, so that the difference of 30 comes from this one
        // claim.
        const int before = Owned("newbie_point");
        player.Tap("claimableView/btnClaim");
        player.Wait(2);
        CloseAll();
        EXPECT_EQ(Owned("newbie_point"), before + 30) << day;
        if (day == 3) ComeBackAfter(1);
        // On day 3 the restart has already moved the clock by a day. On day 7 it stays, so that
        // the event can be seen once more on its last day. Six days pass in this loop.
        if (day == 3 || day == 7) continue;
        Clock::Advance(86'400);
        player.Wait(2);
    }
    player.Tap("eventIcon");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("NewbieEventView"));
    // The event's screen is open when the week runs out, and it has to close by itself.
    Clock::Advance(86'400);
    player.Wait(2);
    EXPECT_FALSE(player.Sees("NewbieEventView")) << "closes when the week is over";
    CloseAll();
    player.Tap("eventIcon");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("ElitePassView")) << "the only event left";
    CloseAll();
    auto countdown = [] { return Engine::Testing::TextOf("NewbieEventButtonView/txtCountdown"); };
    // Leaves 3 seconds of the pass, so the countdown reaches zero while the main screen is being
    // watched.
    Clock::Advance(static_cast<double>(player.Get<ElitePassManager>().GetPlayerRemainingSeconds("elite_1") - 3));
    EXPECT_TRUE(player.Until([&] { return countdown() == "00:00:00"; }, 5));
    player.Wait(2);
    // The next pass has run for a few seconds, which makes 30 days show as 29 days and 23 hours.
    EXPECT_EQ(countdown(), "29d 23h") << "the next pass";
    const int gems = Owned("gem");
    ComeBackAfter(2);
    CloseAll();
    player.Tap("eventIcon"); // the elite pass has its place now
    player.Wait(1);
    EXPECT_TRUE(player.Sees("ElitePassView"));
    CloseAll();
    const int after = Owned("gem");
    // The ended pass may or may not have owed him gems, so only a loss is ruled out here. The
    // second return below must then add nothing.
    EXPECT_GE(after, gems);
    ComeBackAfter(1);
    EXPECT_EQ(Owned("gem"), after);
}

TEST_F(PassesPlayedTest, APassIsNotSoldInItsLastThreeDays) {
    auto& screens = player.Get<ScreenManager>();
    const auto left = player.Get<ElitePassManager>().GetPlayerRemainingSeconds("elite_1");
    // Stops one minute before the last three days begin, when the pass is still on sale. The 120
    // seconds further down cross that border by a minute, and going back crosses it again, all
    // with the popup open.
    Clock::Advance(static_cast<double>(left) - 3 * 86'400 - 60);
    screens.OpenScreen<ElitePassPresenter>(ElitePassModel{}).Forget();
    player.Wait(1);
    EXPECT_TRUE(player.Sees("btnPurchase"));
    Engine::Testing::Drag("freeNodeAdapter/assetIcon", {-400, 0});
    player.Wait(1);
    EXPECT_GT(Engine::Testing::Find<ElitePassLevelNodeAdapter>("freeNodeAdapter").Position().x, 200)
        << "shows the later levels, wherever the finger is";
    Clock::Advance(120);
    player.Wait(2);
    EXPECT_FALSE(player.Sees("btnPurchase"));
    Clock::Advance(-120);
    player.Wait(2);
    player.Tap("btnPurchase");
    player.Wait(3);
    EXPECT_TRUE(player.Get<ElitePassManager>().IsPassActive("elite_1"));
    Do(QuestProviderType::ElitePass);
    player.Wait(1);
    CloseAll();
    const int gems = Owned("gem");
    // About three days were left, so the pass has ended when he returns. What he had earned is
    // handed out then, and the purchase does not carry over to the next pass.
    ComeBackAfter(4);
    CloseAll();
    EXPECT_GT(Owned("gem"), gems) << "what he had earned";
    EXPECT_FALSE(player.Get<ElitePassManager>().IsPurchased("elite_1"));
    const int after = Owned("gem");
    ComeBackAfter(1);
    EXPECT_EQ(Owned("gem"), after);
}

TEST_F(PassesPlayedTest, LettersAreReadTakenAndThrownAway) {
    player.Wait(3);
    player.Tap("BtnMail");
    player.Wait(1);
    const int gems = Owned("gem");
    player.Tap("SelectButton");
    player.Wait(1);
    player.Tap("ClaimButton");
    player.Wait(2);
    EXPECT_GE(Owned("gem") + Owned("gold"), gems + 20);
    CloseAll();
    player.Tap("BtnMail");
    player.Tap("QuickClaim");
    player.Wait(3);
    CloseAll();
    const int all = Owned("gem"), gold = Owned("gold");
    // Restarts at the same time of day, so any change could only come from what was saved about
    // the letters.
    ComeBackAfter(0);
    player.Tap("BtnMail");
    player.Wait(1);
    EXPECT_FALSE(player.Get<MailBoxManager>().HasClaimableMails());
    player.Tap("QuickDelete");
    player.Wait(2);
    EXPECT_EQ(player.Get<MailBoxManager>().GetMails().size(), 0u);
    EXPECT_EQ(Owned("gem"), all);
    EXPECT_EQ(Owned("gold"), gold);
}

TEST_F(PassesPlayedTest, PresentsStayWhenTheNetworkGoes) {
    player.Wait(3);
    // Each call to the cloud fails from here on. The presents are granted all the same, and the
    // claims stay noted as open.
    player.Get<Engine::LocalCloudFunctions>().Answer = Engine::EAnswer::Fails;
    player.Tap("BtnMail");
    player.Tap("QuickClaim");
    player.Wait(3);
    const int gems = Owned("gem"), gold = Owned("gold");
    EXPECT_GE(gems, 20);
    EXPECT_FALSE(player.Get<MailBoxManager>().Data->OpenClaims.empty());
    ComeBackAfter(0);
    // After the restart the open claims are settled while frames run. That must only clear the
    // notes, as the presents were given before.
    EXPECT_TRUE(player.Until([&] { return player.Get<MailBoxManager>().Data->OpenClaims.empty(); }, 600));
    EXPECT_FALSE(player.Get<MailBoxManager>().HasClaimableMails());
    EXPECT_EQ(Owned("gem"), gems);
    EXPECT_EQ(Owned("gold"), gold);
}

} // namespace
} // namespace Game
