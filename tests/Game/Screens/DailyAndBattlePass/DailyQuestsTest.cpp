// A daily quest is rewarded once, and makes room for another one.

#include "Game/Screens/DailyAndBattlePass/DailyAndBattlePassScreen.h"

#include "Engine/UI/EventSystem.h"
#include "Game/Data/Blueprints/Quests.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/QuestModule/Manager/SpawnedQuests.h"
#include "Game/Rules/QuestModule/QuestProviders.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Screens/ClaimReward/RewardService.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

// Everything is installed before Start, and each test then gets its services from the running
// project.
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
    Frames(120); // quests are handed out over time
    const size_t before = today.GetListQuestIds().size();
    ASSERT_GT(before, 0u);
    const auto quest = quests.GetQuest(today.GetListQuestIds().front());
    quests.SetQuestStatus(quest, QuestStatus::Completed);
    // This is a copy, because claiming removes the quest and the amount is still needed for the
    // comparison afterwards.
    const QuestRewardRecord reward = quest->BaseQuestRecord->QuestRewardRecords.front();
    const int had = Owned(reward.QuestRewardId);

    Open<DailyAndBattlePassScreenPresenter>();
    Press("btnClaim");
    Press("btnClaim"); // too late
    Frames(60);
    EXPECT_EQ(Owned(reward.QuestRewardId), had + reward.QuestRewardValue);
    // Exactly one quest is gone: the second press took no other quest, and no replacement has come
    // within these 60 frames.
    EXPECT_EQ(today.GetListQuestIds().size(), before - 1);
    EXPECT_EQ(quests.GetQuest(quest->QuestId), nullptr);
}

// A refill that is bought adds a quest: nothing is sold while the list is full.
TEST_F(DailyQuestsTest, ARefillIsSoldOnlyWhileThereIsRoom) {
    auto& today = project.Resolve<DailyQuestManager>();
    auto& provider = project.Resolve<DailyQuestProvider>();
    auto& screens = project.Resolve<ScreenManager>();
    // The id is copied before anything is removed, since the list it comes from changes. The quest
    // has to leave both managers, as each keeps its own record.
    auto removeOne = [&] {
        const std::string id = today.GetListQuestIds().front();
        project.Resolve<QuestManager>().RemoveQuest(id);
        today.RemoveQuest(id);
    };
    auto open = [&] {
        // The popup reports how many quests were bought, and the callback hands out that many.
        // Without it gems would be spent and the list would stay short.
        OpenQuestRefill(screens, [&](int bought) { provider.ForceFillQuest(bought); });
        Frames(30);
    };
    Frames(120);
    provider.ForceFillQuest(5);
    ASSERT_TRUE(today.IsFullQuest());
    Own("gem", 100);
    // Three refills at 10 gems each leave 70 of 100. They also use up what one day offers, which
    // is why 3/3 further down proves that the count has started again.
    for (int i = 0; i < 3; ++i) {
        removeOne();
        open();
        Press("btnRefill");
        Frames(30);
        EXPECT_TRUE(today.IsFullQuest());
    }
    EXPECT_EQ(Owned("gem"), 70);

    Clock::Advance(86'400);
    Frames(120);
    removeOne();
    open();
    EXPECT_EQ(TextOf("txtAvailableRefill"), "3/3") << "a new day";
    // Four hours later the free quest has filled the gap while the popup is still open. The button
    // must go, or the player would pay for a quest that has no room.
    Clock::Advance(14'400);
    Frames(120);
    EXPECT_TRUE(today.IsFullQuest());
    EXPECT_FALSE(IsShown("btnRefill"));
    EXPECT_EQ(Owned("gem"), 70);
}

TEST_F(DailyQuestsTest, TheMarkFollowsWhatIsRead) {
    for (const auto& [id, record] : project.Resolve<BattlePassQuestBlueprint>())
        project.Resolve<QuestManager>().CheckToAddNewQuest(id, QuestProviderType::BattlePass, record);
    Frames(300); // until all daily quests have been handed out
    auto presenter = Open<DailyAndBattlePassScreenPresenter>();
    Frames(30);
    auto& view = *presenter->View;
    // The mark is moved by giving it another parent, so its place in the hierarchy tells which tab
    // it is at.
    auto isAtSeason = [&] { return view.HighlightObj->IsInside(*view.BattlePassHighlightParent); };
    EXPECT_FALSE(isAtSeason());
    Press("BtnBattlePass");
    EXPECT_TRUE(isAtSeason());
    // The press is checked at once and again after 60 frames, so the mark may not jump back while
    // the list settles.
    Frames(60);
    EXPECT_TRUE(isAtSeason());
    // Scrolls by a drag over several frames.
    auto push = [&](float pixels) {
        // The share is the part of the way already covered. With 800 pixels the finger starts at y
        // = 1000, is at 1100 after the first of eight steps and is lifted at 1800.
        auto touch = [&](PointerInput::EPhase phase, float share) {
            EventSystem::Current().Feed({phase, 0, {540, 1000 + pixels * share}});
            Frame();
        };
        touch(PointerInput::Down, 0);
        for (int step = 1; step <= 8; ++step) touch(PointerInput::Move, static_cast<float>(step) / 8);
        touch(PointerInput::Up, 1);
        Frames(60);
    };
    // A finger that moves down brings back the upper part of the list, where the daily quests are.
    // Three drags are meant to reach the end from wherever the list stands.
    for (int i = 0; i < 3; ++i) push(800);
    EXPECT_FALSE(isAtSeason());
    for (int i = 0; i < 3; ++i) push(-800);
    EXPECT_TRUE(isAtSeason());
}

} // namespace
} // namespace Game
