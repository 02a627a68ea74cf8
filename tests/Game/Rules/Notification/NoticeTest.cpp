// Notice badges: visible exactly while there is something new, whether the view or the source was created first.

#include "Engine/Services/Cloud.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/BattlePass/BattlePassCycleService.h"
#include "Game/Rules/BattlePass/BattlePassMileStoneManager.h"
#include "Game/Rules/EventPasses/EventPassProvider.h"
#include "Game/Rules/MailBoxModule/Manager/MailBoxManager.h"
#include "Game/Rules/Notification/NoticeBadgeManager.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/ThirdPartyServices/CloudCodeServices.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

// A subscriber hears the current value at once (`a0`, later `b1`) and after that only changes:
// when `first` is also set to true, nothing is added. `first.Set(false)` then gives `b0` although
// `second` still has its notice, so the latest report counts. `early` has ended by then and hears
// nothing.
TEST(Notices, ReachTheirMarks) {
    struct Source : INoticeSource {
        using INoticeSource::INoticeSource;
        void Set(bool has) {
            HasNotice = has;
            OnNoticeChanged();
        }
    } first("gift"), second("gift");
    NoticeBadgeManager badges;
    std::string heard;
    auto early = badges.Subscribe("gift", [&](bool has) { heard += has ? "a1 " : "a0 "; });
    badges.RegisterSource(first);
    badges.RegisterSource(second);
    second.Set(true);
    first.Set(true);
    auto late = badges.Subscribe("gift", [&](bool has) { heard += has ? "b1 " : "b0 "; });
    early.End();
    first.Set(false);
    EXPECT_EQ(heard, "a0 a1 b1 b0 ");
}

struct Installed : GameScreensTest {
    // The time is set before anything is installed, so that the services start on this date. The
    // 60 frames let them settle before a test looks at a badge.
    Installed() {
        Clock::Set(DateTime(2027, 1, 1, 9, 0, 0, DateKind::Utc));
        InstallEventTimeline(project);
        InstallEventPasses(project);
        InstallBattlePass(project);
        project.Bind<ICloudCodeService>().FromFactory(
            [](Container& services) { return MakeCloudCodeService(services.Resolve<ICloudFunctions>()); });
        InstallMailBox(project);
        InstallShop(project);
        InstallNotification(project);
        Start();
        Frames(60);
    }
};

struct NoticeTest : Installed {
    // Whether the template's badge is visible.
    bool IsLit(const std::string& id) {
        // The first call for an id builds its badge and later calls reuse it. The place is
        // inactive while the view is added, so that the view is not active before its icon and id
        // are set.
        auto& mark = marks[id];
        if (!mark) {
            Object& place = Object::Create(id, &*screens->CurrentOverlayRoot);
            mark = Object::Create("objIcon", &place);
            place.SetActive(false);
            auto& view = place.Add<NotificationBagItemView>();
            view.objIcon = mark;
            view.Id = id;
            place.SetActive(true);
        }
        // One frame lets a change reach the icon before it is read.
        Frame();
        return mark->IsSetActive();
    }
    // For changes that are made without a quest or shop signal, such as a new balance from Own.
    void Refresh() { project.Signals().Fire<RefreshNoticeSignal>(); }

    std::map<std::string, Ref<Object>> marks;
    // Can be resolved here because the base's constructor has already installed and started the
    // project.
    QuestManager& quests = project.Resolve<QuestManager>();
};

TEST_F(NoticeTest, WhatIsDoneIsMarkedUntilItIsTaken) {
    EXPECT_FALSE(IsLit("BattlePassGroup"));
    const auto chapter = quests.GetAllQuestsType(QuestProviderType::BattlePass).at(0);
    // One finished task is enough, and it lights the badge of the group above as well.
    quests.UpdateTaskStatus(chapter, chapter->TaskProgress[0], QuestStatus::Completed);
    EXPECT_TRUE(IsLit("BattlePassGroup"));
    EXPECT_TRUE(IsLit("dailyAndBattlepass"));
    for (TaskLog& task : chapter->TaskProgress) quests.UpdateTaskStatus(chapter, task, QuestStatus::Completed);
    // The quest itself counts as rewarded now, but its tasks are only completed, so the badge
    // stays until ClaimAllRewards has taken theirs too.
    quests.SetQuestStatus(chapter, QuestStatus::Rewarded);
    EXPECT_TRUE(IsLit("BattlePassGroup")) << "the rewards of its tasks";
    quests.ClaimAllRewards(chapter);
    EXPECT_FALSE(IsLit("BattlePassGroup"));

    EXPECT_FALSE(IsLit("MileStoneBP"));
    Own("bp_point", 90);
    Refresh();
    EXPECT_TRUE(IsLit("MileStoneBP"));
    project.Resolve<BattlePassMileStoneManager>().ClaimRewardAtProgress("spring", "spring_1");
    // More points reach the next milestone, but without the pass there is nothing to take, so the
    // badge stays dark.
    Own("bp_point", 200);
    Refresh();
    EXPECT_FALSE(IsLit("MileStoneBP")) << "the next one is only for who has the pass";

    EXPECT_FALSE(IsLit("newbieEvent"));
    // The event has to be active and its quests refreshed before GetQuest, whose result is used
    // without a check for null.
    project.Resolve<NewbieEventManager>().ActivateEvent("first_week");
    project.Resolve<NewbieEventProvider>().RefreshQuests();
    const auto first = quests.GetQuest("nb_1_kill");
    quests.UpdateTaskStatus(first, first->TaskProgress[0], QuestStatus::Completed);
    EXPECT_TRUE(IsLit("newbieEvent"));

    // The starting quests may already include a completed one, so the badge is compared with the
    // journal instead of with a fixed value.
    EXPECT_TRUE(IsLit("main_quest") ==
                std::ranges::any_of(quests.GetAllQuestsType(QuestProviderType::Main),
                                    [](auto& quest) { return quest->QuestStatus == QuestStatus::Completed; }));
    const auto main = quests.GetCurrentMainQuestNotFinish();
    for (TaskLog& task : main->TaskProgress) quests.UpdateTaskStatus(main, task, QuestStatus::Completed);
    EXPECT_TRUE(IsLit("main_quest"));
}

TEST_F(NoticeTest, ThePackIsMarkedWhileSomethingCanBeMadeBetter) {
    // Raises the level caps first, so that the missing gold is what keeps the badge dark. Later
    // gold and shards are added and nothing else changes.
    Unlocks().SaveBaseHeroLevelCap(10);
    Unlocks().SaveBaseItemLevelCap(10);
    Inventory().AddItemToStorage("bow", "W_Bow", 1, 1, Rarity::Common, "test", true, true);
    Own("gold", 0);
    Refresh();
    EXPECT_FALSE(IsLit("Inventory"));
    Own("gold", 100'000);
    for (const char* shard : {"item_upgrade_mat", "arthur_heroshard", "slash_shard", "range_shard", "pierce_shard"}) {
        if (project.Resolve<WalletManager>().HasCurrency(shard)) Own(shard, 1'000);
    }
    Refresh();
    EXPECT_TRUE(IsLit("Inventory"));
    EXPECT_TRUE(IsLit("HeroTab"));
    EXPECT_TRUE(IsLit("InventoryTab"));
}

// The badge appears without a signal when a daily limit resets.
TEST_F(NoticeTest, TheShopIsMarkedWhileSomethingCostsNothing) {
    EXPECT_TRUE(IsLit("Shop"));
    auto& shop = project.Resolve<ShopManager>();
    // All three free offers have to be used up before the badge goes out. Each purchase is stored
    // and counted before the signal, so that listeners already find the limit reached.
    for (const char* id : {"daily_gift", "gacha_weapon", "key_offer"}) {
        const auto package = shop.Data->PurchasedPackages[id] = shop.QueryExchangePackage(id);
        package->PurchaseOptions[0].OnPurchase(1);
        project.Signals().Fire(ShopPurchasePackageSuccessSignal{package});
    }
    EXPECT_FALSE(IsLit("Shop"));
    // 86,400 s are one day, so the clock shows 9:00 on 2 January and the daily limits start again.
    Clock::Advance(86'400);
    Frames(90);
    EXPECT_TRUE(IsLit("Shop"));
}

} // namespace
} // namespace Game
