/*
 * Shows the current season's milestones, sells the next step and hands out rewards. Opening the
 * screen runs Refresh, which stores the player's level, sets up the purchase buttons and rebuilds
 * the list; the list and the progress line are both computed from that stored level. A claim or a
 * bought step changes the milestone manager and then fires RefreshNoticeSignal, which leads back
 * to Refresh, so the manager remains the source of all progress. The button on the main screen
 * reads the same manager.
 */
#include "Game/Screens/BattlePassScreens/BattlePassMileStoneScreen.h"

#include "Engine/Async/Loop.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/BattlePass/Signals.h"
#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/QuestModule/Manager/SpawnedQuests.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/IRewardService.h"
#include "Game/Rules/Services/TooltipControllerView.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Screens/BattlePassScreens/BattlePassPurchasePopup.h"
#include "Game/Screens/BattlePassScreens/BattlePassTransitionCoordinator.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// ---- Milestone cell

void BattlePassMileStoneItemPresenter::BindData(const BattlePassMileStoneItemModel& model) {
    const BattlePassMileStoneProgress& progress = *model.PassMileStoneProgress;
    BattlePassMileStoneItemView& view = *View;
    // Only the first reward is shown; a milestone without rewards gets an empty amount.
    const std::string amount =
        progress.RewardRecords.empty() ? "" : std::to_string(progress.RewardRecords.front().QuestRewardValue);
    for (const auto& text : {view.txtBattlePassLevel, view.txtCanClaim, view.txtNext})
        text->Value = std::to_string(progress.Level);
    for (const auto& text : {view.txtAmount, view.txtAmountCanClaim, view.txtAmountNext}) text->Value = amount;
    for (const auto& icon : {view.imgIcon, view.imgIconCanClaim, view.imgIconNext}) icon->Sprite = progress.Icon;
    for (const auto& ticket : {view.objPremium, view.objPremiumCanClaim, view.objPremiumNext})
        ticket->SetActive(progress.IsPremium);
    for (const auto& lock : {view.objIconLock1, view.objIconLock2, view.objIconLock3}) lock->SetActive(model.IsLocked);

    // Exactly one variant is active. A claimable milestone takes the golden one even if it is also
    // the current one; a claimed one uses one of the other two, with the blur on.
    const bool isReady = model.CanClaim && !model.IsClaimed;
    view.objCanClaimNext->SetActive(isReady);
    view.objCurrentLevel->SetActive(!isReady && model.IsCurrent);
    view.objNextLevel->SetActive(!isReady && !model.IsCurrent);
    view.objBlur->SetActive(model.IsClaimed);
    view.objBlurCurrent->SetActive(model.IsClaimed);
    // The handler keeps its own copy of the model, since the parameter need not outlive this call.
    // A tap on a cell that is not ready, or already claimed, shows the tooltip.
    subscriptions += view.btnClaim->OnClick.Subscribe([this, model, isReady] {
        const auto& onTap = isReady ? model.OnClaim : model.OnShowToolTip;
        if (onTap) onTap(*model.PassMileStoneProgress, View->Owner());
    });
}

// ---- Screen

void BattlePassMileStoneScreenPresenter::OnViewReady() {
    subscriptions += View->battlePassMileStoneAdapter->OnScrolled.Subscribe([this](Vector2) { SetFillMileStone(); });
    subscriptions += View->btnUnlockPremium->OnClick.Subscribe([this] {
        if (milestones.CurrentSeason()) Screens().OpenScreen<BattlePassPurchasePopupPresenter>().Forget();
    });
}

Task<> BattlePassMileStoneScreenPresenter::BindData() {
    const BattlePassMileStoneRecord* season = milestones.CurrentSeason();
    if (!season) {
        CloseView();
        return {};
    }
    // A purchase disables this button, and its completion handler does not enable it again once
    // the screen is closed, so each opening has to.
    View->btnUnlockNextMileStone->Button().Interactable = true;
    // Refresh is the argument and so runs first: the list has its cells before it scrolls to the
    // next level.
    View->battlePassMileStoneAdapter->ScrollTo(Refresh(), 0.5f);
    ShowTime(NormalizeUtc(season->EndTime)).Forget();
    subscriptions += Signals().Subscribe<RefreshNoticeSignal>([this] { Refresh(); });
    subscriptions += Signals().Subscribe<BattlePassRolloverStartedSignal>([this] { CloseView(); });
    return {};
}

// Setup comes first because it stores currentLevel, from which PrepareModel derives the target
// row. Without a season nothing is touched and the index is 0.
int BattlePassMileStoneScreenPresenter::Refresh() {
    const BattlePassMileStoneRecord* season = milestones.CurrentSeason();
    if (!season) return 0;
    Setup(*season);
    SetupPurchase(*season);
    return PrepareModel(*season);
}

void BattlePassMileStoneScreenPresenter::Setup(const BattlePassMileStoneRecord& season) {
    const auto [current, next] = milestones.GetCurrentAndNextProgress(1);
    const int points = milestones.Points();
    currentLevel = current->Level;
    View->txtLevel->Value = std::to_string(currentLevel);
    View->txtExp->Value = Format("{0}/{1}", points, next->XP);
    // The bar counts from zero points, unlike the ring on the main screen: 150 points with the
    // next milestone at 200 XP give 0.75. A milestone at 0 XP gives a full bar instead of a
    // division by zero.
    View->imgFillExp->FillAmount =
        next->XP > 0 ? std::clamp(static_cast<float>(points) / static_cast<float>(next->XP), 0.f, 1.f) : 1;
    Localize(View->txtDescription, DefaultTable, season.Description);
    View->txtUnlockAt->Value = std::to_string(season.UnlockPremiumAtLevel);

    auto weapon = std::make_shared<ItemAsset>(season.WeaponId, 1.f, AssetDefaultType::Item);
    weapon->Rarity = season.WeaponRarity;
    AssetItemView& card = *View->inventoryTabItemCardView;
    card.assetIcon->Sprite = assets.GetIcon(weapon->AssetId, weapon->AssetType);
    card.bgImage->Sprite = assets.GetAssetRarityBg(*weapon);
    // Setup runs on each refresh, so the handler is replaced; subscribing again would add one more
    // each time. The captured pointer keeps the weapon alive.
    card.btnShowInfo->OnClick.Replace([this, weapon] { info.ShowInfo(*weapon); });
}

// The first row is the starting level and has no reward.
int BattlePassMileStoneScreenPresenter::PrepareModel(const BattlePassMileStoneRecord& season) {
    const std::string& id = season.Id;
    const auto& rows = season.Progresses;
    // The level to reach next, capped at the last one: with levels 0 to 5, level 2 gives 3 and
    // level 5 gives 5. The season must have rows.
    const int target = std::min(currentLevel + 1, rows.back().Level);
    auto onClaim = [this, id](const BattlePassMileStoneProgress& row, Object& cell) { OnClaim(id, row, cell); };
    auto onShow = [this](const BattlePassMileStoneProgress& row, Object& cell) {
        if (!tooltips || row.RewardRecords.empty()) return;
        const QuestRewardRecord& reward = row.RewardRecords.front();
        const std::string name = assets.GetName(reward.QuestRewardId, reward.QuestRewardType),
                          words = assets.GetDescription(reward.QuestRewardId, reward.QuestRewardType);
        tooltips->ShowToolTip({DefaultTable, name}, {DefaultTable, words}, cell, row.Icon,
                              TooltipPositionType::ForceAbove);
    };
    std::vector<BattlePassMileStoneItemModel> cells;
    int place = 0;
    // Runs from the last row down to index 1, so the highest level comes first and the starting
    // row is left out. The place is overwritten until the rows drop below the target: for levels
    // 5, 4, 3, 2, 1 and target 3 it ends at 2, the cell of level 3.
    for (size_t i = rows.size(); i-- > 1;) {
        const BattlePassMileStoneProgress& row = rows[i];
        if (row.Level >= target) place = static_cast<int>(cells.size());
        // The cell keeps a pointer into the season record, which therefore has to outlive the
        // list. Once the last milestone's XP is reached, no cell is current.
        cells.push_back({&row, milestones.IsClaimAtProgress(id, row.Progress), milestones.CanClaim(row),
                         row.Level == target && milestones.Points() < row.XP,
                         row.IsPremium && !milestones.IsUnlockPremium(id), onClaim, onShow});
    }
    View->battlePassMileStoneAdapter->InitItemAdapter(std::move(cells));
    return place;
}

void BattlePassMileStoneScreenPresenter::SetupPurchase(const BattlePassMileStoneRecord& season) {
    const bool hasPass = milestones.IsUnlockPremium(season.Id);
    View->btnUnlockPremium->Owner().SetActive(!hasPass);
    View->txtPrice->Value = shop.GenerateCostText(season.PremiumPackageId);
    PurchaseOrder step;
    step.OpenRewardPopup = false;
    // Disabled until the list has moved to the step that was bought: a second tap would buy another one unseen.
    const Ref<Button> button = View->btnUnlockNextMileStone->Button();
    step.OnTap = [button] { button->Interactable = false; };
    step.OnFailed = [button](const Error&) {
        if (button) button->Interactable = true;
    };
    // The payment can finish after the screen is gone, so the manager and the signals are captured
    // on their own, and the screen's members are used only if self can still be locked.
    step.OnComplete = [this, self = weak_from_this(), button, &milestones = milestones,
                       &signals = Signals()](const TransactionResult&) {
        milestones.InstantUpdateMileStone(1, false);
        signals.Fire<RefreshNoticeSignal>();
        // Refresh is called here for its result, the index of the new next level.
        if (self.lock() && IsOpened())
            View->battlePassMileStoneAdapter->SmoothScrollTo(Refresh(), 0.5f, 0.5f, 0,
                                                             [button] { button->Interactable = true; });
    };
    View->btnUnlockNextMileStone->BindData(season.UnlockNextMileStonePackageId, std::move(step));
    // Steps are offered only to owners of the pass and below the last milestone: if that is at
    // 1000 XP, 999 points still allow a purchase and 1000 do not.
    const bool hasSteps = milestones.Points() < season.Progresses.back().XP;
    if (!hasPass || !hasSteps) View->btnUnlockNextMileStone->Owner().SetActive(false);
}

Task<> BattlePassMileStoneScreenPresenter::ShowTime(DateTime end) {
    shown = {};
    for (const CancelToken token = shown.Token(); View; co_await DelayReal(1, token)) {
        View->txtCoutDown->Value = Format("<color=#D02020>{0}</color>", SeasonEndText(end));
        SetFillMileStone();
    }
}

// Fills the line along the milestones up to the player's level, wherever the list is scrolled.
void BattlePassMileStoneScreenPresenter::SetFillMileStone() {
    const auto& list = *View->battlePassMileStoneAdapter;
    float fill = 0;
    auto middle = [](const RectTransform& rect) { return rect.ScreenRect().y + rect.ScreenRect().height / 2; };
    const float from = middle(*View->bottom), to = middle(*View->top);
    // The first visible cell at or below the player's level decides, which relies on the cells
    // coming from the top down. With the ends at 100 and 900 and the middle of that cell at 500,
    // the fill is 0.5. If all visible cells are above the player's level, it stays 0.
    for (const ListCell* cell : list.VisibleCells()) {
        const int level = list.Models()[static_cast<size_t>(cell->Index)].PassMileStoneProgress->Level;
        if (level > currentLevel) continue;
        fill = (middle(cell->Root->Require<RectTransform>()) - from) / (to - from);
        if (level < currentLevel) fill = 1; // the cell of the current level is further up
        break;
    }
    const bool isAtEnd = !list.Models().empty() && currentLevel >= list.Models().front().PassMileStoneProgress->Level;
    View->imgFillMileStone->FillAmount = isAtEnd ? 1 : std::clamp(fill, 0.f, 1.f);
}

// The milestone counts as claimed before any animation starts, so nothing is granted twice.
void BattlePassMileStoneScreenPresenter::OnClaim(const std::string& seasonId,
                                                 const BattlePassMileStoneProgress& progress, Object& cell) {
    AssetList won = milestones.ClaimRewardAtProgress(seasonId, progress.Progress);
    if (won.empty()) return;
    PlayEffect("season_gift");
    // Looked up before the list is moved into the result below.
    const bool hasItem = std::ranges::find(won, AssetDefaultType::Item, &Asset::AssetType) != won.end();
    namespace Location = StaticValue::Location;
    TransactionResult result(progress.IsPremium ? Location::BattlePassPremium : Location::BattlePass, std::move(won));
    if (hasItem)
        rewards.ClaimAndShowPopup(std::move(result), nullptr, true).Forget();
    else
        rewards.ClaimAndPlayVfx(std::move(result), cell).Forget();
    // Comes after the reward effect has been given the cell, because the refresh rebuilds the
    // list.
    Signals().Fire<RefreshNoticeSignal>(); // also refreshes this screen
}

// ---- Button on the main screen

void BattlePassButtonView::Show(const BattlePassMileStoneManager& milestones) {
    const bool isRunning = milestones.CurrentSeason();
    Owner().SetActive(isRunning);
    if (!isRunning) return;
    const auto [current, next] = milestones.GetCurrentAndNextProgress(1);
    // Progress between two milestones: 150 points between 100 and 200 XP give 50 of 100, half a
    // ring. A span of 0 shows a full one.
    const int span = next->XP - current->XP, done = milestones.Points() - current->XP;
    txtLevelBattlePass->Value = std::to_string(current->Level);
    imgBattlePassMileStoneFill->FillAmount =
        span > 0 ? std::clamp(static_cast<float>(done) / static_cast<float>(span), 0.f, 1.f) : 1;
}

void InstallBattlePassScreens(Container& project) {
    RegisterComponents<AssetItemView, BattlePassButtonView, BattlePassMileStoneAdapter, BattlePassMileStoneItemView,
                       BattlePassMileStoneScreenView, BattlePassPurchaseAdapter, BattlePassPurchaseItemView,
                       BattlePassPurchasePopupView>();
    RegisterScreens<BattlePassMileStoneScreenPresenter, BattlePassPurchasePopupPresenter>();
    project.Bind<BattlePassTransitionCoordinator>().NonLazy();
}

} // namespace Game
