/*
 * Moves quests and their tasks through their statuses in the saved journal, collects their rewards
 * and answers queries about them. Progress travels upwards: CheckTaskCompleted tests the
 * requirements, UpdateTaskStatus fires the task's signal, and a completed task leads on to
 * CheckQuestCompleted, which may complete the quest through SetQuestStatus. An active quest stays
 * in Quests until it becomes Rewarded, when SetQuestStatus moves it to QuestRewarded. Claiming
 * marks a quest or task as Rewarded before its assets are granted. The completion checks read the
 * table rows, so a provider must have attached them to loaded quests first.
 */
#include "Game/Rules/QuestModule/Manager/QuestManager.h"

#include "Engine/Base/IgnoreCase.h"
#include "Engine/Base/Log.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/QuestModule/QuestProviders.h"
#include "Game/Rules/QuestModule/TrackingQuestServices.h"
#include "Game/Rules/Services/IRewardService.h"

namespace Game {

SAVED_RECORD(QuestJournal)

// ---- Journal

RequirementProgress RequirementProgress::CreateRequirementProgress(const QuestRequirement& requirement,
                                                                   int currentValue) {
    // The last field keeps a pointer to the table's row, so the row must outlive this entry.
    return {requirement.RequirementType, requirement.RequirementId, currentValue, &requirement};
}

TaskLog TaskLog::CreateNewTaskLog(const BaseTaskRecord& task) {
    // Only the id is given, so the status stays at its default, NotStarted, until a caller starts
    // the task.
    TaskLog log{task.TaskId};
    log.TaskRecord = &task;
    for (const QuestRequirement* requirement : task.RequirementRecords())
        log.Progress.push_back(RequirementProgress::CreateRequirementProgress(*requirement, 0));
    return log;
}

bool QuestJournal::IsQuestDone(const std::string& questId) const {
    // A completed quest stays among the active ones until its reward is claimed, so both maps
    // count. Archived quests do not.
    auto quest = Quests.find(questId);
    return IsQuestRewarded(questId) || (quest != Quests.end() && quest->second->QuestStatus == QuestStatus::Completed);
}

namespace {

// Returns a copy of the shared pointer, which keeps the quest alive for the caller even after it
// is erased from the map. Null means that the id is absent.
std::shared_ptr<QuestLog> Find(const QuestJournal::QuestLogs& quests, const std::string& questId) {
    auto found = quests.find(questId);
    return found == quests.end() ? nullptr : found->second;
}

template<class F> QuestManager::Quests Select(const QuestJournal::QuestLogs& quests, F isWanted) {
    // The result is a separate list, so callers such as ClearAllSideQuest may erase quests from
    // the map while they loop over it.
    QuestManager::Quests selected;
    for (auto& [id, quest] : quests) {
        if (isWanted(*quest)) selected.push_back(quest);
    }
    return selected;
}
auto IsFrom(QuestProviderType provider) {
    return [provider](const QuestLog& quest) { return quest.QuestProviderType == provider; };
}

AssetList RewardOf(const TaskLog& task) {
    AssetList assets;
    // Rewards are read from the table row and not from the save, so a log with no row attached
    // gives an empty list.
    if (!task.TaskRecord) return assets;
    for (const RewardRecord& row : task.TaskRecord->RewardRecords)
        assets.push_back(std::make_shared<Asset>(row.TaskRewardId, row.TaskRewardValue, row.TaskRewardType));
    return assets;
}
AssetList RewardOf(const QuestLog& quest) {
    AssetList assets;
    if (!quest.BaseQuestRecord) return assets;
    for (const QuestRewardRecord& row : quest.BaseQuestRecord->QuestRewardRecords)
        assets.push_back(std::make_shared<Asset>(row.QuestRewardId, row.QuestRewardValue, row.QuestRewardType));
    return assets;
}
void Append(AssetList& assets, const AssetList& more) { assets.insert(assets.end(), more.begin(), more.end()); }

} // namespace

TaskLog::Share TaskLog::ShownShare() const {
    // A task without requirements shows the default share, 0/1.
    if (Progress.empty()) return {};
    // The target is at least 1 because Fill divides by it. The value is clamped for display only:
    // 7 collected of 5 shows as "5/5" with a fill of 1, while CurrentValue stays 7.
    const int target = std::max(Progress.front().RequirementValue(), 1);
    return {std::clamp(Progress.front().CurrentValue, 0, target), target};
}

std::string EventLocation(std::string quests) { return StaticValue::Location::EventPrefix + Lower(quests); }

// ---- Accepting, progress, status

QuestManager::Quest QuestManager::CheckToAddNewQuest(const std::string& questId, QuestProviderType provider,
                                                     const BaseQuestRecord& record) {
    if (IsQuestRewarded(questId)) {
        Log::Info("Quest {0} is already completed", questId);
        return nullptr;
    }
    // A quest that is already active is returned as it is, with its progress, and no signal is
    // fired.
    if (Quest known = GetQuest(questId)) return known;
    auto quest = std::make_shared<QuestLog>();
    quest->QuestId = questId;
    quest->QuestProviderType = provider;
    quest->QuestType = record.QuestType;
    quest->BaseQuestRecord = &record;
    for (const BaseTaskRecord* task : record.Tasks()) quest->TaskProgress.push_back(TaskLog::CreateNewTaskLog(*task));
    // Thrown before the quest enters the journal, so no quest without tasks is added here and
    // front() below has a task to return.
    if (quest->TaskProgress.empty()) throw Error("Quest {0} has no task", questId);
    // Stored before the signals are fired, so that their listeners can already find the quest by
    // its id.
    Data->Quests.emplace(questId, quest);
    SetQuestStatus(quest, QuestStatus::NotStarted);
    // The first task is in progress while the quest itself is still NotStarted;
    // BaseQuestProvider::CheckToStartQuest relies on this to start the quest and set up that task.
    UpdateTaskStatus(quest, quest->TaskProgress.front(), QuestStatus::InProgress);
    return quest;
}

// Takes the quest by value: Active returns a reference into Quests, and erasing the entry below
// would leave such a reference dangling before the quest is stored again and signalled.
void QuestManager::SetQuestStatus(Quest quest, QuestStatus status) {
    quest->QuestStatus = status;
    if (status == QuestStatus::Rewarded) {
        Data->Quests.erase(quest->QuestId);
        Data->QuestRewarded[quest->QuestId] = quest;
    }
    signals.Fire(QuestChangeStatusSignal{quest});
}

void QuestManager::UpdateTaskStatus(Quest quest, TaskLog& task, QuestStatus status) {
    task.TaskStatus = status;
    // The task's signal comes before the quest's, which CheckQuestCompleted may fire next. The
    // signal carries a plain pointer into TaskProgress, valid only until that vector is rebuilt.
    signals.Fire(TaskChangeStatusSignal{quest, &task});
    if (status == QuestStatus::Completed) CheckQuestCompleted(quest);
}

void QuestManager::UpdateTaskStatus(const std::string& questId, const std::string& taskId, QuestStatus status) {
    Quest quest = GetQuest(questId);
    // Rewarded quests are searched too, since CheckToCompleteQuest can move a quest there while
    // some of its tasks are still unclaimed.
    if (!quest) quest = GetQuestRewarded(questId);
    if (!quest) throw Error("The journal has no quest {0}", questId);
    auto task = std::ranges::find(quest->TaskProgress, taskId, &TaskLog::TaskId);
    if (task == quest->TaskProgress.end()) throw Error("Quest {0} has no task {1}", questId, taskId);
    UpdateTaskStatus(quest, *task, status);
}

// Completes the task when all required requirements and enough optional ones are met.
void QuestManager::CheckTaskCompleted(const Quest& quest, TaskLog& task) {
    // One unmet required entry ends the check, while an unmet optional one is just not counted.
    // With three optional requirements and a CoutRequirementOption of 1, meeting any one of the
    // three is enough once the required ones are met.
    int optional = 0;
    for (const RequirementProgress& requirement : task.Progress) {
        if (requirement.IsCompleted()) {
            optional += requirement.IsOptional();
        } else if (!requirement.IsOptional()) {
            return;
        }
    }
    // Needs the task's row, which a loaded task has only after its provider's LoadRecord.
    if (optional < task.TaskRecord->CoutRequirementOption) return;
    UpdateTaskStatus(quest, task, QuestStatus::Completed);
    Log::Info("Quest {0}, done Task {1},{2}", quest->QuestId, task.TaskId, task.TaskRecord->TaskName);
}

void QuestManager::CheckQuestCompleted(const Quest& quest) {
    // Works like CheckTaskCompleted, one level up. Rewarded tasks count as done, so claiming a
    // task early does not hold the quest back, and a task without a row counts as required.
    int optional = 0;
    for (const TaskLog& task : quest->TaskProgress) {
        const bool isOptional = task.TaskRecord && task.TaskRecord->TaskOption;
        if (task.IsCompleted()) {
            optional += isOptional;
        } else if (!isOptional) {
            return;
        }
    }
    // With a CountTaskOption of 1, two required and two optional tasks, the quest completes once
    // both required tasks and either optional one are done.
    if (optional >= quest->BaseQuestRecord->CountTaskOption) SetQuestStatus(quest, QuestStatus::Completed);
}

void QuestManager::RemoveQuest(const std::string& questId) {
    // The rewarded map is tried only if no active quest was erased. No signal is fired, and
    // archived quests are left alone.
    if (!Data->Quests.erase(questId)) Data->QuestRewarded.erase(questId);
}

void QuestManager::ResetQuest(const std::string& questId) {
    Quest quest = GetQuest(questId);
    if (!quest) {
        quest = GetQuestRewarded(questId);
        if (!quest) return;
        // The local pointer keeps the quest alive between the two maps.
        Data->QuestRewarded.erase(questId);
        Data->Quests.emplace(questId, quest);
    }
    quest->QuestStatus = QuestStatus::NotStarted;
    // Every task goes back to NotStarted, the first one included, which differs from a newly added
    // quest. No signal is fired for the reset.
    for (TaskLog& task : quest->TaskProgress) {
        task.TaskStatus = QuestStatus::NotStarted;
        for (RequirementProgress& requirement : task.Progress) requirement.CurrentValue = 0;
    }
}

void QuestManager::ClearAllSideQuest() {
    for (const Quest& quest : GetAllQuestsType(QuestProviderType::Side)) {
        if (quest->QuestStatus != QuestStatus::Completed) Data->Quests.erase(quest->QuestId);
    }
}

// ---- Archive

void QuestManager::Archive(const std::string& window, const Quests& quests) {
    // Creates the window's entry even for an empty list, so IsArchived is true afterwards in that
    // case too.
    auto& archived = Data->Archived[window];
    for (const Quest& quest : quests) {
        // Takes the quest out of whichever map holds it, so that it is not both archived and in
        // play. Its status is kept, and Restore uses it to choose the map.
        RemoveQuest(quest->QuestId);
        archived[quest->QuestId] = quest;
    }
}

void QuestManager::Restore(const std::string& window) {
    const auto archived = Data->Archived.find(window);
    if (archived == Data->Archived.end()) return;
    for (const auto& [id, quest] : archived->second) {
        // LoadRecord attaches rows to archived quests as well, so it has to run before this. A
        // quest skipped here is dropped for good with the window's entry below.
        if (!quest->BaseQuestRecord) continue; // no longer in the table
        (quest->QuestStatus == QuestStatus::Rewarded ? Data->QuestRewarded : Data->Quests)[id] = quest;
    }
    Data->Archived.erase(archived);
}

// ---- Rewards

void QuestManager::CheckToCompleteQuest(const std::string& questId) {
    // A copy and not a reference, because SetQuestStatus erases the map entry and the quest is
    // still read afterwards.
    const Quest quest = Active(questId);
    if (quest->QuestStatus != QuestStatus::Completed) return;
    // Marked before the payout begins: a second call then fails in Active, as the quest is no
    // longer active, and does not pay again.
    SetQuestStatus(quest, QuestStatus::Rewarded);
    const bool isSide = quest->QuestProviderType == QuestProviderType::Side;
    // The location comes from the kind of provider here, whereas
    // CheckShowPopupCallAllRewardOfTaskAndQuest builds it from the quest's category.
    std::string provider = EnumText(TypeOf<QuestProviderType>(), static_cast<int64_t>(quest->QuestProviderType));
    TransactionResult reward(EventLocation(provider), RewardOf(*quest));
    // Side quests go through the reward service; the others are paid straight through the
    // transactions, without waiting for the payout to finish.
    isSide ? IRewardService::Claim(rewards, transactions, reward) : transactions.ReceivePayouts(reward).Forget();
    signals.Fire(RefreshQuestViewSignal());
    if (isSide)
        signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::CompleteASideQuest, {questId}, 1});
}

AssetList QuestManager::ClaimRewardWithoutPopup(const std::string& questId, const std::string& taskId) {
    const Quest quest = Active(questId);
    auto task = std::ranges::find(quest->TaskProgress, taskId, &TaskLog::TaskId);
    // An unknown task gives an empty list, while an inactive quest has already thrown in Active.
    if (task == quest->TaskProgress.end()) return {};
    AssetList assets = RewardOf(*task);
    UpdateTaskStatus(quest, *task, QuestStatus::Rewarded);
    // The quest's own reward is claimed with its last task's, since a rewarded quest pays nothing any more.
    if (quest->QuestStatus == QuestStatus::Completed &&
        std::ranges::find(quest->TaskProgress, QuestStatus::Completed, &TaskLog::TaskStatus) ==
            quest->TaskProgress.end()) {
        // Unfinished optional tasks do not delay this. With A rewarded, B being claimed and
        // optional C still in progress, claiming B returns B's reward together with the quest's.
        Append(assets, RewardOf(*quest));
        SetQuestStatus(quest, QuestStatus::Rewarded);
    }
    return assets;
}

AssetList QuestManager::ClaimAllRewards(const Quest& quest) {
    AssetList assets;
    for (TaskLog& task : quest->TaskProgress) {
        // Claimed tasks are Rewarded and unfinished ones are not Completed, so a second call adds
        // nothing for either.
        if (task.TaskStatus != QuestStatus::Completed) continue;
        Append(assets, RewardOf(task));
        UpdateTaskStatus(quest, task, QuestStatus::Rewarded);
    }
    // A quest that is not completed pays only its completed tasks and stays active.
    if (quest->QuestStatus == QuestStatus::Completed) {
        Append(assets, RewardOf(*quest));
        SetQuestStatus(quest, QuestStatus::Rewarded);
    }
    return assets;
}

// Claims before the popup opens, so that nothing can be claimed twice.
void QuestManager::CheckShowPopupCallAllRewardOfTaskAndQuest(const Quest& quest) {
    const std::string location = EventLocation(quest->QuestType);
    IRewardService::Claim(rewards, transactions, TransactionResult(location, ClaimAllRewards(quest)));
}

AssetList QuestManager::GetTaskRewardWithTaskId(const std::string& questId, const std::string& taskId) const {
    // A reference is enough here, since nothing below changes the map.
    const Quest& quest = Active(questId);
    auto task = std::ranges::find(quest->TaskProgress, taskId, &TaskLog::TaskId);
    // The task's status is not looked at, so this also shows the reward of an unfinished or
    // claimed task. GetQuestReward, in contrast, is empty unless the quest is Completed.
    return task == quest->TaskProgress.end() ? AssetList() : RewardOf(*task);
}

AssetList QuestManager::GetQuestReward(const std::string& questId) const {
    const Quest& quest = Active(questId);
    return quest->QuestStatus == QuestStatus::Completed ? RewardOf(*quest) : AssetList();
}

// ---- Queries

const QuestManager::Quest& QuestManager::Active(const std::string& questId) const {
    // The returned reference points into the map and ends with the quest's entry; callers that
    // change the quest to Rewarded must hold a copy.
    auto quest = Data->Quests.find(questId);
    if (quest == Data->Quests.end()) throw Error("Quest {0} is not active", questId);
    return quest->second;
}

QuestManager::Quest QuestManager::GetQuest(const std::string& questId) const { return Find(Data->Quests, questId); }

QuestManager::Quest QuestManager::GetQuestRewarded(const std::string& questId) const {
    return Find(Data->QuestRewarded, questId);
}

bool QuestManager::CheckCompleteNotReceivingRewardQuest(const std::string& questId) const {
    Quest quest = GetQuest(questId);
    return quest && quest->QuestStatus == QuestStatus::Completed;
}

QuestManager::Quests QuestManager::GetAllQuestsType(QuestProviderType provider, bool includeRewarded) const {
    Quests quests = Select(Data->Quests, IsFrom(provider));
    // Rewarded quests follow the active ones in the list.
    if (includeRewarded) {
        Quests rewarded = GetAllQuestRewarded(provider);
        quests.insert(quests.end(), rewarded.begin(), rewarded.end());
    }
    return quests;
}

QuestManager::Quests QuestManager::GetAllQuestRewarded(std::optional<QuestProviderType> provider) const {
    // Without a provider, the rewarded quests of every kind are returned.
    return Select(Data->QuestRewarded,
                  [&](const QuestLog& quest) { return !provider || quest.QuestProviderType == *provider; });
}

QuestManager::Quests QuestManager::GetAllQuestCompleted() const {
    return Select(Data->Quests, [](const QuestLog& quest) { return quest.QuestStatus == QuestStatus::Completed; });
}

QuestManager::Quests QuestManager::GetAllArchived(QuestProviderType provider) const {
    Quests quests;
    for (const auto& [window, archived] : Data->Archived) {
        Quests found = Select(archived, IsFrom(provider));
        quests.insert(quests.end(), found.begin(), found.end());
    }
    return quests;
}

std::vector<std::string> QuestManager::GetAllQuestsCategoryOfAQuestProvider(QuestProviderType provider) const {
    // The set removes repeats: three active quests in two categories give two entries.
    OrderedSet<std::string> categories;
    for (const Quest& quest : GetAllQuestsType(provider)) categories.insert(quest->QuestType);
    return {categories.begin(), categories.end()};
}

QuestManager::Quests QuestManager::GetAllQuests(QuestProviderType provider, const std::string& questCategory) const {
    return Select(Data->Quests, [&](const QuestLog& quest) {
        return quest.QuestProviderType == provider && quest.QuestType == questCategory;
    });
}

// Without allocations, since tutorial steps call it in every frame.
QuestManager::Quest QuestManager::GetCurrentMainQuestNotFinish() const {
    // Points at the map's own shared pointer, so only the final return copies one.
    const Quest* first = nullptr;
    for (const auto& [id, quest] : Data->Quests) {
        if (quest->QuestProviderType != QuestProviderType::Main || !quest->BaseQuestRecord) continue;
        // Keeps the lowest QuestIndex, whatever the order of the map, and skips the task scan for
        // quests that cannot win. With open quests at 3 and 2 and a fully claimed one at 1, the
        // result is the quest at 2.
        if (first && quest->BaseQuestRecord->QuestIndex >= (*first)->BaseQuestRecord->QuestIndex) continue;
        // A completed task with an unclaimed reward still counts as open, so a finished quest
        // remains the current one until its tasks are claimed.
        const bool isOpen = std::ranges::any_of(quest->TaskProgress, [](const TaskLog& task) {
            return task.TaskStatus != QuestStatus::Rewarded && task.TaskStatus != QuestStatus::Failed;
        });
        if (isOpen) first = &quest;
    }
    return first ? *first : nullptr;
}

void InstallQuestManager(Container& project) {
    DeclareQuestSignals(project.Signals());
    project.Bind<QuestManager>().NonLazy();
    project.Bind<DailyQuestManager>().NonLazy();
    project.Bind<BattlePassManager>().NonLazy();
    // Before TrackingQuestServices, which starts with the loaded quests.
    project.BindInterfacesAndSelf<MainQuestProvider, BaseQuestProvider>().NonLazy();
    project.BindInterfacesAndSelf<SideQuestProvider, BaseQuestProvider>().NonLazy();
    project.BindInterfacesAndSelf<AchievementProvider, BaseQuestProvider>().NonLazy();
    project.BindInterfacesAndSelf<PlayerLevelAchievementProvider, BaseQuestProvider>().NonLazy();
    project.BindInterfacesAndSelf<DailyQuestProvider, BaseQuestProvider>().NonLazy();
    // Its constructor takes a list of BaseQuestProvider, so a provider has to be bound under that
    // type, as above, to be found by its kind.
    project.Bind<QuestProviderServices>().NonLazy();
    project.Bind<TrackingQuestServices>().NonLazy();
}

} // namespace Game
