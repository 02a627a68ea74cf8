// Main quests from the first defeated enemy to the reward, and the quest tracker that shows them.

#include "Game/Play/Main/QuestPanel.h"

#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Screens/ClaimReward/RewardPopups.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

namespace Deed = StaticValue::RequirementQuestStaticValue;

struct QuestPanelTest : SeenWorldsTest {
    QuestPanelTest() {
        panel->SetView(*screen.GetInChildren<QuestManagerItemView>(true));
        panel->Show();
    }
    // The panel goes first, because the view it was given is part of the screen destroyed after
    // it.
    ~QuestPanelTest() override { panel.reset(), screen.Destroy(); }

    // Fires one signal for each unit instead of one with the whole count, as separate deeds would,
    // then lets the quests and the panel catch up.
    void Do(const std::string& deed, const std::string& what, int count = 1) {
        while (count-- > 0) Get<SignalBus>().Fire(TrackingQuestSignal{deed, {what}, 1});
        Frames(60);
    }
    // A quest that the manager no longer holds counts as rewarded. A misspelled id gives the same
    // answer, so this result alone doesn't prove that the quest existed.
    QuestStatus Status(const std::string& quest) {
        auto log = Get<QuestManager>().GetQuest(quest);
        return log ? log->QuestStatus : QuestStatus::Rewarded;
    }
    // Needs a quest that the manager still holds, since the result isn't checked. Use Status for
    // one that may be gone.
    int Progress(const std::string& quest, int task) {
        return Get<QuestManager>().GetQuest(quest)->TaskProgress.at(task).Progress.at(0).CurrentValue;
    }
    int Gold() { return Get<WalletManager>().Get("gold")->Get(); }
    // Counts by blueprint, since each stored item has its own id.
    int Daggers() {
        int count = 0;
        for (const auto& [id, item] : Get<InventoryManager>().GetStorageItems())
            count += item->BlueprintId == "W_Dagger";
        return count;
    }
    const QuestItemView& Row() { return *panel->View->questItemView; }
    bool HasGift() { return Row().btnClaimReward->Owner().IsActive(); }

    Object& screen = Instantiate("MainScreenView", nullptr);
    std::shared_ptr<QuestManagerItemPresenter> panel = Get<Container>().Create<QuestManagerItemPresenter>();
};

} // namespace

TEST_F(QuestPanelTest, FiveFelledPuddlesArePaidOnce) {
    AddHero({50, 0, 0});
    EXPECT_EQ(Row().txtProgress->Value, "0/5");
    for (int felled = 0; felled < 5; ++felled) {
        // Checked before each kill, so a gift that appears after the fourth would be noticed.
        EXPECT_FALSE(HasGift());
        Entity slime = AddEnemy("Slime");
        World().Add(slime, PoiOwnerComponent{slime}); // only spawned enemies count
        Frames(4);
        // Setting the health to zero lets the game's own systems handle the death. The progress
        // has to come from them, not from a signal fired by the test.
        World().Edit<StatHashMap>(slime).SetStatValue(StatName::Health, 0);
        ASSERT_TRUE(Comes([&] { return Progress("main_1", 0) == felled + 1; }));
    }
    EXPECT_EQ(Row().txtProgress->Value, "5/5");
    EXPECT_EQ(Status("main_1"), QuestStatus::Completed);
    ASSERT_TRUE(HasGift());

    const int gold = Gold(), daggers = Daggers();
    // The second press must pay nothing: after both, gold is 50 above the start and one dagger has
    // been added. No frame passes between them, so a hidden button can't be what prevents it.
    for (int taps : {1, 2}) {
        Row().btnClaimReward->Press();
        EXPECT_EQ(Gold(), gold + 50) << "after " << taps;
        EXPECT_EQ(Daggers(), daggers + 1);
    }
    EXPECT_EQ(Status("main_1"), QuestStatus::Rewarded);
    EXPECT_FALSE(HasGift());
    EXPECT_EQ(Row().txtProgress->Value, "0/1") << "the next quest";
    auto isShown = [&] {
        return dynamic_cast<ClaimRewardPopupPresenter*>(Get<ScreenManager>().CurrentActiveScreen.Get().get());
    };
    EXPECT_TRUE(Comes(isShown, 1)) << "the dagger can be looked at";
    Get<ScreenManager>().CloseAllScreen<>();
}

TEST_F(QuestPanelTest, TasksFollowEachOther) {
    // Two wolves before their turn. They must be forgotten rather than saved up for the task.
    Do(Deed::KillEnemy, "Wolf", 2);
    EXPECT_EQ(Progress("main_2", 1), 0) << "that task has not begun";
    Do(Deed::EquipInventoryItem, "W_Dagger");
    Do(Deed::EnterPlace, "1");
    Do(Deed::KillEnemy, "Wolf", 3);
    EXPECT_EQ(Status("main_2"), QuestStatus::Completed);
    EXPECT_EQ(Progress("main_3", 0), 0) << "the way home begins in the wood";
    // Five wolves have been reported by now, yet this quest starts from zero and gets its first
    // with the kill at the end of the test.
    EXPECT_EQ(Progress("main_4", 0), 0) << "wolves of earlier quests don't count";

    // A task that counts all-time progress may be done before its turn.
    Do(Deed::BuildTownCenter, "Center");
    // The town center is built, but the quest still lacks its way home. Entering the place earlier
    // didn't count, so it has to be done again now.
    EXPECT_EQ(Status("main_3"), QuestStatus::InProgress);
    Do(Deed::EnterPlace, "1");
    EXPECT_EQ(Status("main_3"), QuestStatus::Completed);
    Do(Deed::KillEnemy, "Wolf", 1);
    EXPECT_EQ(Progress("main_4", 0), 1);
}

TEST_F(QuestPanelTest, TheArrowToTheTargetEndsWithTheTask) {
    AddHero({50, 0, 0});
    auto& tracking = Get<WorldMapRuntimeManager>();
    auto isTracked = [&] { return tracking.HasTrackPoint(WorldMapRuntimeManager::LinkTarget); };
    Row().btnGotoQuest->Press();
    tracking.AddTrackingPoint(World(), {WorldMapRuntimeManager::LinkTarget, {}}); // as the link does with a region
    // Four of the five puddles leave the task open and the arrow in place. The fifth ends the
    // task, and the arrow with it.
    Do(Deed::KillEnemy, "Slime", 4);
    EXPECT_TRUE(isTracked());
    Do(Deed::KillEnemy, "Slime");
    EXPECT_FALSE(isTracked());
    tracking.AddTrackingPoint(World(), {"Lamp_2", {}}); // chosen on the map
    // Goes on with the quests while the player's own mark is set. That mark has another id than
    // the link's target and has to survive.
    Do(Deed::EquipInventoryItem, "W_Dagger");
    EXPECT_TRUE(tracking.HasTrackPoint("Lamp_2"));
}

TEST_F(QuestPanelTest, AnEmptyGiftIsACheckMark) {
    MainQuestTaskRecord task;
    task.Description = "quest_main_1";
    MainQuestRecord row;
    auto quest = std::make_shared<QuestLog>();
    quest->QuestStatus = QuestStatus::Completed;
    // The quest refers to the task and the row by plain pointers, so both locals have to live as
    // long as the presenter uses them.
    quest->TaskProgress = {{.TaskStatus = QuestStatus::Completed, .TaskRecord = &task}};
    quest->BaseQuestRecord = &row;
    QuestItemPresenter item(Get<const MiscParam>());
    // Takes over the row of the panel, so that Row() shows what this presenter has drawn.
    item.SetView(*panel->View->questItemView);
    item.Show({quest});
    EXPECT_EQ(Row().imgReward->Sprite, "check");
    row.QuestRewardRecords.push_back({"gold", "Currency", 5});
    // Shows the same quest a second time. The rewards must be read anew, or the check mark would
    // remain.
    item.Show({quest});
    EXPECT_EQ(Row().imgReward->Sprite, "gift");
}

TEST_F(QuestPanelTest, TheArrowLeadsToTheTask) {
    std::string link;
    // Declared after the text that its handler writes to, and therefore destroyed before it.
    Subscription heard =
        Get<SignalBus>().Subscribe<DeepLinkSignal>([&](const DeepLinkSignal& signal) { link = signal.DeeplinkUri; });
    Row().btnGotoQuest->Press();
    EXPECT_EQ(link, "to_slime");
    Do(Deed::KillEnemy, "Slime", 5);
    // With the fifth kill there is nothing left to lead to, and the button gives way to the gift.
    EXPECT_FALSE(Row().btnGotoQuest->Owner().IsActive()) << "a gift lies there";
}

} // namespace Game
