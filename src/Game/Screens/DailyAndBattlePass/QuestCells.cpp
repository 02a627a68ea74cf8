/*
 * Fills the list cells for daily and battle pass quests and carries out their claims. Each model
 * names its presenter through PresenterType, and the presenter casts the model back to that type.
 * Cells that contain a varying number of rows clone a template for each, add up the heights and
 * report the total through OnHeight. A claim first changes the quest's state in the managers, then
 * grants the rewards with their effect, and finally redraws the cell or fires signals that make
 * others refresh. Countdown texts run as loops that end when the cell is disposed or bound again.
 */
#include "Game/Screens/DailyAndBattlePass/QuestCells.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Clock.h"
#include "Engine/UI/EventSystem.h"
#include "Game/Data/Blueprints/Passes.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/QuestModule/Manager/SpawnedQuests.h"
#include "Game/Rules/QuestModule/QuestProviders.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Services/DateTimeExtension.h"
#include "Game/Rules/Services/IRewardService.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Screens/DailyAndBattlePass/DailyAndBattlePassScreen.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

constexpr float Gap = 20; // between quests, in units of the screen

// Appends without merging, so two rewards of the same currency stay two entries and are shown as
// two icons.
void AddRewards(std::vector<Asset>& to, const BaseTaskRecord& task) {
    for (const RewardRecord& reward : task.RewardRecords)
        to.emplace_back(reward.TaskRewardId, static_cast<float>(reward.TaskRewardValue), reward.TaskRewardType);
}
std::vector<Asset> QuestRewards(const BaseQuestRecord& quest) {
    std::vector<Asset> rewards;
    for (const QuestRewardRecord& reward : quest.QuestRewardRecords)
        rewards.emplace_back(reward.QuestRewardId, static_cast<float>(reward.QuestRewardValue), reward.QuestRewardType);
    return rewards;
}
// Gives each reward its own shared asset, independent of the list passed in; the quest type
// becomes the location of the transaction.
TransactionResult Won(const std::string& questType, const std::vector<Asset>& rewards) {
    AssetList assets;
    for (const Asset& reward : rewards) assets.push_back(std::make_shared<Asset>(reward));
    return TransactionResult(EventLocation(questType), std::move(assets));
}

// Clones `original` under `parent`, `y` below its top edge.
template<class T> T& CopyBelow(const T& original, Object& parent, float y) {
    T& copy = *original.Owner().Copy(&parent).template Get<T>();
    auto& rect = copy.Owner().template Require<RectTransform>();
    // With the pivot in the middle, y is the distance to the centre of the copy and not to its
    // upper edge. It is negated because positive positions point up.
    rect.Pivot = {0.5f, 0.5f};
    rect.AnchoredPosition = {0, -y};
    return copy;
}

} // namespace

// ---- Rewards

void RewardItemPresenter::BindData(const RewardItemModel& model) {
    View->imgIcon->Sprite = assets.GetIcon(model.RewardData.AssetId, model.RewardData.AssetType);
    View->imgBg->Sprite = assets.GetAssetRarityBg(model.RewardData);
    View->txtValue->Value = CurrenciesHelper::NumberFormat(model.RewardData.Amount);
    View->objComplete->SetActive(model.IsCompleted);
}

void RewardAdapter::Show(const std::vector<Asset>& assets, bool isTaken) {
    std::vector<RewardItemModel> items;
    for (const Asset& asset : assets) items.push_back({asset, isTaken});
    // There is one gap fewer than items: 3 items of size 100 with spacing 10 use 3 * 110 - 10 =
    // 320, which leaves 80 of a width of 400 as padding. Once the items are wider than the view,
    // the padding is 0 and the row starts at the edge.
    const float used = static_cast<float>(items.size()) * (ItemSize + Spacing) - Spacing;
    Padding.x = std::max(0.0f, Owner().Require<RectTransform>().Width() - used);
    InitItemAdapter(std::move(items));
}

// ---- Daily quest

void DailyQuestItemView::Show(const TaskLog& task, const std::vector<Asset>& rewards) {
    Localize(txtTitle, DefaultTable, task.TaskRecord->Description);
    Localize(title1, DefaultTable, task.TaskRecord->Description);
    const TaskLog::Share share = task.ShownShare();
    txtProgress->Value = share.Text();
    imgFillProgress->FillAmount = share.Fill();
    // A task without an icon leaves the image as it is.
    if (!task.TaskRecord->TaskIcon.empty()) imgIcon->Sprite = task.TaskRecord->TaskIcon;
    rewardAdapter->Show(rewards, task.TaskStatus == QuestStatus::Rewarded);
}

void DailyQuestItemPresenter::BindData(const DailyQuestItemModel& model) {
    const QuestLog& quest = *model.QuestLog;
    std::vector<Asset> all = QuestRewards(*quest.BaseQuestRecord);
    for (const TaskLog& task : quest.TaskProgress) AddRewards(all, *task.TaskRecord);
    // The cell shows the progress of the first task alone, so a daily quest needs at least one
    // task; the rewards of all its tasks are included.
    View->Show(quest.TaskProgress.front(), all);
    const bool isDone = quest.QuestStatus == QuestStatus::Completed;
    View->info->SetActive(!isDone);
    View->objCanClaim->SetActive(isDone);
    subscriptions += View->btnClaim->OnClick.Subscribe([this, quest = model.QuestLog] {
        // The status is read again at the tap, because it may have changed since the cell was
        // bound. A second tap finds it unchanged by the claim itself, which is why AnimationClaim
        // locks the input.
        if (quest->QuestStatus == QuestStatus::Completed) AnimationClaim(quest).Forget();
    });
}

// The quest counts as claimed before its animation starts, so nothing is granted twice.
Task<> DailyQuestItemPresenter::AnimationClaim(std::shared_ptr<QuestLog> quest) {
    // Lives in the coroutine, so input stays locked until the animation is over and the signals
    // are fired.
    const Subscription lock = EventSystem::Current().Lock();
    // Bound before the wait, so that the code after it does not go through a presenter that may be
    // gone by then.
    SignalBus& news = signals;
    // Collected before the quest is removed; the shared pointer parameter keeps the record
    // reachable until the coroutine ends.
    std::vector<Asset> all = QuestRewards(*quest->BaseQuestRecord);
    for (const TaskLog& task : quest->TaskProgress) AddRewards(all, *task.TaskRecord);
    quests.RemoveQuest(quest->QuestId);
    held.RemoveQuest(quest->QuestId);
    rewards.ClaimAndPlayVfx(Won(quest->BaseQuestRecord->QuestType, all), View->Owner()).Forget();

    // Shrinks towards the upper edge.
    auto& rect = View->Owner().Require<RectTransform>();
    // Moving the pivot alone would shift the cell, so the position makes up for it: at height 200
    // and pivot 0.5 it rises by 100, and the cell stays where it was.
    rect.AnchoredPosition.y += rect.Height() * (1 - rect.Pivot.y);
    rect.Pivot.y = 1;
    constexpr float seconds = 0.3f;
    Tween::Float(1, 0, seconds, [fold = View](float y) {
        // The view can be destroyed during the animation, hence the check in every step.
        if (fold) fold->Owner().SetLocalScale({1, y, 1});
    });
    co_await Delay(seconds);
    // Fired after the wait, because the screen answers by rebuilding the list, which would cut the
    // folding short.
    news.Fire<AddOrRemoveQuestSignal>();
    news.Fire<RefreshNoticeSignal>();
}

// ---- List of daily quests

namespace {

struct DailyQuestTitlePresenter final : DailyQuestAndBattlePassItemPresenter {
    void BindData(const std::shared_ptr<DailyQuestAndBattlePassItemModel>&) override {}
};

} // namespace

ItemPresenterType DailyQuestTileModel::PresenterType() const { return PresenterTypeOf<DailyQuestTitlePresenter>(); }
ItemPresenterType ListDailyQuestItemModel::PresenterType() const {
    return PresenterTypeOf<ListDailyQuestItemPresenter>();
}

void ListDailyQuestItemPresenter::BindData(const std::shared_ptr<DailyQuestAndBattlePassItemModel>& model) {
    ShowTime().Forget();
    Localize(Parts().txtRemainingQuests, DefaultTable, Texts::DailyAndBattlePassRemainingFormat, held.GetRemainQuest());
    subscriptions += Parts().btnRefill->OnClick.Subscribe([this] { Refill(); });
    const auto& today = static_cast<const ListDailyQuestItemModel&>(*model);
    // The height depends on the number of quests, so it is known and reported only after the rows
    // exist.
    const float height = InitQuestList();
    if (today.OnHeight) today.OnHeight(today.Index, height);
}

void ListDailyQuestItemPresenter::Dispose() {
    // Ends the countdown before the base class lets go of the view that it writes to.
    shown = {};
    for (auto& item : items) item->Dispose();
    DailyQuestAndBattlePassItemPresenter::Dispose();
}

Task<> ListDailyQuestItemPresenter::ShowTime() {
    // Replaces the token source, so that a loop from an earlier binding stops and two never write
    // to the same text.
    shown = {};
    for (const CancelToken token = shown.Token(); View; co_await DelayReal(1, token))
        Parts().txtTime->Value = held.GetTimeSpawnToSpawnNewQuest();
}

float ListDailyQuestItemPresenter::InitQuestList() {
    ListDailyQuestItemView& view = Parts();
    view.group->DestroyChildren();
    items.clear();
    // Rows are placed by their centre, so the first starts half a row down. With a template and
    // rows of 200, the centres are at 100 and 320, y ends at 540 and the result is 660.
    float y = view.desRect->Height() / 2;
    for (const QuestManager::Quest& quest : quests.GetAllQuestsType(QuestProviderType::Daily)) {
        auto& item = CopyBelow(*view.dailyQuestItemView, *view.group, y);
        items.push_back(container.Create<DailyQuestItemPresenter>());
        items.back()->SetView(item);
        items.back()->Show({quest});
        y += item.Owner().Require<RectTransform>().Height() + Gap;
    }
    if (!items.empty()) return y + 120;
    // Without quests a notice takes the place of the rows. At a template height of 200, y is still
    // 100: the notice sits at -80 and the height is 200 + 60 + 100 = 360.
    auto& nothing = view.txOutOfQuestPrefab->Copy(&*view.group).Require<RectTransform>();
    nothing.AnchoredPosition = {0, Gap - y};
    return view.desRect->Height() + 60 + y;
}

void ListDailyQuestItemPresenter::Refill() {
    if (held.IsFullQuest()) return toasts.ShowText(Texts::ToastMesDailyQuestFull);
    // Captures the provider and not this, as the list may be rebuilt and this cell disposed while
    // the popup is open.
    OpenQuestRefill(screens, [&provider = provider](int count) { provider.ForceFillQuest(count); });
}

// ---- Battle pass quests

ItemPresenterType HeaderBattlePassItemModel::PresenterType() const {
    return PresenterTypeOf<HeaderBattlePassItemPresenter>();
}
ItemPresenterType BattlePassItemModel::PresenterType() const { return PresenterTypeOf<BattlePassItemPresenter>(); }

void HeaderBattlePassItemPresenter::BindData(const std::shared_ptr<DailyQuestAndBattlePassItemModel>&) {
    ShowTime().Forget();
}
void HeaderBattlePassItemPresenter::Dispose() {
    shown = {};
    DailyQuestAndBattlePassItemPresenter::Dispose();
}

Task<> HeaderBattlePassItemPresenter::ShowTime() {
    shown = {};
    for (const CancelToken token = shown.Token(); View; co_await DelayReal(1, token)) {
        std::string text; // empty between two seasons
        // The first season in the map's order that has not ended supplies the time; the search
        // runs anew each second, so the text moves on to the next one by itself.
        for (const auto& [id, season] : seasons) {
            const TimeSpan left = NormalizeUtc(season.EndTime) - Clock::UtcNow();
            if (left.Ticks <= 0) continue;
            text = SeasonTimeText(left);
            break;
        }
        static_cast<HeaderBattlePassItemView&>(*View).txtTime->Value = text;
    }
}

void BattlePassItemPresenter::BindData(const std::shared_ptr<DailyQuestAndBattlePassItemModel>& model) {
    // The cast is unchecked and relies on BattlePassItemModel::PresenterType being what pairs this
    // presenter with its model.
    shown = std::static_pointer_cast<BattlePassItemModel>(model);
    subscriptions += Parts().btnExpand->OnClick.Subscribe([this] {
        shown->IsExpanded = !shown->IsExpanded;
        // Stored in the manager as well, since the model is replaced when the screen rebuilds its
        // list.
        passes.CheckAddOrRemoveExpandedQuest(shown->QuestLog->QuestId, shown->IsExpanded);
        ShowTasks();
    });
    subscriptions += Parts().battlePassInfoItemView->btnClaim->OnClick.Subscribe([this] { ClaimQuest(); });
    ShowQuest();
    ShowTasks();
}

void BattlePassItemPresenter::ShowQuest() {
    const QuestLog& quest = *shown->QuestLog;
    BattlePassInfoItemView& info = *Parts().battlePassInfoItemView;
    Localize(info.txtTitle, DefaultTable, static_cast<const BattlePassQuestRecord&>(*quest.BaseQuestRecord).Title);
    const auto& rewards = quest.BaseQuestRecord->QuestRewardRecords;
    // The cell has room for the first reward, while ClaimQuest grants them all. Without rewards,
    // text and icon keep their previous content.
    if (!rewards.empty()) {
        info.txtValue->Value = std::to_string(rewards.front().QuestRewardValue);
        info.imgRewardIcon->Sprite = assets.GetIcon(rewards.front().QuestRewardId, rewards.front().QuestRewardType);
    }
    const bool isRewarded = quest.QuestStatus == QuestStatus::Rewarded;
    info.btnClaim->Owner().SetActive(quest.QuestStatus == QuestStatus::Completed);
    // Completed covers both states after the last task: the claim button shows before the reward
    // is taken, objReward after it.
    info.objCompleted->SetActive(isRewarded || quest.QuestStatus == QuestStatus::Completed);
    info.objReward->SetActive(isRewarded);
}

// Rebuilds the rows from scratch, so it serves expanding, collapsing and a changed task status
// alike.
void BattlePassItemPresenter::ShowTasks() {
    BattlePassItemView& view = Parts();
    view.bg->SetActive(shown->IsExpanded);
    if (view.arrow) view.arrow->SetLocalScale({1, shown->IsExpanded ? -1.f : 1.f, 1});
    view.questElementGroup->DestroyChildren();
    float height = view.battlePassInfoItemView->Owner().Require<RectTransform>().Height();
    if (shown->IsExpanded) {
        // A header of 150 puts the first row's centre at 250. One row of 200 moves y to 470, and
        // the cell becomes 410 high; collapsed it is 150.
        float y = height + 100;
        for (const TaskLog& task : shown->QuestLog->TaskProgress) {
            auto& row = CopyBelow(*view.battlePassElementView, *view.questElementGroup, y);
            std::vector<Asset> won;
            AddRewards(won, *task.TaskRecord);
            row.Show(task, won);
            row.info->SetActive(task.TaskStatus == QuestStatus::InProgress);
            row.objCanClaim->SetActive(task.TaskStatus == QuestStatus::Completed);
            row.obRewarded->SetActive(task.TaskStatus == QuestStatus::Rewarded);
            Localize(row.txtTitle2, DefaultTable, task.TaskRecord->Description);
            // Holds references to the task and the row, so the handler is valid as long as both
            // exist; the row goes with the next ShowTasks.
            row.btnClaim->OnClick.Add([this, &task, &row] { ClaimTask(task, row.Owner()); });
            y += row.Owner().Require<RectTransform>().Height() + Gap;
        }
        height = y - 60;
    }
    if (shown->OnHeight) shown->OnHeight(shown->Index, height);
}

void BattlePassItemPresenter::ClaimQuest() {
    const QuestLog& quest = *shown->QuestLog;
    if (quest.QuestStatus != QuestStatus::Completed) return;
    // The status changes before the rewards are granted, so a repeated tap stops at the check
    // above.
    quests.SetQuestStatus(shown->QuestLog, QuestStatus::Rewarded);
    rewards
        .ClaimAndPlayVfx(Won(quest.BaseQuestRecord->QuestType, QuestRewards(*quest.BaseQuestRecord)),
                         Parts().battlePassInfoItemView->Owner())
        .Forget();
    ShowQuest();
}

void BattlePassItemPresenter::ClaimTask(const TaskLog& task, Object& row) {
    if (task.TaskStatus != QuestStatus::Completed) return;
    std::vector<Asset> won;
    AddRewards(won, *task.TaskRecord);
    quests.UpdateTaskStatus(shown->QuestLog->QuestId, task.TaskId, QuestStatus::Rewarded);
    // Must precede ShowTasks, which destroys the row that the effect starts from. A task without
    // rewards just changes its status.
    if (!won.empty()) rewards.ClaimAndPlayVfx(Won("battlepass", won), row).Forget();
    ShowTasks();
    signals.Fire<RefreshNoticeSignal>();
}

} // namespace Game
