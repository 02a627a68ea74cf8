// What is done today is paid once, and makes room for something else.

#include "Game/UIFeatures/DailyAndBattlePass/DailyAndBattlePassScreen.h"

#include "Game/GameBusiness/Shop/ShopManager.h"
#include "Game/InventoryModule/UIs/InventoryScreen.h"
#include "Game/QuestModule/Manager/QuestManager.h"
#include "Game/QuestModule/Manager/SpawnedQuests.h"
#include "Game/UIFeatures/ClaimReward/RewardService.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

struct DailyQuestsTest : GameScreensTest {
    DailyQuestsTest() {
        InstallInventoryScreens(project);
        InstallShop(project);
        InstallClaimReward(project);
        InstallDailyAndBattlePass(project);
        Start();
    }
};

TEST_F(DailyQuestsTest, AnErrandIsPaidOnce) {
    auto& quests = project.Resolve<QuestManager>();
    auto& today = project.Resolve<DailyQuestManager>();
    Frames(120); // they are handed out by and by
    const size_t before = today.GetListQuestIds().size();
    ASSERT_GT(before, 0u);
    const auto quest = quests.GetQuest(today.GetListQuestIds().front());
    quests.SetQuestStatus(quest, QuestStatus::Completed);
    const QuestRewardRecord reward = quest->BaseQuestRecord->QuestRewardRecords.front();
    const int had = Owned(reward.QuestRewardId);

    Open<DailyAndBattlePassScreenPresenter>();
    Press("btnClaim");
    Press("btnClaim"); // too late
    Frames(60);
    EXPECT_EQ(Owned(reward.QuestRewardId), had + reward.QuestRewardValue);
    EXPECT_EQ(today.GetListQuestIds().size(), before - 1);
    EXPECT_EQ(quests.GetQuest(quest->QuestId), nullptr);
}

} // namespace
} // namespace Game
