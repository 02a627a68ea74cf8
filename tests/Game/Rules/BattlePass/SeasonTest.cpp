// Battle pass rollover: whatever the clock does and wherever the game is closed, each reward is granted once and the
// next season starts.

#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/BattlePass/BattlePassCycleService.h"
#include "Game/Rules/BattlePass/BattlePassMileStoneManager.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/IRewardService.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

// Keeps what the popup at the end of a season shows.
struct SummaryPopup final : IRewardService {
    // Each call replaces the list of the one before, so Shown holds the last popup's assets.
    Task<> ShowClaimedRewardPopup(AssetList assets, Done, bool, std::string) override {
        Shown = std::move(assets);
        return {};
    }
    AssetList Shown;

    // The other popups are not looked at here. They drop what they are given and return an empty
    // task.
    Task<> ClaimAndShowPopup(TransactionResult, Done, bool) override { return {}; }
    Task<> ClaimMineAndShowPopup(TransactionResult, Done, bool) override { return {}; }
    Task<> ClaimAndPlayVfx(TransactionResult, Ref<Object>) override { return {}; }
    Task<> ClaimAndPlayVfx(TransactionResult, OrderedMap<std::string, Ref<Object>>) override { return {}; }
    Task<> ShowPreviewPopup(AssetList, Done) override { return {}; }
    Task<> ShowConfirmExitDungeonPopup(AssetList, Done) override { return {}; }
    Task<> ShowGameModeResultPopup(const ScreenClass&, std::shared_ptr<ClaimRewardPopupModel>) override { return {}; }
};

// Kept apart from SeasonTest because a base class is constructed first. The services are therefore
// installed and started before the members of SeasonTest resolve them.
struct Installed : GameScreensTest {
    Installed() {
        // Set before Start, because the season is chosen by the date.
        Clock::Set(DateTime(2027, 1, 1, 9, 0, 0, DateKind::Utc));
        // Takes the place of the real popups and has to be bound before anything starts that asks
        // for them.
        project.Bind<IRewardService>().FromInstance(popup);
        InstallEventTimeline(project);
        InstallBattlePass(project);
        Start();
        Frames(60);
    }
    SummaryPopup popup;
};

struct SeasonTest : Installed {
    // Fractions and negative numbers are allowed, the latter to set the clock back. The frames let
    // the service notice the new time and carry a rollover through to its end.
    void Go(double days) {
        Clock::Advance(days * 86'400);
        Frames(120);
    }
    // Completes all quests without claiming their rewards.
    void DoEverything() {
        for (const auto& quest : Quests()) {
            for (TaskLog& task : quest->TaskProgress) quests.UpdateTaskStatus(quest, task, QuestStatus::Completed);
        }
    }
    QuestManager::Quests Quests() { return quests.GetAllQuestsType(QuestProviderType::BattlePass); }

    QuestManager& quests = project.Resolve<QuestManager>();
    BattlePassCycleService& cycle = project.Resolve<BattlePassCycleService>();
    BattlePassMileStoneManager& milestones = project.Resolve<BattlePassMileStoneManager>();
};

TEST_F(SeasonTest, ChaptersComeOneAfterTheOther) {
    EXPECT_EQ(cycle.CurrentCycleId(), "spring");
    EXPECT_EQ(Quests().size(), 1u);
    EXPECT_EQ(Quests()[0]->QuestId, "bp_1");
    for (const TaskLog& task : Quests()[0]->TaskProgress) EXPECT_EQ(task.TaskStatus, QuestStatus::InProgress);
    Go(2.9);
    EXPECT_EQ(Quests().size(), 1u);
    Go(0.2);
    EXPECT_EQ(Quests().size(), 2u);
    Go(7);
    EXPECT_EQ(Quests().size(), 4u) << "two for seven days";
    // The last chapter was opened at a later date than the clock now shows. The next one must come
    // about three days from here and not after the lost month as well.
    Clock::Advance(-30 * 86'400);
    Frames(120);
    Go(3.1);
    EXPECT_EQ(Quests().size(), 5u) << "the clock was ahead";
}

TEST_F(SeasonTest, WhatIsLeftOfASeasonIsPaidOnce) {
    Own("gold", 0);
    Own("gem", 0);
    DoEverything(); // 20 points for each of three tasks, 40 and 100 gold for the chapter: 100 points reach level 1
    Go(40);
    EXPECT_EQ(cycle.CurrentCycleId(), "summer");
    EXPECT_FALSE(cycle.IsRolloverInProgress());
    // The chapter gives 100 gold. Its points, 3 * 20 + 40 = 100, reach level 1, whose gift is
    // another 100.
    EXPECT_EQ(Owned("gold"), 200);
    EXPECT_EQ(Owned("gem"), 0) << "only with the pass";
    EXPECT_EQ(Owned("bp_point"), 0);
    EXPECT_EQ(Quests().size(), 1u);
    EXPECT_EQ(Quests()[0]->TaskProgress[0].TaskStatus, QuestStatus::InProgress);

    // Spring is entered a second time, its quests are completed and more than a year passes. The
    // gold must stay at 200, because this season was already paid.
    Go(-40);
    EXPECT_EQ(cycle.CurrentCycleId(), "spring") << "it runs again, by the clock";
    DoEverything();
    Go(365);
    EXPECT_TRUE(cycle.CanInteract()) << "there is always a season";
    EXPECT_EQ(Owned("gold"), 200);
}

TEST_F(SeasonTest, AnItemThatIsLeftIsShownWithItsRarity) {
    milestones.UnlockPremium("spring", false);
    Own("bp_point", 1000);
    Go(40);
    // The list holds pointers, and the projection reads the id through them.
    const auto item = std::ranges::find(popup.Shown, "W_Lantern", &Asset::AssetId);
    ASSERT_NE(item, popup.Shown.end());
    // The cast is made on a reference, so a plain Asset without a rarity would throw and fail the
    // test.
    EXPECT_EQ(dynamic_cast<const ItemAsset&>(**item).Rarity, Rarity::Epic);
}

// Jumps out of spring and back three times. What belongs to the pass must return unchanged, and
// points earned elsewhere must stay with the other season.
TEST_F(SeasonTest, AWrongDateLeavesThePassItsPointsAndItsQuests) {
    milestones.UnlockPremium("spring", false);
    Own("bp_point", 180);
    EXPECT_EQ(milestones.ClaimRewardAtProgress("spring", "spring_1").size(), 1u);
    // Four days open the second chapter, which is the one at index 1.
    Go(4);
    TaskLog& task = Quests()[1]->TaskProgress[0];
    task.Progress[0].CurrentValue = 1;
    for (double days : {41, 365, -60}) {
        Go(days);
        // The jump of -60 days leads to a time before spring, for which nothing is asked but a
        // clean return.
        if (days > 0) {
            EXPECT_NE(cycle.CurrentCycleId(), "spring");
            EXPECT_EQ(Owned("bp_point"), 0);
            // The foreign season gets points of its own, so a mix-up with the 180 of spring would
            // show after the return.
            Own("bp_point", 30);
        }
        Go(-days);
        EXPECT_EQ(cycle.CurrentCycleId(), "spring") << days;
        EXPECT_TRUE(milestones.IsUnlockPremium("spring"));
        EXPECT_TRUE(milestones.IsClaimAtProgress("spring", "spring_1"));
        // Stops the test here if the second chapter is lost, because the next lines read index 1.
        ASSERT_GE(Quests().size(), 2u);
        EXPECT_EQ(Quests()[1]->TaskProgress[0].Progress[0].CurrentValue, 1);
        // The link to the table's row must be restored as well as the saved progress.
        EXPECT_NE(Quests()[1]->BaseQuestRecord, nullptr);
        EXPECT_EQ(Owned("bp_point"), 180);
    }
    Go(40);
    EXPECT_EQ(Owned("bp_point"), 30) << "earned in summer, when the date was wrong";
}

TEST_F(SeasonTest, AChangeGoesOnWhereTheGameHasEnded) {
    Own("gold", 0);
    DoEverything();
    // Saved during a rollover: everything is owed, and a part of it is granted.
    cycle.Data->RolloverPhase = BattlePassRolloverPhase::PendingQuestRewards;
    // The quests count as claimed, so what they gave exists just in the Owed list below and must
    // not be granted again from the quests.
    for (const auto& quest : Quests()) quests.ClaimAllRewards(quest);
    // The 90 points reach level 1 and its gift of 100 gold, and with the 7 owed directly that
    // makes 107. The unknown item in between must not keep the gold after it from being granted.
    cycle.Data->Owed = {std::make_shared<Asset>("bp_point", 90, "Currency"),
                        std::make_shared<Asset>("nothing", 1, "Item"), std::make_shared<Asset>("gold", 7, "Currency")};
    // While a phase of the rollover is pending, the pass is closed to the player.
    EXPECT_FALSE(cycle.CanInteract());
    Log::Capture log; // unknown item
    Go(40);
    EXPECT_EQ(cycle.CurrentCycleId(), "summer");
    EXPECT_EQ(Owned("gold"), 107) << "with the gift of level 1";
    EXPECT_TRUE(cycle.CanInteract());
}

// With 180 points the player stands at level 2. The gift of level 1 is free and can be taken once,
// that of level 2 needs the pass.
TEST_F(SeasonTest, GiftsAreTakenOnceAndSomeOnlyWithThePass) {
    Own("bp_point", 180);
    EXPECT_EQ(milestones.GetCurrentAndNextProgress(1).first->Level, 2);
    EXPECT_EQ(milestones.GetCurrentAndNextProgress(1).second->Level, 3);
    EXPECT_EQ(milestones.ClaimRewardAtProgress("spring", "spring_1").size(), 1u);
    EXPECT_EQ(milestones.ClaimRewardAtProgress("spring", "spring_1").size(), 0u);
    EXPECT_EQ(milestones.ClaimRewardAtProgress("spring", "spring_2").size(), 0u) << "not without the pass";
    // With true the larger pass is bought, which adds 1100 points here: 180 becomes 1280.
    EXPECT_TRUE(milestones.UnlockPremium("spring", true));
    EXPECT_EQ(Owned("bp_point"), 1280) << "and ten levels more";
    EXPECT_EQ(milestones.ClaimRewardAtProgress("spring", "spring_2").size(), 1u);
    EXPECT_TRUE(milestones.IsInSkipAdPeriod());
}

TEST_F(SeasonTest, APassThatIsPaidTooLateCountsForTheNextSeason) {
    Clock::Advance(40 * 86'400); // the season has ended, before the service has checked
    // No frame has run since the clock moved, so the service still has spring as its season. False
    // tells the caller that the pass was not booked for the season he named, although the purchase
    // is kept.
    EXPECT_FALSE(milestones.UnlockPremium("spring", true));
    Frames(120);
    EXPECT_EQ(cycle.CurrentCycleId(), "summer");
    EXPECT_TRUE(milestones.IsUnlockPremiumPlus("summer"));
    EXPECT_FALSE(milestones.IsUnlockPremium("spring"));
    // Summer began without points, so level 10 comes from the larger pass alone.
    EXPECT_EQ(milestones.GetCurrentAndNextProgress(1).first->Level, 10);
    EXPECT_FALSE(milestones.UnlockPremium("spring", false)) << "told, though the next one runs already";
    EXPECT_TRUE(milestones.IsUnlockPremium("summer"));
}

} // namespace
} // namespace Game
