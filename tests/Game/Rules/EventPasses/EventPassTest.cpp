// Event passes: chapters open on time, unclaimed rewards are granted at the end.

#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/EventPasses/EventPassProvider.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

// Starts the event services on a fixed date and moves the clock over the ends of the newbie week
// and the elite pass. Go changes the time and runs frames, in which the providers open chapters
// and pay what is owed. Do completes a quest without claiming it, which is how most tests create
// something to be paid at the end. Several tests then return to the earlier date, where progress
// must still be there and nothing may be paid twice. This base class does the setup first, so that
// EventPassTest can resolve the managers as members.
struct Installed : GameScreensTest {
    Installed() {
        Clock::Set(DateTime(2026, 3, 20, 9, 0, 0, DateKind::Utc));
        InstallEventTimeline(project);
        InstallEventPasses(project);
        Start();
        Frames(60);
    }
};

struct EventPassTest : Installed {
    // Go(0) leaves the date alone and just runs the frames, for changes that the services pick up
    // by themselves.
    void Go(double days) {
        Clock::Advance(days * 86'400);
        Frames(120);
    }
    void Do(const std::string& questId) {
        const auto quest = quests.GetQuest(questId);
        // The assertion leaves this helper but not the test that called it, so the steps after it
        // still run.
        ASSERT_NE(quest, nullptr) << questId;
        for (TaskLog& task : quest->TaskProgress) quests.UpdateTaskStatus(quest, task, QuestStatus::Completed);
    }

    QuestManager& quests = project.Resolve<QuestManager>();
    NewbieEventManager& week = project.Resolve<NewbieEventManager>();
    ElitePassManager& elite = project.Resolve<ElitePassManager>();
};

TEST_F(EventPassTest, EachDayOfTheFirstWeekBringsThreeThings) {
    auto count = [&] { return quests.GetAllQuestsType(QuestProviderType::NewbieEvent).size(); };
    EXPECT_EQ(count(), 0u);
    week.ActivateEvent("first_week");
    // Called directly, so the quests of the first day are there without running frames.
    project.Resolve<NewbieEventProvider>().RefreshQuests();
    for (size_t day = 1; day <= 7; ++day) {
        EXPECT_EQ(week.GetAvailableChapters("first_week").size(), day);
        // Five gifts last through the week and three quests come with each day: 8 in all on the
        // first day, 26 on the seventh.
        EXPECT_EQ(count(), 5 + 3 * day) << "and five gifts";
        // The clock stays on the seventh day after the last round, so the quests below are
        // completed while the week still runs.
        if (day < 7) Go(1);
    }
    Own("gem", 0);
    Do("nb_1_kill");
    Do("nb_gift_30");
    Go(1);
    EXPECT_TRUE(week.IsEventExpired("first_week"));
    EXPECT_EQ(week.GetCountdownText("first_week"), "");
    EXPECT_EQ(Owned("gem"), 20) << "what was earned and not taken";
    EXPECT_EQ(Owned("newbie_point"), 0) << "of no use any more";
    // Neither a second activation nor a return into the week may pay the 20 gems again.
    week.ActivateEvent("first_week");
    Go(-3);
    Go(3);
    EXPECT_EQ(Owned("gem"), 20);
}

// Points that were earned and not claimed count for the milestones, once.
TEST_F(EventPassTest, CompletedQuestsCountForTheGiftsAtTheEnd) {
    week.ActivateEvent("first_week");
    elite.Purchase("elite_1");
    Go(0);
    // A level takes 1000 points and a buyer starts at level 1, so 900 are not enough for level 2.
    // The 400 from el_1_kill make 1300 and reach it.
    elite.AddExp("elite_1", 900);
    for (const char* quest : {"nb_1_kill", "nb_1_pack", "nb_1_place", "el_1_kill"}) Do(quest);
    // Taken before the end, because the checks compare what is added and not the totals.
    const int gems = Owned("gem"), keys = Owned("premium_chest_key");
    Go(7);
    EXPECT_EQ(Owned("gem"), gems + 20) << "30 points";
    EXPECT_EQ(Owned("premium_chest_key"), keys) << "needs 70";
    Go(-7); // the date was wrong: the points can still be claimed
    // Although its points were counted for the gift, the quest is still waiting to be claimed. The
    // next end of the week must not give the gift again.
    EXPECT_EQ(quests.GetQuest("nb_1_kill")->QuestStatus, QuestStatus::Completed);
    Go(7);
    EXPECT_EQ(Owned("gem"), gems + 20);
    Go(30);
    EXPECT_EQ(Owned("gem"), gems + 20 + 60) << "level 1 of the pass";
    EXPECT_EQ(Owned("premium_chest_key"), keys + 1) << "level 2, which 1300 points reach";
}

TEST_F(EventPassTest, ThePassIsBoughtForOneWindow) {
    // The clock stands inside a window that has already begun, so less than its full 30 days
    // remain.
    const auto left = elite.GetPlayerRemainingSeconds("elite_1");
    EXPECT_LT(left, 30 * 86'400) << "the window's own end";
    EXPECT_EQ(elite.GetCurrentLevel("elite_1"), 0);
    // Without a purchase the points are dropped, not kept for later.
    elite.AddExp("elite_1", 500);
    EXPECT_EQ(elite.GetCurrentExp("elite_1"), 0);

    elite.Purchase("elite_1");
    project.Resolve<ElitePassProvider>().RefreshQuests();
    EXPECT_EQ(elite.GetPlayerRemainingSeconds("elite_1"), left) << "whoever buys late has it no longer than others";
    EXPECT_EQ(elite.GetCurrentLevel("elite_1"), 1);
    EXPECT_NE(quests.GetQuest("el_1_kill"), nullptr);
    EXPECT_EQ(quests.GetQuest("el_2_improve"), nullptr);
    // 2500 points make level 3, as 1 + 2500 / 1000 rounded down, and leave 500 to the next level
    // at 3000.
    EXPECT_TRUE(elite.AddExpToActivePass(2500));
    EXPECT_EQ(elite.GetCurrentLevel("elite_1"), 3);
    EXPECT_EQ(elite.GetExpToNextLevel("elite_1"), 500);
    Go(0);
    EXPECT_NE(quests.GetQuest("el_3_kits"), nullptr) << "levels open chapters by themselves";

    Do("el_1_kill");
    std::string gift;
    // Searches for a gift of the pass that pays gems, and keeps the last one if there are several.
    // The milestone's id is also the id of its quest, which Do needs.
    for (const auto* milestone : elite.GetMilestones("elite_1")) {
        if (milestone->IsPremium && milestone->QuestRewardRecords.front().QuestRewardId == "gem") gift = milestone->Id;
    }
    const int gems = elite.GetRecord("elite_1") ? Owned("gem") : 0;
    Do(gift);
    // Goes past the end of the window, which pays what was completed and takes away the purchase,
    // the points and the quests.
    Go(31);
    EXPECT_GT(Owned("gem"), gems) << "earned, and not taken in time";
    EXPECT_FALSE(elite.IsPurchased("elite_1"));
    EXPECT_EQ(elite.GetCurrentExp("elite_1"), 0);
    EXPECT_TRUE(quests.GetAllQuestsType(QuestProviderType::ElitePass, true).empty());

    const int now = Owned("gem");
    elite.Purchase("elite_1");
    project.Resolve<ElitePassProvider>().RefreshQuests();
    EXPECT_EQ(quests.GetQuest("el_1_kill")->QuestStatus, QuestStatus::InProgress) << "all of it begins anew";
    // Back in the first window nothing may be paid a second time, though a new purchase exists.
    Go(-5);
    EXPECT_EQ(Owned("gem"), now);
}

// A buyer has the pass for at least three days.
TEST_F(EventPassTest, APassIsNotSoldNearItsEnd) {
    EXPECT_TRUE(elite.IsOnSale("elite_1"));
    // Moves to the moment when 2.9 days are left. With 20 days remaining, that is a jump of 17.1
    // days. The window is still open, but the sale is not.
    Go(static_cast<double>(elite.GetPlayerRemainingSeconds("elite_1")) / 86'400 - 2.9);
    EXPECT_GT(elite.GetPlayerRemainingSeconds("elite_1"), 0);
    EXPECT_FALSE(elite.IsOnSale("elite_1"));
}

TEST_F(EventPassTest, WhatIsDoneAfterTheEndCountsNoMore) {
    week.ActivateEvent("first_week");
    Go(1);
    EXPECT_NE(quests.GetQuest("nb_1_kill"), nullptr);
    // Eight days after the start the week is over and its quests are gone. Going back seven days
    // must bring them back.
    Go(7);
    EXPECT_TRUE(quests.GetAllQuestsType(QuestProviderType::NewbieEvent).empty());
    Go(-7);
    EXPECT_NE(quests.GetQuest("nb_1_kill"), nullptr) << "the date was wrong";
}

TEST_F(EventPassTest, AWrongDateForAMomentChangesNothing) {
    week.ActivateEvent("first_week");
    elite.Purchase("elite_1");
    Go(1);
    elite.AddExp("elite_1", 2500);
    Go(0);
    // This quest belongs to a chapter that the pass opened by level, so it must return together
    // with that level.
    quests.GetQuest("el_2_improve")->TaskProgress[0].Progress[0].CurrentValue = 3;
    Do("nb_1_kill");
    const auto weekLeft = week.GetPlayerRemainingSeconds("first_week");
    const auto passLeft = elite.GetPlayerRemainingSeconds("elite_1");
    // Two jumps lead past the end of the pass and two to a time before the start of the week. The
    // state is compared after each return, so a loss is reported with the jump that caused it.
    for (double days : {14, 400, -7, -3}) {
        Go(days);
        if (days > 0) { EXPECT_FALSE(elite.IsPurchased("elite_1")); }
        Go(-days);
        EXPECT_TRUE(elite.IsPassActive("elite_1")) << days;
        EXPECT_EQ(elite.GetCurrentLevel("elite_1"), 3) << days;
        ASSERT_NE(quests.GetQuest("el_2_improve"), nullptr) << days;
        EXPECT_EQ(quests.GetQuest("el_2_improve")->TaskProgress[0].Progress[0].CurrentValue, 3);
        // The remaining time may differ by a minute, but a jump must not use up or add days.
        EXPECT_NEAR(elite.GetPlayerRemainingSeconds("elite_1"), passLeft, 60) << days;
        EXPECT_NEAR(week.GetPlayerRemainingSeconds("first_week"), weekLeft, 60) << days;
        EXPECT_EQ(week.GetCurrentChapter("first_week"), 2) << days;
        EXPECT_EQ(quests.GetQuest("nb_1_kill")->QuestStatus, QuestStatus::Completed) << "its points can be claimed";
    }
}

// The first pass continues, and the other one waits for its window.
TEST_F(EventPassTest, APassBoughtAtAWrongDateIsKeptForItsWindow) {
    elite.Purchase("elite_1");
    elite.AddExp("elite_1", 2500);
    Go(30);
    // The same pass is bought again in the next window. With 1000 points it has level 2, so it can
    // be told from the first one at level 3.
    elite.Purchase("elite_1");
    elite.AddExp("elite_1", 1000);
    Go(-30);
    Go(0);
    EXPECT_EQ(elite.GetCurrentLevel("elite_1"), 3);
    EXPECT_NE(quests.GetQuest("el_3_kits"), nullptr);
    Go(30);
    Go(0);
    EXPECT_EQ(elite.GetCurrentLevel("elite_1"), 2);
    EXPECT_TRUE(elite.IsPassActive("elite_1"));
}

// The week is started at a date 30 days ahead, then the clock is corrected. It must run for seven
// days from the correction: still active after 6.9 and over after 7.1.
TEST_F(EventPassTest, AWeekThatBeganAtAWrongDateIsNoLonger) {
    Go(30);
    week.ActivateEvent("first_week");
    Go(-30);
    Go(6.9);
    EXPECT_TRUE(week.IsEventActive("first_week"));
    Go(0.2);
    EXPECT_FALSE(week.IsEventActive("first_week"));
    // Now 31.1 days after the correction, the clock has reached the date of the first activation
    // again, and that must not revive the week.
    Go(24);
    EXPECT_FALSE(week.IsEventActive("first_week"));
}

TEST_F(EventPassTest, AClockThatIsSetBackLeavesThePass) {
    elite.Purchase("elite_1");
    Go(0);
    elite.AddExp("elite_1", 2500);
    Go(-30);
    EXPECT_TRUE(elite.IsPassActive("elite_1"));
    // 180 days back in two steps, then forward to the date of the purchase, where level 3 and its
    // chapter must be found again.
    Go(-150); // before the first window
    Go(180);
    EXPECT_TRUE(elite.IsPassActive("elite_1"));
    EXPECT_EQ(elite.GetCurrentLevel("elite_1"), 3);
    EXPECT_NE(quests.GetQuest("el_3_kits"), nullptr);
}

// A purchase may be completed by the store after the window has closed.
TEST_F(EventPassTest, APassThatIsPaidBetweenTwoWindowsIsForTheNext) {
    // Windows of 10 days every 30 days: the first is open from the 1st to the 11th of March, the
    // second from the 31st.
    project.Resolve<EventTimelineBlueprint>().DeserializeFromCsv(
        "Id,StartDateUtc,EndDateUtc,DurationSeconds,RecurringSeconds\n"
        "elite_1,2026-03-01,2099-12-31,864000,2592000\n");
    elite.Purchase("elite_1"); // on the 20th; the next window starts on the 31st
    Go(0);
    EXPECT_FALSE(elite.IsPassActive("elite_1"));
    // Twelve days after the 20th of March is the 1st of April, inside the second window, so the
    // waiting purchase takes effect.
    Go(12);
    EXPECT_TRUE(elite.IsPassActive("elite_1"));
    EXPECT_NE(quests.GetQuest("el_1_kill"), nullptr);
}

} // namespace
} // namespace Game
