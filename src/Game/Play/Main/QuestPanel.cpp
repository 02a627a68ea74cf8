/*
 * Shows one task of the current main quest and turns taps into claims or deep links.
 * ShowCurrentQuest is the hub: it fetches the quest and binds the item with callbacks that lead
 * back to ClaimReward and GotoQuest. Quest signals, screen changes and claims all pass through it.
 * `followedTask` remembers whose link was opened, so that the target's arrow goes when that task
 * is no longer in progress.
 */
#include "Game/Play/Main/QuestPanel.h"

#include "Engine/Base/Log.h"
#include "Engine/Entities/Worlds.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Game/Rules/Services/IRewardService.h"
#include "Game/Screens/InventoryModule/CommonServices.h"
#include "Game/Screens/QuestScreens/QuestRewardPopup.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// ---- Current task

namespace {
// The last task that is claimed brings the quest's own reward, too.
bool HasReward(const QuestLog& quest, const TaskLog& task) {
    if (!task.TaskRecord->RewardRecords.empty()) return true;
    // Counts the tasks that are done but not yet claimed. In a completed quest of three tasks with
    // two claimed, the count is 1 and the quest's reward comes with this claim; with one claimed
    // it is 2, and only the task's own records matter.
    const auto unclaimed = std::ranges::count(quest.TaskProgress, QuestStatus::Completed, &TaskLog::TaskStatus);
    return quest.QuestStatus == QuestStatus::Completed && unclaimed == 1 && quest.BaseQuestRecord &&
           !quest.BaseQuestRecord->QuestRewardRecords.empty();
}
} // namespace

void QuestItemPresenter::OnViewReady() {
    subscriptions += View->btnClaimReward->OnClick.Subscribe([this] {
        if (auto claim = onClaimReward) claim(); // a copy: claiming binds the next task
    });
    subscriptions += View->btnGotoQuest->OnClick.Subscribe([this] {
        if (onGotoQuest) onGotoQuest();
    });
}

void QuestItemPresenter::BindData(const QuestItemModel& model) {
    onClaimReward = model.OnClaimReward;
    // Everything that depends on the state is hidden first, so the early returns below leave no
    // button from the previous task.
    View->btnGotoQuest->Owner().SetActive(false);
    View->btnClaimReward->Owner().SetActive(false);
    View->uiEffect->SetActive(false);
    View->imgTarget->Owner().SetActive(model.QuestLog != nullptr);
    View->imgProgress->Owner().Parent()->SetActive(model.QuestLog != nullptr);
    if (!model.QuestLog) {
        Localize(View->txtDescription, DefaultTable, params.NoQuestText);
        View->txtProgress->Value = "";
        View->imgProgress->FillAmount = 0;
        return;
    }
    const auto& tasks = model.QuestLog->TaskProgress;
    // The first task that is in progress or completed wins, so an unclaimed reward is shown before
    // the tasks after it.
    auto task = std::ranges::find_if(tasks, [](const TaskLog& task) {
        return task.TaskStatus == QuestStatus::InProgress || task.TaskStatus == QuestStatus::Completed;
    });
    if (task == tasks.end()) return;

    const bool isDone = task->TaskStatus == QuestStatus::Completed;
    View->btnClaimReward->Owner().SetActive(isDone);
    if (isDone) View->imgReward->Sprite = HasReward(*model.QuestLog, *task) ? "gift" : "check";
    View->btnGotoQuest->Owner().SetActive(!isDone);
    View->uiEffect->SetActive(isDone);
    // The copied model shares ownership of the quest log, which keeps the list alive that `task`
    // refers to.
    onGotoQuest = [model, &task = *task] { model.OnGotoQuest(task); };
    Localize(View->txtDescription, DefaultTable, task->TaskRecord->Description);
    if (!task->TaskRecord->TaskIcon.empty()) View->imgTarget->Sprite = task->TaskRecord->TaskIcon;
    const TaskLog::Share share = task->ShownShare();
    View->txtProgress->Value = share.Text();
    View->imgProgress->FillAmount = share.Fill();
}

// ---- Quest tracker

void QuestManagerItemPresenter::OnViewReady() {
    item.SetView(*View->questItemView);
    subscriptions += View->questItemView->btnQuestLog->OnClick.Subscribe(
        [this] { screens.OpenScreen<QuestRewardPopupPresenter>().Forget(); });
}

void QuestManagerItemPresenter::BindData() {
    subscriptions += signals.Subscribe<RefreshQuestViewSignal>([this] {
        ShowCurrentQuest();
        // Checked after ShowCurrentQuest, which may just have ended the following; the signal is
        // for a task that is still being followed.
        if (!followedTask.empty()) signals.Fire(NextTargetSignal{});
    });
    subscriptions += screens.CurrentActiveScreen.Subscribe([this](const auto&) { ShowCurrentQuest(); });
}

void QuestManagerItemPresenter::ShowCurrentQuest() {
    QuestManager::Quest quest = quests.GetCurrentMainQuestNotFinish();
    auto isFollowed = [&](const TaskLog& task) {
        return task.TaskId == followedTask && task.TaskStatus == QuestStatus::InProgress;
    };
    // Following ends when the quest is gone, has been replaced, or the followed task has left the
    // InProgress state.
    if (!quest || std::ranges::none_of(quest->TaskProgress, isFollowed)) StopFollowing();
    // The claim callback holds the quest that was shown, so a tap claims from that one even if the
    // current main quest has changed since.
    item.Show({quest, [this, quest] { ClaimReward(quest); }, [this](const TaskLog& task) { GotoQuest(task); }});
}

void QuestManagerItemPresenter::GotoQuest(const TaskLog& task) {
    const std::string& link = task.TaskRecord->GoToTaskDeepLink;
    if (link.empty()) return Log::Info("Quest {0} has no deep link.", task.TaskId);
    // Must come before the next two lines: it clears `followedTask`, and later it could also
    // remove the target that the new link sets.
    StopFollowing();
    followedTask = task.TaskId;
    signals.Fire(DeepLinkSignal{link});
    CommonServices::ToggleEventSystem(0.5f).Forget();
}

void QuestManagerItemPresenter::StopFollowing() {
    // The id is cleared in any case, even if there is no point to remove. An empty id means that
    // nothing was followed, and a point set by something else stays.
    if (std::exchange(followedTask, {}).empty() || !tracking.HasTrackPoint(WorldMapRuntimeManager::LinkTarget)) return;
    if (World* world = DefaultWorld()) tracking.RemoveTrackingPoint(*world);
}

void QuestManagerItemPresenter::ClaimReward(const QuestManager::Quest& quest) {
    // One tap claims one task, the first that is completed. If none is left, the tap does nothing.
    auto task = std::ranges::find(quest->TaskProgress, QuestStatus::Completed, &TaskLog::TaskStatus);
    if (task == quest->TaskProgress.end()) return;
    AssetList won = quests.ClaimRewardWithoutPopup(quest->QuestId, task->TaskId);
    // Currencies fly to their counters; items are shown in the reward popup, also when a level-up comes with them.
    const bool hasThing = std::ranges::any_of(
        won, [](const auto& asset) { return asset->AssetType == StaticValue::AssetDefaultType::Item; });
    // `won` is moved from here, so the search for items has to be done before.
    TransactionResult paid(EventLocation(quest->QuestType), std::move(won));
    if (hasThing)
        rewards.ClaimAndShowPopup(std::move(paid), {}, true).Forget();
    else
        rewards.ClaimAndPlayVfx(std::move(paid), View->questItemView->btnClaimReward->Owner()).Forget();
    // Replaces the callback that led here. `quest` stays valid because the click handler runs its
    // own copy of that callback.
    ShowCurrentQuest();
}

} // namespace Game
