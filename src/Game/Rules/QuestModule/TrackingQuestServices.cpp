/*
 * Adds each deed to saved totals at once and queues it, then applies the queue to running quests
 * from `LateTick`. Requirements of type `Total` read their value from the saved totals, while
 * others add up only the deeds applied to their task. When a requirement is met,
 * `HandleCompleteTaskFlow` checks the whole task and starts the next one. A task reported as in
 * progress goes through `CatchUp`, so earlier deeds may complete it immediately and move the quest
 * on again.
 */
#include "Game/Rules/QuestModule/TrackingQuestServices.h"

#include "Engine/Async/Loop.h"
#include "Engine/Data/CsvRecords.h"
#include "Foundation/TutorialSystem/TutorialBlueprint.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

SAVED_RECORD(TrackingQuestData)

namespace {

// With a flush every 0.1 s, at most about 200 deeds a second are applied; the rest wait in order.
constexpr int MaxPerFlush = 20;
constexpr double FlushInterval = 0.1; // seconds, also while the game is paused

// False without a table row, which `IsRequirementMatch` refuses too, so such a requirement keeps
// its saved value.
bool CountsAllThatWasDone(const RequirementProgress& requirement) {
    return requirement.RequirementRecord && requirement.RequirementRecord->TrackingType == TrackingType::Total;
}

// Adds without overflow.
int Plus(int total, int amount) {
    // The sum is made in 64 bits and then limited: 2147483647 plus 1 stays 2147483647. Wrapping
    // round would give a negative count, which fails the task.
    return static_cast<int>(
        std::clamp<int64_t>(int64_t(total) + amount, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

// Optional condition of a requirement. An unreadable one is never met.
bool ConditionHolds(const QuestRequirement& row, const TrackingQuestSignal& deed, const QuestManager& quests) {
    // Rows of the plain type have no condition, and neither do rows with an empty condition id;
    // both hold.
    const auto* condition = dynamic_cast<const QuestRequirementWithCondition*>(&row);
    if (!condition || condition->RequirementConditionId.empty()) return true;
    const std::string& data = condition->RequirementConditionData;
    // Compares the value of this one deed, not the progress so far: with data "5", reaching level
    // 5 counts and reaching level 6 does not.
    if (condition->RequirementConditionId == "check_level_equal") return ParseInt(data) == deed.RequirementValue;
    // All main quests run from the start; with this condition, a task counts only what is done after another quest.
    if (condition->RequirementConditionId == "check_quest_done") return quests.IsQuestDone(data);
    if (condition->RequirementConditionId == "check_ftue_enable") {
        bool isWanted = false;
        return ReadCell(TypeOf<bool>(), &isWanted, data) && isWanted == TutorialBlueprint::EnableFTUE();
    }
    // An unknown condition id blocks the deed.
    return false;
}

// A row without an id accepts any deed of its type. A deed with the ids {"wolf"} matches rows with
// "wolf" or no id, but not "bear".
bool IsRequirementMatch(const RequirementProgress& requirement, const TrackingQuestSignal& deed,
                        const QuestManager& quests) {
    const QuestRequirement* row = requirement.RequirementRecord;
    return row && row->RequirementType == deed.RequirementType &&
           (row->RequirementId.empty() || std::ranges::count(deed.RequirementIds, row->RequirementId)) &&
           ConditionHolds(*row, deed, quests);
}

} // namespace

// Subscribing comes before the loop, so that task changes reported while it runs are handled too.
void TrackingQuestServices::OnDataInitialized() {
    subscriptions += signals.Subscribe<TrackingQuestSignal>([this](const auto& deed) { OnTrackingQuest(deed); });
    subscriptions += signals.Subscribe<TaskChangeStatusSignal>([this](const TaskChangeStatusSignal& change) {
        if (change.TaskLog->TaskStatus == QuestStatus::InProgress) CatchUp(change.QuestLog, *change.TaskLog);
    });
    for (const QuestManager::Quest& quest : RunningQuests()) {
        for (TaskLog& task : quest->TaskProgress) {
            if (task.TaskStatus == QuestStatus::InProgress) CatchUp(quest, task);
        }
    }
}

// Returns a copy, since completing tasks adds and removes quests.
QuestManager::Quests TrackingQuestServices::RunningQuests() {
    QuestManager::Quests running;
    for (const auto& [id, quest] : quests.QuestJournal().Quests) {
        // The shared pointer keeps the quest alive for the caller even if it leaves the journal
        // meanwhile.
        if (quest->QuestStatus == QuestStatus::InProgress) running.push_back(quest);
    }
    return running;
}

// ---- Totals. The empty id counts all ids together.

void TrackingQuestServices::OnTrackingQuest(const TrackingQuestSignal& deed) {
    auto& totals = Data->TrackingCached[deed.RequirementType];
    auto add = [&](const std::string& id) { totals[id] = Plus(totals[id], deed.RequirementValue); };
    // A deed of value 1 with ids "a" and "b" adds 1 to each of them but only 1 to the common
    // total.
    add("");
    for (const std::string& id : deed.RequirementIds) {
        // An empty id was counted just above and would count twice.
        if (!id.empty()) add(id);
    }
    waiting.push_back(deed);
}

// A requirement without a total yet starts from the quest's saved progress.
int TrackingQuestServices::TotalOf(const RequirementProgress& requirement) {
    auto& totals = Data->TrackingCached[requirement.RequirementType];
    // `emplace` leaves an existing total alone. With saved progress 7 and no total, the total
    // becomes 7; with a total of 12, the result is 12.
    return totals.emplace(requirement.RequirementId, requirement.CurrentValue).first->second;
}

void TrackingQuestServices::CatchUp(const QuestManager::Quest& quest, TaskLog& task) {
    bool isMet = false;
    for (RequirementProgress& requirement : task.Progress) {
        // Other requirements count from the start of their task and keep their value.
        if (!CountsAllThatWasDone(requirement)) continue;
        requirement.CurrentValue = TotalOf(requirement);
        isMet |= requirement.IsCompleted();
    }
    // One met requirement is enough to ask; the call changes nothing if the task as a whole is not
    // completed.
    if (isMet) HandleCompleteTaskFlow(quest, task);
}

// ---- Quest progress

void TrackingQuestServices::LateTick() {
    const double now = Loop::Current().RealTime();
    if (waiting.empty() || now < nextFlushTime) return;
    // Counted from now and not from the planned time, so a long frame is not followed by a burst
    // of flushes.
    nextFlushTime = now + FlushInterval;
    for (int i = 0; i < MaxPerFlush && !waiting.empty(); ++i) {
        // Taken off the queue before it is applied, since applying it may fire further deeds,
        // which then join at the end.
        const TrackingQuestSignal deed = std::move(waiting.front());
        waiting.pop_front();
        UpdateTaskProgress(deed);
    }
    // One refresh serves the whole batch. The flag is reset before firing, so a change made by a
    // listener is not lost.
    if (std::exchange(shouldUpdateQuestView, false)) signals.Fire<RefreshQuestViewSignal>();
}

void TrackingQuestServices::UpdateTaskProgress(const TrackingQuestSignal& deed) {
    for (const QuestManager::Quest& quest : RunningQuests()) {
        std::vector<TaskLog*> met; // completed after the loop, since completing one starts others
        for (TaskLog& task : quest->TaskProgress) {
            if (task.TaskStatus != QuestStatus::InProgress) continue;
            bool isMet = false;
            for (RequirementProgress& requirement : task.Progress) {
                if (!IsRequirementMatch(requirement, deed, quests)) continue;
                // A total may already include deeds that are still waiting, so it is read and not
                // added to. Otherwise progress 3 and a deed of 2 give 5.
                requirement.CurrentValue = CountsAllThatWasDone(requirement)
                                               ? TotalOf(requirement)
                                               : Plus(requirement.CurrentValue, deed.RequirementValue);
                shouldUpdateQuestView = true;
                // Progress 2 and a deed of -3 give -1, which fails the task.
                if (requirement.CurrentValue < 0) quests.UpdateTaskStatus(quest, task, QuestStatus::Failed);
                isMet |= requirement.IsCompleted();
            }
            // The status is checked again because the task may just have failed through one
            // requirement while another was met.
            if (isMet && task.TaskStatus == QuestStatus::InProgress) met.push_back(&task);
        }
        for (TaskLog* task : met) HandleCompleteTaskFlow(quest, *task);
    }
}

// Also accepts a task that is completed already: its check and actions are then skipped, and only
// the next task is considered.
void TrackingQuestServices::HandleCompleteTaskFlow(const QuestManager::Quest& quest, TaskLog& task) {
    if (!task.IsCompleted()) {
        quests.CheckTaskCompleted(quest, task);
        if (!task.IsCompleted()) return;
        providers.SetupTaskContext(task, quest->QuestProviderType);
    }
    // Only the first uncompleted task may start. If it is already running or has failed, later
    // tasks are left as they are.
    auto next = std::ranges::find_if_not(quest->TaskProgress, &TaskLog::IsCompleted);
    if (next == quest->TaskProgress.end() || next->TaskStatus != QuestStatus::NotStarted) return;
    // The actions run while the task is still `NotStarted`. The status change comes last because
    // it can lead to `CatchUp`, which may complete this task and call this method again.
    providers.SetupTaskContext(*next, quest->QuestProviderType);
    quests.UpdateTaskStatus(quest, *next, QuestStatus::InProgress);
}

} // namespace Game
