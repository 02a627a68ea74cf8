/*
 * Gives the console its commands for quests and the tutorial. There are two ways to move a quest
 * on: firing a tracking signal, as if the player had done the deed, or setting a task's status
 * directly in QuestManager. Commands that take both a quest and a task id go through FindTask,
 * which throws when either is unknown.
 */
#include "Debug/Console/Commands.h"
#include "Debug/Console/UserProfilePreset.h"
#include "Foundation/TutorialSystem/TutorialBlueprint.h"
#include "Game/Rules/QuestModule/TrackingQuestServices.h"

namespace Debug {

namespace {

// Handles one requirement per run: the first open one of the first task in progress. A task with
// three open requirements therefore needs up to three runs. With nothing open it ends silently.
void FinishCurrentTask() {
    const QuestManager::Quest quest = Get<QuestManager>().GetCurrentMainQuestNotFinish();
    if (!quest) return;
    const auto task = std::ranges::find(quest->TaskProgress, QuestStatus::InProgress, &TaskLog::TaskStatus);
    if (task == quest->TaskProgress.end()) return;
    const auto open = std::ranges::find_if(
        task->Progress, [](const RequirementProgress& requirement) { return !requirement.IsCompleted(); });
    if (open == task->Progress.end()) return;
    Fire(TrackingQuestSignal{open->RequirementType, {open->RequirementId}, open->RequirementValue()});
    Log::Info("{0}", task->TaskRecord->GoToTaskDeepLink);
}

std::pair<QuestManager::Quest, TaskLog*> FindTask(const std::string& questId, const std::string& taskId) {
    auto& quests = Get<QuestManager>();
    QuestManager::Quest quest = quests.GetQuest(questId);
    // Quests whose reward was taken are kept apart from the others, so they are searched second.
    if (!quest) quest = quests.GetQuestRewarded(questId);
    if (!quest) throw Error("The player does not have the quest \"{0}\"", questId);
    const auto task = std::ranges::find(quest->TaskProgress, taskId, &TaskLog::TaskId);
    if (task == quest->TaskProgress.end()) throw Error("The quest \"{0}\" has no task \"{1}\"", questId, taskId);
    // The task pointer leads into the quest's own list, so it is returned with the quest and holds
    // only while that list is unchanged.
    return {quest, &*task};
}

void CompleteTask(const std::string& taskId, const std::string& questId) {
    const auto [quest, task] = FindTask(questId, taskId);
    Get<QuestManager>().UpdateTaskStatus(quest, *task, QuestStatus::Completed);
    // The status alone does not run the completion flow, so it is started here, after the status
    // is set.
    Get<TrackingQuestServices>().HandleCompleteTaskFlow(quest, *task);
}

Task<> SkipTo(std::string taskId, std::string questId) {
    // Used as a check, so that wrong ids throw before any skipping starts.
    const auto [quest, task] = FindTask(questId, taskId);
    // FindTask also accepts rewarded quests, so finished ones have to be turned away here.
    if (Get<QuestManager>().IsQuestDone(questId)) throw Error("The quest \"{0}\" is done already", questId);
    co_await UserProfilePresetService::SkipToMainQuestTask(questId, taskId);
}

void SkipTask(const std::string& taskId) {
    for (const QuestManager::Quest& quest : Get<QuestManager>().GetAllQuestsType(QuestProviderType::Main)) {
        const auto task = std::ranges::find(quest->TaskProgress, taskId, &TaskLog::TaskId);
        // Stops at the first main quest holding the task and sets its status, without the
        // completion flow that CompleteTask starts.
        if (task != quest->TaskProgress.end())
            return Get<QuestManager>().UpdateTaskStatus(quest, *task, QuestStatus::Completed);
    }
    throw Error("No main quest has the task \"{0}\" open", taskId);
}

} // namespace

Commands QuestCommands() {
    return {
        {"SpawnNewDailyQuest", "", [] { Get<DailyQuestProvider>().CheckTimeToFillMoreQuest(1); }},
        {"RefreshQuestView", "", [] { Fire<RefreshQuestViewSignal>(); }},
        {"FireTrackingQuestSignal", "requirementType requirementId requirementValue",
         [](const std::string& type, const std::string& id, int value) {
             Fire(TrackingQuestSignal{type, {id}, value});
         }},
        {"FinishCurrentTaskOnMainQuest", "", FinishCurrentTask},
        {"CompleteMainQuest", "taskId questId", CompleteTask},
        {"SkipToMainQuest", "taskId questId:MainQuest", SkipTo},
        {"SkipMainQuestTask", "taskId", SkipTask},
        {"TutorialSetEnable", "value=false", [](bool value) { TutorialBlueprint::SetEnableFTUE(value); }},
        {"TutorialFinishFTUEAtStep", "step=100", [](int step) { UserProfilePresetService::SetupTutorial(step); }},
    };
}

} // namespace Debug
