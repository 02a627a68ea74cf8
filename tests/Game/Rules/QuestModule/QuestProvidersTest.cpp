// Saved quests with changed tables, and progress from tracking signals.

#include "Game/Rules/QuestModule/QuestProviders.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Foundation/ToolsCollection/Economy.h"
#include "Game/Rules/QuestModule/TrackingQuestServices.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// Loads small quest tables from CSV text, keeps progress in one shared journal and compares it,
// printed as text, after changed tables or fired signals. Begin replaces the table and its
// provider but keeps the QuestManager, so a second call acts like a later session with other
// tables. Signals reach the quests through TrackingQuestServices: its OnDataInitialized comes
// before the first signal, and Flush applies what has been fired. The tests of side, daily and
// battle pass quests build their own tables and managers beside these.
struct QuestProvidersTest : Economy {
    QuestProvidersTest() {
        DeclareQuestSignals(container.Signals());
        quests.Data = std::make_shared<QuestJournal>();
        tracking.Data = std::make_shared<TrackingQuestData>();
    }
    // Each task requires three of its name.
    void Begin(std::initializer_list<const char*> tasks) {
        std::string text =
            "Id,QuestIndex,QuestType,TaskId,RequirementId,RequirementValue,RequirementType,TrackingType\n";
        // Pointers are compared here, which singles out the first element. Its row alone carries
        // the quest's id, index and type; a row with these cells empty continues the same quest.
        // Wolf and Bat give "walk,0,Main,Wolf,Wolf,3,kill_enemy,InQuest" and
        // ",,,Bat,Bat,3,kill_enemy,InQuest".
        for (const char* task : tasks)
            text += Format("{0},{1},{1},3,kill_enemy,InQuest\n", task == *tasks.begin() ? "walk,0,Main" : ",,", task);
        table = std::make_unique<MainQuestBlueprint>();
        table->DeserializeFromCsv(text);
        provider = std::make_unique<MainQuestProvider>(quests, *table);
        provider->OnDataInitialized();
    }
    // Prints the tasks in their stored order. The quest "walk" must exist, and each task needs a
    // progress entry, since at(0) throws on an empty list.
    std::string Tasks() {
        std::string text;
        for (const TaskLog& task : quests.GetQuest("walk")->TaskProgress)
            text += Format("{0} {1} {2}, ", task.TaskId, task.Progress.at(0).CurrentValue, EnumText(task.TaskStatus));
        return text;
    }
    // Advances by the interval after which progress is applied.
    void Flush() {
        // Time has to move first: a LateTick that follows another without it leaves the waiting
        // signals where they are.
        loop.Update(0.11f);
        tracking.LateTick();
    }

    // The order of these members matters: tracking is built from quests and providers.
    QuestManager quests{container.Signals(), Start(), nullptr};
    QuestProviderServices providers{container.Signals(), {}};
    TrackingQuestServices tracking{container.Signals(), quests, providers};
    std::unique_ptr<MainQuestBlueprint> table;
    std::unique_ptr<MainQuestProvider> provider;
    Loop loop;
};

} // namespace

TEST_F(QuestProvidersTest, SavedQuestsFitTheTablesOfToday) {
    Begin({"Wolf", "Bat"});
    EXPECT_EQ(Tasks(), "Wolf 0 InProgress, Bat 0 NotStarted, ");
    quests.GetQuest("walk")->TaskProgress[0].Progress[0].CurrentValue = 2;
    // Saved progress follows the task's id, not its position: Wolf moves from first to second and
    // keeps its 2. The new Owl before it does not take over from the task in progress.
    Begin({"Owl", "Wolf", "Bat"});
    EXPECT_EQ(Tasks(), "Owl 0 NotStarted, Wolf 2 InProgress, Bat 0 NotStarted, ");
    Begin({"Bat"});
    EXPECT_EQ(Tasks(), "Bat 0 InProgress, ") << "what he was at is gone, and he goes on";

    auto gone = std::make_shared<QuestLog>();
    gone->QuestId = "gone";
    // No table row has this id. The log capture below starts before Begin, because the message is
    // written while the provider compares journal and table.
    quests.Data->Quests.emplace("gone", gone);
    Log::Capture log;
    Begin({"Bat"});
    EXPECT_EQ(quests.GetQuest("gone"), nullptr);
    EXPECT_TRUE(log.Contains("[Main] Dropped saved quest 'gone'"));

    const QuestManager::Quest archived = quests.GetQuest("walk"); // of a season that has ended
    quests.Archive("spring", {archived});
    archived->BaseQuestRecord = nullptr; // as after a restart
    Begin({"Bat"});
    quests.Restore("spring");
    // Pointers are compared, so Restore has to bring back the very object that was archived.
    EXPECT_EQ(quests.GetQuest("walk"), archived);

    table = std::make_unique<MainQuestBlueprint>(); // as if the table could not be read
    // A table without rows must not be read as "all quests were removed", or one failed load would
    // wipe the journal. "gone" above was missing from a table that did have rows.
    MainQuestProvider(quests, *table).OnDataInitialized();
    EXPECT_NE(quests.GetQuest("walk"), nullptr);
}

TEST_F(QuestProvidersTest, ManyDeedsOfOneFrameAreSpread) {
    Begin({"Wolf", "Bat"});
    tracking.OnDataInitialized();
    // One pass applies 20 signals in the order of firing: the 19 Owls, which no task wants, and
    // the first Wolf. The other two Wolves wait for the next pass. The cached total under the
    // empty id counts all 22 at once.
    for (int i = 0; i < 19; ++i) container.Signals().Fire(TrackingQuestSignal{"kill_enemy", {"Owl"}, 1});
    for (int i = 0; i < 3; ++i) container.Signals().Fire(TrackingQuestSignal{"kill_enemy", {"Wolf"}, 1});
    EXPECT_EQ(tracking.Data->TrackingCached["kill_enemy"][""], 22) << "the totals are never late";
    Flush();
    EXPECT_EQ(Tasks(), "Wolf 1 InProgress, Bat 0 NotStarted, ");
    tracking.LateTick();
    EXPECT_EQ(Tasks(), "Wolf 1 InProgress, Bat 0 NotStarted, ") << "too early";
    Flush();
    EXPECT_EQ(Tasks(), "Wolf 3 Completed, Bat 0 InProgress, ");
    // A negative amount is applied like any other: Bat goes from 0 to -1, and a value below zero
    // fails the task.
    container.Signals().Fire(TrackingQuestSignal{"kill_enemy", {"Bat"}, -1});
    Flush();
    EXPECT_EQ(Tasks(), "Wolf 3 Completed, Bat -1 Failed, ");
    // The second signal already brings the sum to 2147483648, one more than an int can hold. The
    // total has to stop at the maximum instead of wrapping to a negative number.
    for (int i = 0; i < 3; ++i) container.Signals().Fire(TrackingQuestSignal{"earn_currency", {"gold"}, 1 << 30});
    EXPECT_EQ(tracking.Data->TrackingCached["earn_currency"]["gold"], std::numeric_limits<int>::max());
}

TEST_F(QuestProvidersTest, AConditionCountsOnlyWhatIsDoneAfterAnotherQuest) {
    table = std::make_unique<MainQuestBlueprint>();
    table->DeserializeFromCsv("Id,QuestIndex,QuestType,TaskId,RequirementId,RequirementValue,RequirementType,"
                              "TrackingType,RequirementConditionId,RequirementConditionData\n"
                              "first,0,Main,first,Wolf,2,kill_enemy,InQuest,,\n"
                              "walk,1,Main,second,Wolf,2,kill_enemy,InQuest,check_quest_done,first\n");
    provider = std::make_unique<MainQuestProvider>(quests, *table);
    provider->OnDataInitialized();
    tracking.OnDataInitialized();
    // The first two kills belong to "first", which needs 2. The second one completes it but is not
    // counted again for "walk", although the condition is met from then on; only the third kill
    // gives "walk" its 1.
    for (const char* expected : {"second 0 InProgress, ", "second 0 InProgress, ", "second 1 InProgress, "}) {
        container.Signals().Fire(TrackingQuestSignal{"kill_enemy", {"Wolf"}, 1});
        Flush();
        EXPECT_EQ(Tasks(), expected);
    }
}

// A side quest with two tasks; each shows a dialogue.
TEST_F(QuestProvidersTest, TheWorldFollowsAFavour) {
    // Collects the shown texts in order. Type must equal the QuestContextType cell of the rows it
    // handles.
    struct Dialog final : ActionHandler<std::string> {
        std::string_view Type() const override { return "Say"; }
        Task<> ProcessInternal(std::string text) override {
            Said += text;
            return {};
        }
        std::string Said;
    };
    SideQuestBlueprint favours;
    // The second row has no task id, so its context belongs to "bring". No handler is registered
    // for "Unknown", and the dialogue must go on regardless.
    favours.DeserializeFromCsv("Id,QuestIndex,QuestType,TaskId,RequirementId,RequirementValue,RequirementType,"
                               "TrackingType,TaskState,QuestContextType,QuestContextData\n"
                               "oven,0,Side,bring,,1,provide_assets,InQuest,InProgress,Say,Hello! \n"
                               ",,,,,,,,,Unknown,x\n"
                               ",,,light,,1,complete_dialog,InQuest,NotStarted,Say,Thanks!\n");
    auto dialog = std::make_shared<Dialog>();
    auto side =
        std::make_shared<SideQuestProvider>(quests, favours, std::vector<std::shared_ptr<IActionHandle>>{dialog});
    QuestProviderServices services(container.Signals(), {side});
    // Uses the services that know the side provider; the fixture's own have an empty list.
    TrackingQuestServices counts(container.Signals(), quests, services);
    counts.Data = std::make_shared<TrackingQuestData>();
    counts.OnDataInitialized();
    services.StartQuest(QuestProviderType::Side, "oven");
    EXPECT_EQ(dialog->Said, "Hello! ");
    container.Signals().Fire(TrackingQuestSignal{"provide_assets", {""}, 1});
    // The first pass needs no waiting time. It completes "bring", and "light" starts and says its
    // line.
    counts.LateTick();
    EXPECT_EQ(dialog->Said, "Hello! Thanks!");
    side->OnDataInitialized();
    EXPECT_EQ(quests.GetQuest("oven"), nullptr) << "unfinished side quests are cleared";

    services.StartQuest(QuestProviderType::Side, "oven");
    // The tasks are completed directly, so the quest is finished but nobody has claimed it.
    // Loading again must keep such a quest, unlike the unfinished one above.
    for (TaskLog& task : quests.GetQuest("oven")->TaskProgress)
        quests.UpdateTaskStatus(quests.GetQuest("oven"), task, QuestStatus::Completed);
    side->OnDataInitialized();
    EXPECT_TRUE(quests.CheckCompleteNotReceivingRewardQuest("oven")) << "its reward is unclaimed";
}

TEST_F(QuestProvidersTest, ErrandsComeWithTime) {
    DailyQuestBlueprint errands;
    errands.DeserializeFromCsv("Id,QuestIndex,TaskId,RequirementValue,RequirementType,TrackingType\n"
                               "a,0,a,1,x,InQuest\nb,1,b,1,x,InQuest\nc,2,c,1,x,InQuest\nfar,8,d,1,x,InQuest\n");
    Begin({"Wolf"}); // the first main quest
    QuestConfig config;
    // A quest is due each hour up to three at a time, but the very first fill gives only two.
    config.MaximumDailyQuestCount = 3;
    config.FirstTimeDailyQuest = 2;
    config.TimeToSpawnDailyQuest = 3600;
    DailyQuestManager held(config);
    held.Data = std::make_shared<DailyQuestData>();
    DailyQuestProvider daily(quests, errands, held, config, container.Signals());
    auto count = [&] { return held.GetListQuestIds().size(); };
    DateTime now(DateTime::Parse("2026-05-01T12:00:00")->Ticks, DateKind::Local);
    Clock::Set(now);

    daily.CheckFillQuestInterval();
    EXPECT_EQ(count(), 2u) << "the first day";
    EXPECT_EQ(quests.GetAllQuestsType(QuestProviderType::Daily).size(), 2u);
    held.RemoveQuest(held.GetListQuestIds()[0]);
    // One second short of the hour, so the removed quest is not replaced yet.
    Clock::Set(now + TimeSpan::Seconds(3599));
    daily.CheckFillQuestInterval();
    EXPECT_EQ(count(), 1u);
    // 9000 / 3600 = 2.5, which is two whole periods: 1 held + 2 new = 3.
    Clock::Set(now + TimeSpan::Seconds(9000));
    daily.CheckFillQuestInterval();
    EXPECT_EQ(count(), 3u) << "two hours and a half";
    EXPECT_EQ(std::ranges::count(held.GetListQuestIds(), "far"), 0) << "he can't get there yet";
    // Even a forced fill keeps to the maximum of three.
    daily.ForceFillQuest(1);
    EXPECT_EQ(count(), 3u);
    // The clock is shared by all tests, so a time left set here would leak into the next one.
    Clock::Reset();
}

TEST_F(QuestProvidersTest, CountdownsSayWhenTheNextQuestComes) {
    Clock::Set({2026, 5, 1, 8, 0, 0, DateKind::Utc});
    QuestConfig config;
    config.MaximumDailyQuestCount = 3;
    config.TimeToSpawnDailyQuest = 14400;
    config.TimeToSpawnBattlePass = 86400;
    BattlePassQuestBlueprint chapters;
    BattlePassManager pass(config, chapters);
    pass.Data = std::make_shared<BattlePassData>();
    // 90061 s is 1 day, 1 hour, 1 minute and 1 second; the second is left out. A month counts as
    // 30 days, so 40 days are 1M 10d. Time that has run out shows as zero, not as a negative
    // number.
    struct {
        double Left;
        const char* Text;
    } cases[] = {{90061, "1d 1h 1m"}, {40 * 86400 + 5 * 3600, "1M 10d 5h"}, {59, "00:00:59"}, {-5, "00:00:00"}};
    for (auto& one : cases) {
        // Starts the cycle so that it ends Left seconds from now: for 59 it began 86341 s ago.
        pass.ResetForNewCycle(Clock::UtcNow() + TimeSpan::Seconds(one.Left - config.TimeToSpawnBattlePass));
        EXPECT_EQ(pass.GetTimeSpawnToSpawnNewQuest(), one.Text);
    }
    DailyQuestManager daily(config);
    daily.Data = std::make_shared<DailyQuestData>();
    // 10900 of the 14400 seconds have passed, which leaves 3500 s = 58 min 20 s.
    daily.SaveSpawnTime(Clock::Now() - TimeSpan::Seconds(config.TimeToSpawnDailyQuest - 3500));
    daily.SaveSpawnTime(Clock::Now() - TimeSpan::Days(9)); // never moves backwards
    EXPECT_EQ(daily.GetTimeSpawnToSpawnNewQuest(), "00:58:20");
    while (daily.CanFillNewQuest()) daily.AddQuest("quest");
    // The loop adds the same id three times, and each one takes a place of its own.
    EXPECT_EQ(daily.GetRemainQuest(), "3/3");
    daily.RemoveQuest("quest");
    EXPECT_TRUE(daily.CanFillNewQuest());
    Clock::Reset();
}

} // namespace Game
