/*
 * Shows a task of the current main quest with its progress, and lets the player claim its reward.
 * The panel fetches the quest again on a refresh signal or a change of the active screen, and
 * hands it to the item presenter together with a claim callback. A claim goes back to the panel,
 * which takes the reward, passes it on as a payout and shows the quest anew.
 */
#include "Game/UIFeatures/MainScreen/QuestPanel.h"

#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// ---- The task

void QuestItemPresenter::OnViewReady() {
    subscriptions += View->btnClaimReward->OnClick.Subscribe([this] {
        // Called through a copy, because the claim binds this item again and so replaces
        // onClaimReward while the function is still running.
        if (auto claim = onClaimReward) claim(); // which shows the next task here
    });
}

void QuestItemPresenter::BindData(const QuestItemModel& model) {
    onClaimReward = model.OnClaimReward;
    View->btnGotoQuest->Owner().SetActive(false); // until something can lead him there
    View->btnClaimReward->Owner().SetActive(false);
    View->uiEffect->SetActive(false);
    View->imgTarget->Owner().SetActive(model.QuestLog != nullptr);
    if (!model.QuestLog) {
        Localize(View->txtDescription, DefaultTable, params.NoQuestText);
        View->txtProgress->Value = "";
        View->imgProgress->FillAmount = 0;
        return;
    }
    const auto& tasks = model.QuestLog->TaskProgress;
    auto task = std::ranges::find_if(tasks, [](const TaskLog& task) {
        return task.TaskStatus == QuestStatus::InProgress || task.TaskStatus == QuestStatus::Completed;
    });
    if (task == tasks.end()) return;

    const bool isDone = task->TaskStatus == QuestStatus::Completed;
    View->btnClaimReward->Owner().SetActive(isDone);
    View->uiEffect->SetActive(isDone);
    Localize(View->txtDescription, DefaultTable, task->TaskRecord->Description);
    if (!task->TaskRecord->TaskIcon.empty()) View->imgTarget->Sprite = task->TaskRecord->TaskIcon;
    // The target is at least 1, so the division below is never by zero, and the current value is
    // capped at it: 7 of 5 reads "5/5" with a full bar. Without progress entries it reads "0/1".
    const int target = task->Progress.empty() ? 1 : std::max(task->Progress.front().RequirementValue(), 1);
    const int current = task->Progress.empty() ? 0 : std::min(task->Progress.front().CurrentValue, target);
    View->txtProgress->Value = Format("{0}/{1}", current, target);
    View->imgProgress->FillAmount = static_cast<float>(current) / static_cast<float>(target);
}

// ---- The panel

void QuestManagerItemPresenter::BindData() {
    subscriptions += signals.Subscribe<RefreshQuestViewSignal>([this] { ShowCurrentQuest(); });
    subscriptions += screens.CurrentActiveScreen.Subscribe([this](const auto&) { ShowCurrentQuest(); });
}

void QuestManagerItemPresenter::ShowCurrentQuest() {
    QuestManager::Quest quest = quests.GetCurrentMainQuestNotFinish();
    // The callback keeps its own copy of the quest, so a tap claims for the quest that was on
    // show.
    item.Show({quest, [this, quest] { ClaimReward(quest); }});
}

void QuestManagerItemPresenter::ClaimReward(const QuestManager::Quest& quest) {
    // Looked up again at the tap; if no task is completed by then, nothing is claimed.
    auto task = std::ranges::find(quest->TaskProgress, QuestStatus::Completed, &TaskLog::TaskStatus);
    if (task == quest->TaskProgress.end()) return;
    AssetList won = quests.ClaimRewardWithoutPopup(quest->QuestId, task->TaskId);
    transactions.ReceivePayouts(TransactionResult(EventLocation(quest->QuestType), std::move(won))).Forget();
    ShowCurrentQuest();
}

} // namespace Game
