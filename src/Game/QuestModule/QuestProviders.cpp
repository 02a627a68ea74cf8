/*
 * Fits saved quests to the current quest table and then starts those the player should have.
 * OnDataInitialized fixes the order: LoadRecord drops or rebuilds what was saved, and only then
 * does InitInternal let the concrete provider start quests. Status changes go through
 * QuestManager, while the task lists are rebuilt directly in the quest log.
 */
#include "Game/QuestModule/QuestProviders.h"

#include "Engine/Base/Log.h"

namespace Game {

namespace {

// The tasks and requirements of the table, in its order, each as far as it was.
void SyncQuestTasks(QuestLog& quest, const BaseQuestRecord& record) {
    const auto rows = record.Tasks();
    std::vector<TaskLog> saved = std::exchange(quest.TaskProgress, {});
    // Saved tasks without an id take the one at the same position in the table; this must happen
    // before the search by id below.
    for (size_t i = 0; i < std::min(saved.size(), rows.size()); ++i) {
        if (saved[i].TaskId.empty()) saved[i].TaskId = rows[i]->TaskId;
    }
    for (const BaseTaskRecord* row : rows) {
        TaskLog& task = quest.TaskProgress.emplace_back(TaskLog::CreateNewTaskLog(*row));
        // With A completed in the save and B, A in the table, the result is a new B followed by a
        // completed A. Saved tasks that the table no longer has are dropped.
        auto known = std::ranges::find(saved, row->TaskId, &TaskLog::TaskId);
        if (known == saved.end()) continue;
        task.TaskStatus = known->TaskStatus;
        // Only the current value is carried over, matched by type and id; the rest stays as made
        // from the row.
        for (RequirementProgress& requirement : task.Progress) {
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
    for (const QuestManager::Quest& quest : quests.GetAllQuestsType(type, true)) {
        const BaseQuestRecord* record = GetQuestRecord(quest->QuestId);
        if (!record) {
            quests.RemoveQuest(quest->QuestId);
            Log::Warning("[{0}] Dropped saved quest '{1}' — no blueprint record for it.", EnumText(type),
                         quest->QuestId);
            continue;
        }
        SyncQuestTasks(*quest, *record);
        // The table may have lost the task that he was at.
        auto& tasks = quest->TaskProgress;
        auto next = std::ranges::find(tasks, QuestStatus::NotStarted, &TaskLog::TaskStatus);
        // Acts only if the quest runs and none of its tasks does: Completed, NotStarted,
        // NotStarted starts the second task.
        if (quest->QuestStatus == QuestStatus::InProgress && next != tasks.end() &&
            std::ranges::find(tasks, QuestStatus::InProgress, &TaskLog::TaskStatus) == tasks.end())
            quests.UpdateTaskStatus(quest, *next, QuestStatus::InProgress);
    }
}

// An unknown id throws instead of being skipped. Only a quest that has not started is set in
// progress, so repeated calls do not reset one that is running.
void BaseQuestProvider::CheckToStartQuest(const std::string& questId) {
    const BaseQuestRecord* record = GetQuestRecord(questId);
    if (!record) throw Error("There is no quest {0}", questId);
    QuestManager::Quest quest = quests.CheckToAddNewQuest(questId, type, *record);
    if (quest && quest->QuestStatus == QuestStatus::NotStarted) quests.SetQuestStatus(quest, QuestStatus::InProgress);
}

void MainQuestProvider::InitInternal() {
    for (const auto& [id, record] : table) {
        // Rewarded quests are passed over.
        if (!quests.IsQuestRewarded(id)) CheckToStartQuest(id);
    }
}

} // namespace Game
