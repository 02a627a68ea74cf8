/*
 * Connects an event pass manager with the quest journal. The base class has all the logic and
 * reaches the rules of a pass through the virtual functions of `EventPassManager`; the two final
 * classes only supply a manager and a quest type. InitInternal starts a polling loop that runs
 * until Dispose, and RefreshQuests can also be called in between.
 */
#pragma once
// Quest providers of the event passes: add quests when a chapter opens, and grant unclaimed rewards when a pass ends.

#include "Game/Rules/EventPasses/ElitePassManager.h"
#include "Game/Rules/EventPasses/NewbieEventManager.h"
#include "Game/Rules/QuestModule/QuestProviders.h"

namespace Foundation {
class TransactionManager;
}

namespace Game {

class IRewardService;

// Watch runs detached and uses this object, so Dispose has to be called before the object is
// destroyed.
class BaseEventPassProvider : public BaseQuestProvider, public IDisposable {
public:
    BaseEventPassProvider(Game::QuestProviderType type, QuestManager& quests, EventPassManager& passes,
                          SignalBus& signals, TransactionManager& transactions, IRewardService* rewards)
        : BaseQuestProvider(type, quests), passes(passes), signals(signals), transactions(transactions),
          rewards(rewards) {}

    void RefreshQuests(); // call it when a pass was started or bought; later chapters are added automatically
    const BaseQuestRecord* GetQuestRecord(const std::string& questId) const override;
    void CheckToStartAllTaskOfQuest(const std::string& questId) override { StartAllTasks(questId); }
    void Dispose() override { lifetime.Cancel(); }

private:
    void InitInternal() override;
    bool HasTable() const override { return passes.Blueprint.Count() > 0; }
    Task<> Watch();
    void GiveAndStartQuest(const std::string& questId);
    Task<> GrantWhatIsLeft(AssetList assets);

    EventPassManager& passes;
    SignalBus& signals;
    TransactionManager& transactions;
    // May be null: unclaimed rewards are then still paid out, but without a popup.
    IRewardService* rewards;
    // Renewed by InitInternal; its token ends the waits in Watch.
    CancelSource lifetime;
};

class ElitePassProvider final : public BaseEventPassProvider {
public:
    ElitePassProvider(QuestManager& quests, ElitePassManager& passes, SignalBus& signals,
                      TransactionManager& transactions, IRewardService* rewards)
        : BaseEventPassProvider(QuestProviderType::ElitePass, quests, passes, signals, transactions, rewards) {}
};
class NewbieEventProvider final : public BaseEventPassProvider {
public:
    NewbieEventProvider(QuestManager& quests, NewbieEventManager& passes, SignalBus& signals,
                        TransactionManager& transactions, IRewardService* rewards)
        : BaseEventPassProvider(QuestProviderType::NewbieEvent, quests, passes, signals, transactions, rewards) {}
};

} // namespace Game
