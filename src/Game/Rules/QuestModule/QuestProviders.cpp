/*
 * Ties saved quests to their table rows and starts, hands out and chains the quests of each kind.
 * Once a save is loaded, OnDataInitialized runs LoadRecord, which attaches rows and drops quests
 * that the table lacks, and then InitInternal, where a provider begins its own work on quests that
 * now have rows. Status changes go through QuestManager, and its signals come back to
 * QuestProviderServices, which tells the provider of a completed quest and starts the next main
 * quest. The daily provider instead fills its list from a timed loop.
 */
#include "Game/Rules/QuestModule/QuestProviders.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Foundation/ToolsCollection/Registry.h"

namespace Game {

namespace {

// Updates a saved quest to the table's current tasks and requirements, and keeps their progress.
void SyncQuestTasks(QuestLog& quest, const BaseQuestRecord& record) {
    const auto rows = record.Tasks();
    // The list is rebuilt in table order from the saved one. With A and B saved and B and C in the
    // table, B keeps its progress, C starts fresh and A disappears. Pointers to the old tasks are
    // invalid after this.
    std::vector<TaskLog> saved = std::exchange(quest.TaskProgress, {});
    // Saved tasks without an id take that of the row at the same position. This must come before
    // the search by id below, or their progress would be lost.
    for (size_t i = 0; i < std::min(saved.size(), rows.size()); ++i) {
        if (saved[i].TaskId.empty()) saved[i].TaskId = rows[i]->TaskId;
    }
    for (const BaseTaskRecord* row : rows) {
        TaskLog& task = quest.TaskProgress.emplace_back(TaskLog::CreateNewTaskLog(*row));
        auto known = std::ranges::find(saved, row->TaskId, &TaskLog::TaskId);
        if (known == saved.end()) continue;
        // The status is taken over without a new check, so a completed task stays completed even
        // if the table has raised its target.
        task.TaskStatus = known->TaskStatus;
        for (RequirementProgress& requirement : task.Progress) {
            // Type and id must both match, otherwise the requirement starts at 0. The target is
            // read from the new row: 4 saved of 5 becomes 4 of 10 if the table now asks for 10.
            for (const RequirementProgress& before : known->Progress) {
                if (before.RequirementType == requirement.RequirementType &&
                    before.RequirementId == requirement.RequirementId)
                    requirement.CurrentValue = before.CurrentValue;
            }
        }
    }
    quest.BaseQuestRecord = &record;
}

} // namespace

void BaseQuestProvider::OnDataInitialized() {
    LoadRecord();
    InitInternal();
}

void BaseQuestProvider::LoadRecord() {
    if (!HasTable()) // keep saved quests when the table could not be read
        return Log::Error("[{0}] There is no table of these quests", EnumText(QuestProviderType));
    // Includes rewarded quests, which need their rows as well. The loop runs over a copied list,
    // so removing quests inside it is fine.
    for (const QuestManager::Quest& quest : quests.GetAllQuestsType(QuestProviderType, true)) {
        const BaseQuestRecord* record = GetQuestRecord(quest->QuestId);
        if (!record) {
            quests.RemoveQuest(quest->QuestId);
            Log::Warning("[{0}] Dropped saved quest '{1}' — no blueprint record for it.", EnumText(QuestProviderType),
                         quest->QuestId);
            continue;
        }
        SyncQuestTasks(*quest, *record);
        // The current task may have been removed from the table.
        auto& tasks = quest->TaskProgress;
        // If A is rewarded, B was in progress and has left the table, and C has not started, then
        // C is started. Without this no task of the quest would be in progress.
        auto next = std::ranges::find(tasks, QuestStatus::NotStarted, &TaskLog::TaskStatus);
        if (quest->QuestStatus == QuestStatus::InProgress && next != tasks.end() &&
            std::ranges::find(tasks, QuestStatus::InProgress, &TaskLog::TaskStatus) == tasks.end())
            quests.UpdateTaskStatus(quest, *next, QuestStatus::InProgress);
    }
    // Restore skips quests without a row, so archived ones get theirs here. Those missing from the
    // table stay in the archive, unlike the active ones above.
    for (const QuestManager::Quest& quest : quests.GetAllArchived(QuestProviderType)) {
        if (const BaseQuestRecord* record = GetQuestRecord(quest->QuestId)) SyncQuestTasks(*quest, *record);
    }
}

QuestManager::Quest BaseQuestProvider::GiveNewQuest(const std::string& questId) {
    const BaseQuestRecord* record = GetQuestRecord(questId);
    // An unknown id throws, so a null result from this method means that the quest was already
    // rewarded.
    if (!record) throw Error("There is no quest {0}", questId);
    return quests.CheckToAddNewQuest(questId, QuestProviderType, *record);
}

void BaseQuestProvider::CheckToStartQuest(const std::string& questId) {
    const QuestManager::Quest quest = GiveNewQuest(questId);
    // Only a quest that has not started goes on, which makes repeated calls for the same quest
    // harmless.
    if (!quest || quest->QuestStatus != QuestStatus::NotStarted) return;
    quests.SetQuestStatus(quest, QuestStatus::InProgress);
    auto task = std::ranges::find(quest->TaskProgress, QuestStatus::InProgress, &TaskLog::TaskStatus);
    if (task != quest->TaskProgress.end()) SetupTaskContext(*task);
}

void BaseQuestProvider::StartAllTasks(const std::string& questId) {
    const QuestManager::Quest quest = quests.GetQuest(questId);
    if (!quest) return;
    for (TaskLog& task : quest->TaskProgress) {
        // Starts tasks that are NotStarted or Failed; completed and rewarded ones keep their
        // status.
        if (task.TaskStatus != QuestStatus::InProgress && !task.IsCompleted())
            quests.UpdateTaskStatus(quest, task, QuestStatus::InProgress);
    }
}

// ---- Main quests

const BaseQuestRecord* MainQuestProvider::GetNextQuest(const std::string& finished) const {
    const MainQuestRecord* record = table.TryGetValue(finished);
    if (!record) return nullptr;
    // Capped at the last index: with ten rows numbered 0 to 9, finishing 9 gives 9 again. That is
    // the finished quest itself, which CheckToStartQuest leaves alone because it is no longer
    // NotStarted.
    const int next = std::min(record->QuestIndex + 1, static_cast<int>(table.Count()) - 1);
    for (const auto& [id, row] : table) {
        if (row.QuestIndex == next) return &row;
    }
    return nullptr;
}

// ---- Player levels

// Also pays levels that were reached before levels had rewards.
void PlayerLevelAchievementProvider::InitInternal() {
    StartAll();
    // CheckToCompleteQuest moves each quest out of the active map, which the copied list allows
    // during the loop.
    for (const QuestManager::Quest& quest : quests.GetAllQuestsType(QuestProviderType)) {
        if (quest->QuestStatus == QuestStatus::Completed) quests.CheckToCompleteQuest(quest->QuestId);
    }
}

// ---- Side quests

SideQuestProvider::SideQuestProvider(QuestManager& quests, const SideQuestBlueprint& table,
                                     std::vector<std::shared_ptr<IActionHandle>> questContexts)
    : QuestProviderOf(QuestProviderType::Side, quests, table),
      questContexts(MapByKey(questContexts, &IActionHandle::Type)) {}

void SideQuestProvider::SetupTaskContext(const TaskLog& task) {
    const auto* record = dynamic_cast<const SideQuestTaskRecord*>(task.TaskRecord);
    if (!record) return;
    // The row lists contexts for each task status. A status without an entry and a context type
    // without a handler are passed over. The handlers are started one after another without
    // waiting for any to finish.
    auto state = record->TaskSates.find(task.TaskStatus);
    if (state == record->TaskSates.end()) return;
    for (const QuestContextRecord& context : state->second.QuestContext) {
        auto handler = questContexts.find(context.QuestContextType);
        if (handler != questContexts.end()) handler->second->Process(context.QuestContextData).Forget();
    }
}

// ---- Daily quests

void DailyQuestProvider::InitInternal() {
    lifetime = CancelSource(); // also called when another save is loaded
    Watch().Forget();
}

Task<> DailyQuestProvider::Watch() {
    while (true) {
        // The wait comes first, so the list is not filled at once when a save is loaded.
        co_await DelayReal(1, lifetime.Token());
        CheckFillQuestInterval();
    }
}

void DailyQuestProvider::CheckFillQuestInterval() {
    const DateTime now = Clock::Now();
    const double elapsed = (now - held.GetLastSpawnTime()).TotalSeconds();
    // Assigned directly, since held.SaveSpawnTime never moves the time back. The negative elapsed
    // time then ends this call at the next check.
    if (elapsed < 0) held.Data->SaveSpawnTime = now; // the device's clock was ahead and has been corrected
    // An interval of zero or less turns the filling off and keeps the division below from dividing
    // by zero.
    if (config.TimeToSpawnDailyQuest <= 0 || elapsed < config.TimeToSpawnDailyQuest) return;
    const double most = config.MaximumDailyQuestCount;
    // With an interval of 3600 seconds and 9000 elapsed, 2.5 is cut to 2 quests. The limit is
    // applied before the conversion, so a very long absence cannot overflow the int.
    int count = static_cast<int>(std::min(elapsed / config.TimeToSpawnDailyQuest, most));
    // Saved even when the list is full, so that waiting with a full list does not store up quests.
    // The unused part of an interval, 1800 seconds in the example above, is dropped as well.
    held.SaveSpawnTime(now);
    if (held.IsFullQuest()) return;
    if (!held.IsGameOpened() && count > 0) {
        held.SetFirstOpen(true);
        count = config.FirstTimeDailyQuest;
    }
    CheckTimeToFillMoreQuest(count);
}

// The first eight rows are available from the start; each main quest unlocks one more.
void DailyQuestProvider::CheckTimeToFillMoreQuest(int count) {
    const QuestManager::Quest next = quests.GetCurrentMainQuestNotFinish();
    // If the current main quest has index 2, reached is 10 and rows 0 to 9 qualify. With no open
    // main quest, every row does.
    const int reached = next ? 8 + next->BaseQuestRecord->QuestIndex : std::numeric_limits<int>::max();
    const auto& ids = held.GetListQuestIds();
    std::vector<std::string> candidates;
    for (const auto& [id, record] : table) {
        if (record.QuestIndex < reached && std::ranges::find(ids, id) == ids.end()) candidates.push_back(id);
    }
    // Only free places are filled: with a maximum of 5 and 4 quests held, a count of 3 becomes 1.
    count = std::min(count, config.MaximumDailyQuestCount - static_cast<int>(ids.size()));
    for (; count > 0 && !candidates.empty(); --count) {
        const auto drawn = candidates.begin() + Random::Shared().NextInt(0, static_cast<int>(candidates.size()));
        const std::string id = std::move(*drawn);
        // Removed from the candidates so that one fill cannot draw the same quest twice.
        candidates.erase(drawn);
        CheckToStartQuest(id);
        CheckToStartAllTaskOfQuest(id);
        held.AddQuest(id);
    }
    // Fired once for the whole batch, even if nothing was added.
    signals.Fire<AddOrRemoveQuestSignal>();
}

void DailyQuestProvider::ForceFillQuest(int count) {
    if (!held.IsFullQuest()) CheckTimeToFillMoreQuest(count);
}

// ---- QuestProviderServices

QuestProviderServices::QuestProviderServices(SignalBus& signals,
                                             std::vector<std::shared_ptr<BaseQuestProvider>> providers)
    : signals(signals) {
    for (auto& provider : providers) {
        if (!questProviders.emplace(provider->QuestProviderType, provider).second)
            throw Error("Two providers give quests of the kind {0}", EnumText(provider->QuestProviderType));
    }
}

// All main quests run from the start; this begins a main quest that a newer table has inserted.
void QuestProviderServices::Initialize() {
    subscriptions += signals.Subscribe<QuestChangeStatusSignal>([this](const QuestChangeStatusSignal& change) {
        const QuestLog& quest = *change.QuestLog;
        BaseQuestProvider* provider = Find(quest.QuestProviderType);
        // Starting the next quest below fires this signal again, with NotStarted and InProgress;
        // those nested calls end here.
        if (!provider || quest.QuestStatus != QuestStatus::Completed) return;
        // Runs for completed quests of every kind, before the main quests are chained.
        provider->OnQuestCompleted(quest.QuestId);
        if (quest.QuestProviderType != QuestProviderType::Main) return;
        const BaseQuestRecord* next = provider->GetNextQuest(quest.QuestId);
        if (!next) return;
        provider->CheckToStartQuest(next->Id);
        provider->CheckToStartAllTaskOfQuest(next->Id);
    });
}

// Null means that no provider handles this kind, and the forwarding methods below then do nothing.
// The map keeps ownership of the provider.
BaseQuestProvider* QuestProviderServices::Find(QuestProviderType type) const {
    auto found = questProviders.find(type);
    return found == questProviders.end() ? nullptr : found->second.get();
}

void QuestProviderServices::GiveQuestToUser(const std::string& questId, QuestProviderType type) {
    if (BaseQuestProvider* provider = Find(type)) provider->GiveNewQuest(questId);
}

void QuestProviderServices::StartQuest(QuestProviderType type, const std::string& questId) {
    if (BaseQuestProvider* provider = Find(type)) provider->CheckToStartQuest(questId);
}

void QuestProviderServices::SetupTaskContext(const TaskLog& task, QuestProviderType type) {
    if (BaseQuestProvider* provider = Find(type)) provider->SetupTaskContext(task);
}

} // namespace Game
