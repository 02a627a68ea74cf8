// What becomes of saved quests when the game comes with other tables, and how deeds reach them.

#include "Game/QuestModule/QuestProviders.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Foundation/ToolsCollection/Economy.h"
#include "Game/QuestModule/TrackingQuestServices.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// Builds small quest tables as text and hands them to a new provider, while the QuestManager and
// its journal stay the same, as they do when a saved game meets new tables. Tasks writes the
// progress of the quest "walk" as one line for comparison. Deeds are fired as signals, gathered by
// TrackingQuestServices and passed to the quests when Flush moves time on.
struct QuestProvidersTest : Economy {
    QuestProvidersTest() {
        DeclareQuestSignals(container.Signals());
        quests.Data = std::make_shared<QuestJournal>();
        tracking.Data = std::make_shared<TrackingQuestData>();
    }
    // Each task asks for three of what it is called after.
    void Begin(std::initializer_list<const char*> tasks) {
        std::string text =
            "Id,QuestIndex,QuestType,TaskId,RequirementId,RequirementValue,RequirementType,TrackingType\n";
        // The first row also carries the quest's own cells, and the later ones leave them empty to
        // continue that quest. The comparison is between pointers, so name a task once in a list.
        for (const char* task : tasks)
            text += Format("{0},{1},{1},3,kill_enemy,InQuest\n", task == *tasks.begin() ? "walk,0,Main" : ",,", task);
        table = std::make_unique<MainQuestBlueprint>();
        table->DeserializeFromCsv(text);
        // Can be called again within a test: the provider is new, the saved quests are not.
        // OnDataInitialized then fits them to the table.
        provider = std::make_unique<MainQuestProvider>(quests, *table);
        provider->OnDataInitialized();
    }
    std::string Tasks() {
        std::string text;
        for (const TaskLog& task : quests.GetQuest("walk")->TaskProgress)
            text += Format("{0} {1} {2}, ", task.TaskId, task.Progress.at(0).CurrentValue, EnumText(task.TaskStatus));
        return text;
    }
    // One tenth of a second later.
    void Flush() {
        // Time has to move before the tick, since LateTick alone passes nothing on while the
        // interval lasts.
        loop.Update(0.11f);
        tracking.LateTick();
    }

    // The tracking service is given this object, so quests must stay declared before it.
    QuestManager quests{container.Signals(), Start(), nullptr};
    TrackingQuestServices tracking{container.Signals(), quests};
    std::unique_ptr<MainQuestBlueprint> table;
    std::unique_ptr<MainQuestProvider> provider;
    Loop loop;
};

} // namespace

TEST_F(QuestProvidersTest, SavedQuestsFitTheTablesOfToday) {
    Begin({"Wolf", "Bat"});
    EXPECT_EQ(Tasks(), "Wolf 0 InProgress, Bat 0 NotStarted, ");
    quests.GetQuest("walk")->TaskProgress[0].Progress[0].CurrentValue = 2;
    // Owl is new and stands first, yet Wolf keeps its 2 and remains the task in progress.
    Begin({"Owl", "Wolf", "Bat"});
    EXPECT_EQ(Tasks(), "Owl 0 NotStarted, Wolf 2 InProgress, Bat 0 NotStarted, ");
    Begin({"Bat"});
    EXPECT_EQ(Tasks(), "Bat 0 InProgress, ") << "what he was at is gone, and he goes on";

    // A quest that has no row in the table must leave the journal and be named in the log.
    auto gone = std::make_shared<QuestLog>();
    gone->QuestId = "gone";
    quests.Data->Quests.emplace("gone", gone);
    Log::Capture log;
    Begin({"Bat"});
    EXPECT_EQ(quests.GetQuest("gone"), nullptr);
    EXPECT_TRUE(log.Contains("[Main] Dropped saved quest 'gone'"));
}

TEST_F(QuestProvidersTest, ManyDeedsOfOneFrameAreSpread) {
    Begin({"Wolf", "Bat"});
    tracking.OnDataInitialized();
    // 22 deeds are waiting, and the first flush handles 20 of them: 19 for Owl, which no task asks
    // for, and one for Wolf. The remaining two bring Wolf to 3, and Bat begins.
    for (int i = 0; i < 19; ++i) container.Signals().Fire(TrackingQuestSignal{"kill_enemy", {"Owl"}, 1});
    for (int i = 0; i < 3; ++i) container.Signals().Fire(TrackingQuestSignal{"kill_enemy", {"Wolf"}, 1});
    EXPECT_EQ(tracking.Data->TrackingCached["kill_enemy"][""], 22) << "the totals are never late";
    Flush();
    EXPECT_EQ(Tasks(), "Wolf 1 InProgress, Bat 0 NotStarted, ");
    tracking.LateTick();
    EXPECT_EQ(Tasks(), "Wolf 1 InProgress, Bat 0 NotStarted, ") << "too early";
    Flush();
    EXPECT_EQ(Tasks(), "Wolf 3 Completed, Bat 0 InProgress, ");
    // A negative amount takes the value below zero, which fails the task.
    container.Signals().Fire(TrackingQuestSignal{"kill_enemy", {"Bat"}, -1});
    Flush();
    EXPECT_EQ(Tasks(), "Wolf 3 Completed, Bat -1 Failed, ");
}

} // namespace Game
