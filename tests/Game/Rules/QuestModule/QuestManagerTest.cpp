/*
 * Takes quests built from one small record through their life: accepted, completed, rewarded and
 * saved. The fixture writes each status signal into a text, so a test can compare what was
 * announced and in which order. Progress is set by hand and then handed to the manager, which
 * decides whether the task, and with it the quest, is done. Rewards go either straight to the
 * wallet or to a fake popup that records the assets and pays nothing.
 */
#include "Game/Rules/QuestModule/Manager/QuestManager.h"

#include "Engine/Data/JsonObjects.h"
#include "Foundation/ToolsCollection/Economy.h"
#include "Game/Rules/Services/IRewardService.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// Records the reward popups.
struct RewardPopup : IRewardService {
    // Shown grows with each popup until a test clears it, while Location holds the last one. The
    // callback is not called, so the tests also show that tasks and quests become rewarded without
    // it.
    Task<> ClaimAndShowPopup(TransactionResult result, std::function<void()>, bool) override {
        Location = result.Location;
        for (auto& asset : result.Assets) Shown += asset->AssetId + " ";
        return Task<>();
    }
    std::string Location, Shown;

    // Not used by quests.
    Task<> ClaimMineAndShowPopup(TransactionResult, Done, bool) override { return {}; }
    Task<> ClaimAndPlayVfx(TransactionResult, Ref<Object>) override { return {}; }
    Task<> ClaimAndPlayVfx(TransactionResult, OrderedMap<std::string, Ref<Object>>) override { return {}; }
    Task<> ShowClaimedRewardPopup(AssetList, Done, bool, std::string) override { return {}; }
    Task<> ShowPreviewPopup(AssetList, Done) override { return {}; }
    Task<> ShowConfirmExitDungeonPopup(AssetList, Done) override { return {}; }
    Task<> ShowGameModeResultPopup(const ScreenClass&, std::shared_ptr<ClaimRewardPopupModel>) override { return {}; }
};

// The manager gets a pointer to `popup`, which is therefore declared above it. Signals are
// declared and Data is given in the constructor's body, before the first quest is accepted.
struct QuestManagerTest : Economy {
    QuestManagerTest() {
        DeclareQuestSignals(container.Signals());
        quests.Data = std::make_shared<QuestJournal>();
        heard += container.Signals().Subscribe<QuestChangeStatusSignal>([this](const QuestChangeStatusSignal& change) {
            news += change.QuestLog->QuestId + ":" + StatusText(change.QuestLog->QuestStatus) + " ";
        });
        heard += container.Signals().Subscribe<TaskChangeStatusSignal>([this](const TaskChangeStatusSignal& change) {
            news += change.TaskLog->TaskId + ":" + StatusText(change.TaskLog->TaskStatus) + " ";
        });
        // A required task and two optional ones, of which one must be done; the first asks for wolves, and for bats or
        // owls.
        record.QuestType = "Hunt";
        // A is required, and one of B and C is enough: A with C completes the quest while B stays
        // open.
        record.CountTaskOption = 1;
        record.QuestRewardRecords = {{"gem", "Currency", 5}};
        for (auto id : {"A", "B", "C"}) {
            TaskRecord task;
            task.TaskId = id;
            task.TaskOption = id[0] != 'A';
            // The comparison gives 1 for A and 0 for the others. A therefore needs the wolves and
            // one of bats or owls, while B and C ask for wolves alone.
            task.CoutRequirementOption = id[0] == 'A';
            task.RewardRecords = {{std::string("gold"), "Currency", 10}};
            for (auto enemy : {"Wolf", "Bat", "Owl"}) {
                QuestRequirement requirement;
                requirement.RequirementId = enemy, requirement.RequirementType = "kill_enemy";
                requirement.RequirementValue = 2;
                requirement.RequirementOption = enemy[0] != 'W';
                if (id[0] == 'A' || enemy[0] == 'W') task.Requirements.push_back(requirement);
            }
            record.TaskRecords.push_back(task);
        }
    }
    static std::string StatusText(QuestStatus status) {
        return EnumText(TypeOf<QuestStatus>(), static_cast<int64_t>(status));
    }
    // Empties the text as it is read, so each check covers what happened since the one before.
    std::string News() { return std::exchange(news, ""); }
    QuestManager::Quest Accept(const std::string& id, QuestProviderType provider = QuestProviderType::Main) {
        return quests.CheckToAddNewQuest(id, provider, record);
    }
    // Sets the full count of 2 at once. Requirements are numbered as in the record: 0 is Wolf, and
    // for task A also 1 is Bat and 2 is Owl. Without the check after it, the new value would not
    // complete the task.
    void Kill(const QuestManager::Quest& quest, int task, int requirement) {
        quest->TaskProgress[task].Progress[requirement].CurrentValue = 2;
        quests.CheckTaskCompleted(quest, quest->TaskProgress[task]);
    }
    RewardPopup popup;
    AchievementRecord record;
    QuestManager quests{container.Signals(), Start(), &popup};
    Subscriptions heard;
    std::string news;
};

} // namespace

TEST_F(QuestManagerTest, AQuestIsDoneWhenEnoughOfItIs) {
    auto quest = Accept("hunt");
    EXPECT_EQ(News(), "hunt:NotStarted A:InProgress ");
    // Accepting an open quest again returns the same one and announces nothing.
    EXPECT_EQ(Accept("hunt"), quest);
    EXPECT_EQ(News(), "");
    Kill(quest, 0, 0);
    EXPECT_EQ(News(), "") << "one of the others is asked for too";
    Kill(quest, 0, 2);
    EXPECT_EQ(News(), "A:Completed ");
    Kill(quest, 2, 0);
    EXPECT_EQ(News(), "C:Completed hunt:Completed ");
    // The two questions differ for a quest that is completed but not yet rewarded: the first says
    // yes, the second no.
    EXPECT_TRUE(quests.IsQuestDone("hunt"));
    EXPECT_FALSE(quests.CheckQuestDone("hunt"));
    // Resets the quest in place, so the pointer from Accept sees the cleared progress.
    quests.ResetQuest("hunt");
    EXPECT_EQ(quest->TaskProgress[0].Progress[0].CurrentValue, 0);
    EXPECT_EQ(quest->QuestStatus, QuestStatus::NotStarted);
}

TEST_F(QuestManagerTest, RewardsAreClaimedTaskByTask) {
    auto quest = Accept("hunt");
    // A and B already complete the quest, and C is still counted after that. With three completed
    // tasks, the gem is held back until the last of them is claimed.
    for (int task : {0, 1, 2}) {
        Kill(quest, task, 0);
        if (task == 0) Kill(quest, 0, 1);
    }
    EXPECT_EQ(quests.ClaimRewardWithoutPopup("hunt", "nothing").size(), 0u);
    News();
    EXPECT_EQ(quests.ClaimRewardWithoutPopup("hunt", "A").size(), 1u);
    EXPECT_EQ(quests.ClaimRewardWithoutPopup("hunt", "B").size(), 1u);
    EXPECT_EQ(quests.ClaimRewardWithoutPopup("hunt", "C").size(), 2u) << "the quest's own reward comes with the last";
    EXPECT_EQ(News(), "A:Rewarded B:Rewarded C:Rewarded hunt:Rewarded ");
    // A rewarded quest leaves the open ones and is found among the rewarded. Its id can't be
    // accepted again, which is why the next parts use new ids.
    EXPECT_EQ(quests.GetQuest("hunt"), nullptr);
    EXPECT_EQ(quests.GetQuestRewarded("hunt"), quest);
    EXPECT_EQ(Accept("hunt"), nullptr);

    quest = Accept("other");
    Kill(quest, 0, 0), Kill(quest, 0, 1), Kill(quest, 1, 0), Kill(quest, 2, 0);
    News();
    quests.CheckShowPopupCallAllRewardOfTaskAndQuest(quest);
    EXPECT_EQ(popup.Shown, "gold gold gold gem ");
    EXPECT_EQ(popup.Location, "event_hunt");
    EXPECT_EQ(News(), "A:Rewarded B:Rewarded C:Rewarded other:Rewarded ");
    popup.Shown.clear();
    quests.CheckShowPopupCallAllRewardOfTaskAndQuest(quest); // the popup was closed by a tap beside it
    EXPECT_EQ(popup.Shown, "") << "nobody is paid twice";

    quest = Accept("short");
    // C stays undone: the popup shows the gold of A and B and the quest's gem, but no gold for C.
    Kill(quest, 0, 0), Kill(quest, 0, 1), Kill(quest, 1, 0);
    popup.Shown.clear();
    quests.CheckShowPopupCallAllRewardOfTaskAndQuest(quest);
    EXPECT_EQ(popup.Shown, "gold gold gem ") << "what is left undone is optional";
}

TEST_F(QuestManagerTest, WhoGaveAQuestRewardsIt) {
    std::string deeds;
    heard += container.Signals().Subscribe<TrackingQuestSignal>(
        [&](const TrackingQuestSignal& deed) { deeds += deed.RequirementType + ":" + deed.RequirementIds.at(0); });
    auto main = Accept("main"), side = Accept("side", QuestProviderType::Side);
    // Nothing is paid for a quest that isn't completed, so the gems stay at 10. After the status
    // is set, the same call adds the record's 5.
    quests.CheckToCompleteQuest("main");
    EXPECT_EQ(wallet.Get("gem")->Get(), 10);
    quests.SetQuestStatus("main", QuestStatus::Completed);
    quests.CheckToCompleteQuest("main");
    EXPECT_EQ(wallet.Get("gem")->Get(), 15);
    // A side quest is rewarded through the popup and also fires a tracking signal. The main quest
    // fired none, as `deeds` holds this one entry.
    quests.SetQuestStatus("side", QuestStatus::Completed);
    quests.CheckToCompleteQuest("side");
    EXPECT_EQ(popup.Location, "event_side");
    EXPECT_EQ(deeds, "complete_side_quest:side");
}

TEST_F(QuestManagerTest, TheJournalIsSavedInItsOrder) {
    for (auto id : {"s1", "m1", "s2", "m2", "s3"})
        Accept(id, id[0] == 's' ? QuestProviderType::Side : QuestProviderType::Main);
    quests.ClearAllSideQuest();
    record.QuestIndex = -1; // the lowest index, although it is the last in the journal
    EXPECT_EQ(quests.GetCurrentMainQuestNotFinish()->QuestId, "m1");
    // Statuses are saved as names, and no key ending in `Record` is written, so the journal keeps
    // progress without the quest's definition.
    std::string text = JsonText(*quests.Data);
    EXPECT_NE(text.find(R"("TaskStatus":"InProgress")"), text.npos);
    EXPECT_EQ(text.find("Record\""), text.npos);
    QuestJournal read = ReadJson<QuestJournal>(text);
    // Has to stop the test on failure, because the next lines use the first entry. The side quests
    // are cleared, which leaves m1 and m2 in the order they were accepted.
    ASSERT_EQ(read.Quests.size(), 2u);
    EXPECT_EQ(read.Quests.begin()->first, "m1");
    EXPECT_EQ(read.Quests.begin()->second->TaskProgress[0].Progress.size(), 3u);
}

} // namespace Game
