#pragma once
// Owns the quest journal. Only this class changes the status of quests and tasks; everything else listens to its
// signals.
//
//     quests.CheckToAddNewQuest("main_3", QuestProviderType::Main, record);         // accepted
//     quests.CheckTaskCompleted(log, task);                                         // after its progress has changed
//     AssetList won = quests.ClaimRewardWithoutPopup("main_3", "talk_to_smith");    // the caller grants it

#include "Engine/Inject/Container.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Rules/QuestModule/Manager/QuestJournal.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Foundation {
class TransactionManager;
}

namespace Game {

class IRewardService;

class QuestManager : public BaseDataManager<QuestJournal> {
public:
    using Quest = std::shared_ptr<QuestLog>;
    using Quests = std::vector<Quest>;

    QuestManager(SignalBus& signals, TransactionManager& transactions, IRewardService* rewards)
        : signals(signals), transactions(transactions), rewards(rewards) {}

    // ---- Changes
    // Returns the active quest; null when it was rewarded before.
    Quest CheckToAddNewQuest(const std::string& questId, QuestProviderType provider, const BaseQuestRecord& record);
    void SetQuestStatus(Quest quest, QuestStatus status);
    void SetQuestStatus(const std::string& questId, QuestStatus status) { SetQuestStatus(Active(questId), status); }
    void UpdateTaskStatus(Quest quest, TaskLog& task, QuestStatus status);
    void UpdateTaskStatus(const std::string& questId, const std::string& taskId, QuestStatus status);
    void CheckTaskCompleted(const Quest& quest, TaskLog& task);
    void RemoveQuest(const std::string& questId);
    void ResetQuest(const std::string& questId);
    void ClearAllSideQuest(); // but for those whose reward is unclaimed

    // ---- Archive: keeps the quests of an ended pass, which continues if the device's date was wrong
    void Archive(const std::string& window, const Quests& quests);
    void Restore(const std::string& window);
    bool IsArchived(const std::string& window) const { return Data->Archived.contains(window); }
    void DropArchive(const std::string& window) { Data->Archived.erase(window); }

    // ---- Rewards
    void CheckToCompleteQuest(const std::string& questId); // claims the quest's own reward
    AssetList ClaimRewardWithoutPopup(const std::string& questId, const std::string& taskId);
    // Returns all unclaimed rewards and marks them as claimed; the caller grants them.
    AssetList ClaimAllRewards(const Quest& quest);
    void CheckShowPopupCallAllRewardOfTaskAndQuest(const Quest& quest);
    AssetList GetTaskRewardWithTaskId(const std::string& questId, const std::string& taskId) const;
    AssetList GetQuestReward(const std::string& questId) const; // empty before the quest is completed

    // ---- Queries
    Game::QuestJournal& QuestJournal() { return *Data; }
    Quest GetQuest(const std::string& questId) const; // null: not active
    Quest GetQuestRewarded(const std::string& questId) const;
    bool CheckQuestAccepted(const std::string& questId) const { return GetQuest(questId) != nullptr; }
    bool CheckCompleteNotReceivingRewardQuest(const std::string& questId) const;
    bool CheckQuestDone(const std::string& questId) const { return IsQuestRewarded(questId); }
    bool IsQuestRewarded(const std::string& questId) const { return Data->IsQuestRewarded(questId); }
    bool IsQuestDone(const std::string& questId) const { return Data->IsQuestDone(questId); }
    Quests GetAllQuestsType(QuestProviderType provider, bool includeRewarded = false) const;
    Quests GetAllQuestRewarded(std::optional<QuestProviderType> provider = {}) const;
    Quests GetAllArchived(QuestProviderType provider) const;
    Quests GetAllQuestCompleted() const;
    std::vector<std::string> GetAllQuestsCategoryOfAQuestProvider(QuestProviderType provider) const;
    Quests GetAllQuests(QuestProviderType provider, const std::string& questCategory) const;
    Quest GetCurrentMainQuestNotFinish() const; // the first one in quest line order

private:
    const Quest& Active(const std::string& questId) const; // throws an Error if the quest is not active
    void CheckQuestCompleted(const Quest& quest);

    SignalBus& signals;
    TransactionManager& transactions;
    IRewardService* rewards;
};

void InstallQuestManager(Container& project);

} // namespace Game
