// Sources of all notice badges.

#include "Engine/Async/Timers.h"
#include "Game/Rules/BattlePass/BattlePassMileStoneManager.h"
#include "Game/Rules/EventPasses/ElitePassManager.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/MailBoxModule/Manager/MailBoxManager.h"
#include "Game/Rules/Notification/NoticeBadgeManager.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/UserData/HeroManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UnlockManager.h"

namespace Game {

namespace {

// ---- Quests

// A quest's tasks are claimed in order.
bool HasTaskToTake(const QuestLog& quest) {
    // Starting at Rewarded lets the first task count as if a claimed one stood before it. A
    // Rewarded task followed by a Completed one gives true; an unfinished task followed by a
    // Completed one gives false, because the second has to wait its turn.
    QuestStatus before = QuestStatus::Rewarded;
    return std::ranges::any_of(quest.TaskProgress, [&](const TaskLog& task) {
        // The exchange must stay the left operand so that it runs for each task visited. Behind
        // the status test it would be skipped for an unfinished task, `before` would still be
        // Rewarded, and a Completed task after it would wrongly count.
        return std::exchange(before, task.TaskStatus) == QuestStatus::Rewarded &&
               task.TaskStatus == QuestStatus::Completed;
    });
}
bool IsReady(const QuestLog& quest) { return quest.QuestStatus == QuestStatus::Completed || HasTaskToTake(quest); }

// Base of the badges that depend on quests. It supplies the signals and a search through the
// quests of one provider; subclasses decide in Look which quests count.
class QuestNoticeSource : public BaseNoticeSource {
public:
    QuestNoticeSource(std::string id, SignalBus& signals, const QuestManager& quests)
        : BaseNoticeSource(std::move(id), signals), quests(quests) {}

protected:
    void Listen() override { CheckOn<TaskChangeStatusSignal, QuestChangeStatusSignal, RefreshNoticeSignal>(); }
    // The tasks of a battle pass quest remain claimable after its own reward was claimed.
    template<class F> bool HasQuest(QuestProviderType provider, F fits) const {
        return std::ranges::any_of(quests.GetAllQuestsType(provider, provider == QuestProviderType::BattlePass),
                                   [&](const auto& quest) { return fits(*quest); });
    }

    const QuestManager& quests;
};

// A later main quest may be completed before its turn; its tasks can be claimed only once it is displayed.
class MainQuestNoticeSource final : public QuestNoticeSource {
public:
    MainQuestNoticeSource(SignalBus& signals, const QuestManager& quests)
        : QuestNoticeSource("main_quest", signals, quests) {}

private:
    bool Look() override {
        const auto current = quests.GetCurrentMainQuestNotFinish();
        // Tasks are examined for the current quest alone, which may be null, while a completed
        // quest counts wherever it stands. Passing IsReady to HasQuest instead would light the
        // badge for tasks of a later quest that can't be claimed yet.
        return (current && HasTaskToTake(*current)) || HasQuest(QuestProviderType::Main, [](const QuestLog& quest) {
                   return quest.QuestStatus == QuestStatus::Completed;
               });
    }
};

class DailyQuestNoticeSource final : public QuestNoticeSource {
public:
    DailyQuestNoticeSource(SignalBus& signals, const QuestManager& quests)
        : QuestNoticeSource("dailyAndBattlepass", signals, quests) {}

private:
    bool Look() override {
        // One badge covers both providers, so it goes out only when neither has a quest reward or
        // a task to claim.
        return HasQuest(QuestProviderType::Daily, IsReady) || HasQuest(QuestProviderType::BattlePass, IsReady);
    }
};

class AchievementNoticeSource final : public QuestNoticeSource {
public:
    AchievementNoticeSource(SignalBus& signals, const QuestManager& quests)
        : QuestNoticeSource("deeds", signals, quests) {}

private:
    bool Look() override { return HasQuest(QuestProviderType::Achievement, IsReady); }
};

class BattlePassGroupNoticeSource final : public QuestNoticeSource {
public:
    BattlePassGroupNoticeSource(SignalBus& signals, const QuestManager& quests)
        : QuestNoticeSource("BattlePassGroup", signals, quests) {}

private:
    // Narrower than the daily badge: a battle pass quest that is Completed but has no claimable
    // task lights that one and not this one.
    bool Look() override { return HasQuest(QuestProviderType::BattlePass, HasTaskToTake); }
};

// ---- Passes

bool HasSomethingDone(const QuestLog& quest) {
    // Unlike HasTaskToTake this ignores the order of tasks: an unfinished task followed by a
    // Completed one gives true here and false there.
    return quest.QuestStatus == QuestStatus::Completed ||
           std::ranges::find(quest.TaskProgress, QuestStatus::Completed, &TaskLog::TaskStatus) !=
               quest.TaskProgress.end();
}

class NewbieEventNoticeSource final : public QuestNoticeSource {
public:
    NewbieEventNoticeSource(SignalBus& signals, const QuestManager& quests)
        : QuestNoticeSource("newbieEvent", signals, quests) {}

private:
    bool Look() override { return HasQuest(QuestProviderType::NewbieEvent, HasSomethingDone); }
};

class ElitePassNoticeSource final : public QuestNoticeSource {
public:
    ElitePassNoticeSource(SignalBus& signals, const QuestManager& quests, const ElitePassManager& passes)
        : QuestNoticeSource("elitePass", signals, quests), passes(passes) {}

private:
    void Listen() override {
        // The override replaces the inherited Listen, so without this call task and quest changes
        // would no longer update the badge.
        QuestNoticeSource::Listen();
        CheckOn<RefreshElitePassSignal>();
    }
    bool Look() override {
        // Being done is not enough: when the quest id belongs to a milestone of an active event,
        // the pass must also allow taking it.
        return HasQuest(QuestProviderType::ElitePass,
                        [this](const QuestLog& quest) { return HasSomethingDone(quest) && CanTake(quest.QuestId); });
    }
    bool CanTake(const std::string& questId) const {
        for (const std::string& event : passes.GetActiveEventIds()) {
            const auto milestones = passes.GetMilestones(event);
            const auto found = std::ranges::find(milestones, questId, [](const auto* row) { return row->Id; });
            // The first active event with a milestone of this id decides; later events are not
            // asked, even if the answer is no.
            if (found != milestones.end()) return passes.CanTake(event, **found);
        }
        // A quest that matches no milestone has no further condition, so its own status decides.
        return true;
    }

    const ElitePassManager& passes;
};

class MileStoneBPNoticeSource final : public BaseNoticeSource {
public:
    MileStoneBPNoticeSource(SignalBus& signals, const BattlePassMileStoneManager& milestones)
        : BaseNoticeSource("MileStoneBP", signals), milestones(milestones) {}

private:
    void Listen() override { CheckOn<TaskChangeStatusSignal, RefreshNoticeSignal>(); }
    bool Look() override {
        const BattlePassMileStoneRecord* season = milestones.CurrentSeason();
        // Without a current season there is no notice, and the null test must come before the
        // progresses are read.
        return season && std::ranges::any_of(season->Progresses,
                                             [this](const auto& progress) { return milestones.CanClaim(progress); });
    }

    const BattlePassMileStoneManager& milestones;
};

// ---- Mail

class MailBoxNoticeSource final : public BaseNoticeSource {
public:
    MailBoxNoticeSource(SignalBus& signals, const MailBoxManager& mailBox)
        : BaseNoticeSource("mailBox", signals), mailBox(mailBox) {}

private:
    // The handlers ignore what a signal carries and ask the mailbox again, so the mailbox has to
    // be up to date before one of these is fired.
    void Listen() override { CheckOn<MailInboxUpdatedSignal, MailClaimedSignal, MailDeletedSignal>(); }
    bool Look() override { return mailBox.HasUnreadOrUnclaimed(); }

    const MailBoxManager& mailBox;
};

// ---- Backpack

// Whether an item can be upgraded now.
class PossibleUpgrades {
public:
    PossibleUpgrades(const UserDataManager& user, const UnlockManager& unlocks, const HeroManager& heroes,
                     InventoryManager& inventory, const ItemService& items)
        : user(user), unlocks(unlocks), heroes(heroes), inventory(inventory), items(items) {}
    bool OfHero() const {
        const Character* hero = user.GetSelectedCharacter();
        // The cap is tested before the next level is asked for. With a cap of 10, a hero at level
        // 9 is checked for level 10, while one at level 10 ends here and level 11 is never looked
        // up.
        return hero && hero->CurrentLevel < unlocks.GetTotalHeroLevelCap() &&
               heroes.CanUpgradeCharacterToLevel(user.GetSelectedCharacterId(), hero->CurrentLevel + 1);
    }
    bool OfItem() const {
        return std::ranges::any_of(inventory.GetStorageItems(), [this](const auto& stored) {
            const Item& item = *stored.second;
            // Equipped items don't count. StaticData may be null and has to be tested before the
            // upgrade check reads its counter type and upgrade id.
            return !item.IsEquipped && item.StaticData && item.CurrentLevel < unlocks.GetTotalItemLevelCap() &&
                   items.CheckCanUpgrade(item.StaticData->CounterType, item.CurrentLevel + 1,
                                         item.StaticData->UpgradeId);
        });
    }

private:
    const UserDataManager& user;
    const UnlockManager& unlocks;
    const HeroManager& heroes;
    InventoryManager& inventory;
    const ItemService& items;
};

class UpgradeNoticeSource : public BaseNoticeSource {
public:
    UpgradeNoticeSource(std::string id, SignalBus& signals, const PossibleUpgrades& upgrades)
        : BaseNoticeSource(std::move(id), signals), upgrades(upgrades) {}

protected:
    // Upgrades are not recomputed when a level or the inventory changes by itself; whatever
    // changes them must be followed by RefreshNoticeSignal for the badge to notice.
    void Listen() override { CheckOn<RefreshNoticeSignal>(); }
    const PossibleUpgrades& upgrades;
};

class HeroTabNoticeSource final : public UpgradeNoticeSource {
public:
    HeroTabNoticeSource(SignalBus& signals, const PossibleUpgrades& upgrades)
        : UpgradeNoticeSource("HeroTab", signals, upgrades) {}

private:
    bool Look() override { return upgrades.OfHero(); }
};
class InventoryTabNoticeSource final : public UpgradeNoticeSource {
public:
    InventoryTabNoticeSource(SignalBus& signals, const PossibleUpgrades& upgrades)
        : UpgradeNoticeSource("InventoryTab", signals, upgrades) {}

private:
    bool Look() override { return upgrades.OfItem(); }
};
class InventoryNoticeSource final : public UpgradeNoticeSource {
public:
    InventoryNoticeSource(SignalBus& signals, const PossibleUpgrades& upgrades)
        : UpgradeNoticeSource("Inventory", signals, upgrades) {}

private:
    // Lit whenever the hero tab or the item tab would be; the items are searched only if the hero
    // has no upgrade.
    bool Look() override { return upgrades.OfHero() || upgrades.OfItem(); }
};

// ---- Shop: free packages

class ShopNoticeSource final : public BaseNoticeSource {
public:
    ShopNoticeSource(SignalBus& signals, ShopManager& shop, const IEventTimelineService& calendar)
        : BaseNoticeSource("Shop", signals), shop(shop), calendar(calendar) {}

private:
    void Listen() override {
        CheckOn<RefreshNoticeSignal, ShopPurchasePackageSuccessSignal>();
        auto look = [this] {
            // Each tick costs one comparison until the stored time is reached; then CheckNotice
            // runs Look, which sets a new time. BaseNoticeSource checks once right after Listen,
            // which replaces the initial value.
            if (Clock::UtcNow() >= comesBack) CheckNotice();
        };
        // Kept with the signal subscriptions, so Dispose stops the timer together with them.
        subscriptions += Timer::Every(1, look, TimerClock::Real);
    }
    bool Look() override {
        // Start again from one day ahead, the longest wait between looks, and let IsFree lower it.
        // Without the reset, std::min would keep the time already passed and the shop would be
        // searched on each tick. If an event begins in 30 minutes and a limit resets in 3 hours,
        // the next look is in 30 minutes, and the one after it finds the limit.
        comesBack = Clock::UtcNow().AddDays(1);
        const ShopLayoutRecord* layout = shop.TryGetDefaultShopLayoutRecord();
        // The search stops at the first free package, so later ones don't contribute to comesBack.
        // That suffices while this package stays free: its own event transition is already
        // recorded, and a purchase triggers a new look by signal.
        return layout && std::ranges::any_of(layout->Sections, [this](const ShopSectionRecord& section) {
                   return std::ranges::any_of(section.PackageRecords, [this](const ShopPackageRecord& package) {
                       return IsFree(package.PackageId);
                   });
               });
    }
    bool IsFree(const std::string& packageId) {
        const ShopManager::Package package = shop.QueryExchangePackage(packageId);
        if (!package) return false;
        // Recorded before the activity test below, so that a package whose event hasn't begun
        // still schedules a look. If it begins in 2 hours, this returns false now and the badge is
        // checked again then.
        if (const auto change = calendar.GetTimeToNextTransition(packageId))
            comesBack = std::min(comesBack, Clock::UtcNow() + *change);
        // A package without an event is not limited by the calendar and goes on to the price
        // check.
        if (calendar.HasEvent(packageId) && !calendar.IsActive(packageId)) return false;
        PurchaseOptionData* option = nullptr;
        // The option is read only after the call has succeeded, since it starts as null.
        if (shop.TryGetPossiblePurchaseOptions(package, 1, option) && CostsNothing(*option)) return true;
        for (PurchaseOptionData& taken : package->PurchaseOptions) {
            // Used-up options without a price bring the notice back when they refresh, so the
            // earliest refresh counts. One-time purchases are left out because they give no later
            // time to wait for.
            if (CostsNothing(taken) && !taken.IsAvailableToPurchase() && !taken.IsOneTimePurchase())
                comesBack = std::min(comesBack, Clock::UtcNow() + taken.RefreshIn());
        }
        return false;
    }
    static bool CostsNothing(const PurchaseOptionData& option) {
        // Watching an ad counts as free. One such entry among the costs is enough, and an option
        // with no costs listed does not qualify.
        return std::ranges::any_of(option.Record->Costs, [](const CostRecord& cost) {
            return cost.PaymentType == PaymentTypes::Ads || cost.PaymentType == PaymentTypes::Free;
        });
    }

    ShopManager& shop;
    const IEventTimelineService& calendar;
    DateTime comesBack; // when the result may change: a limit resets, an event begins or ends
};

// Binds the sources in the order given. Views know a source by its id and never request its class,
// so a source created only on request would not register itself.
template<class... Sources> void BindSources(Container& project) { (project.Bind<Sources>().NonLazy(), ...); }

} // namespace

void InstallNotification(Container& project) {
    project.DeclareSignal<RefreshNoticeSignal>();
    RegisterComponents<NotificationBagItemView>();
    project.Bind<NoticeBadgeManager>().NonLazy();
    // Not bound as NonLazy, because it does nothing by itself and is needed only as a dependency
    // of the three upgrade sources.
    project.Bind<PossibleUpgrades>();
    // A new source has to be added here and needs an id of its own: the manager ignores a second
    // source with the same id.
    BindSources<MainQuestNoticeSource, DailyQuestNoticeSource, AchievementNoticeSource, BattlePassGroupNoticeSource,
                NewbieEventNoticeSource, ElitePassNoticeSource, MileStoneBPNoticeSource, MailBoxNoticeSource,
                HeroTabNoticeSource, InventoryTabNoticeSource, InventoryNoticeSource, ShopNoticeSource>(project);
}

} // namespace Game
