/*
 * Runs the result popups of tower, mill and mine, from binding the rewards to leaving for the next
 * floor or home. In the tower popup, a tap, the countdown and a finished payment all end in GoOn
 * or OnClaimAndExit. The countdown stops while an advertisement or a key purchase is under way;
 * isBuying also blocks the way home during the purchase. The defender popup inherits all of this
 * and changes only its words and package. The mine popup has no countdown and leaves as soon as
 * its rewards are doubled.
 */
#include "Game/Screens/ClaimReward/ResultPopups.h"

#include "Engine/Async/Timers.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Screens/HeroScreens/HeroScreens.h"

namespace Game {

// ---- Tower and mill

TowerResultPopupPresenter::Words TowerResultPopupPresenter::ModeWords() const {
    return {Texts::TowerNextFloorCountdown, "tower", params.TowerDoubleRewardPackageId};
}

DefenderResultPopupPresenter::Words DefenderResultPopupPresenter::ModeWords() const {
    return {Texts::DefenderNextStageCountdown, "defender", params.DefenderDoubleRewardPackageId};
}

void TowerResultPopupPresenter::OnViewReady() {
    BaseClaimRewardPopupPresenter::OnViewReady();
    subscriptions += View->btnClose->OnClick.Subscribe([this] { OnClaimAndExit(); });
}

Task<> TowerResultPopupPresenter::BindData(const TowerResultPopupModel& model) {
    // Resets the state of an earlier run, in case the presenter is bound again.
    isBuying = false;
    countdownRemaining = 10;
    BaseClaimRewardPopupPresenter::BindData(model).Forget();
    ShowSelectedHero(*View->hero, user);
    OfferDouble();
    BindNextFloorButton();
    // Must follow BindNextFloorButton: the countdown text depends on whether that button is
    // active.
    RunCountdown();
    return {};
}

void TowerResultPopupPresenter::Dispose() {
    // The timer and the doubler's callbacks use this presenter, so both are stopped before the
    // base class is disposed.
    countdown.End();
    doubler.Withdraw();
    BaseClaimRewardPopupPresenter::Dispose();
}

void TowerResultPopupPresenter::OnClaimAndExit() {
    // Ignores every way home while the next floor is being paid, including btnClose.
    if (!isBuying) BaseClaimRewardPopupPresenter::OnClaimAndExit();
}

void TowerResultPopupPresenter::OfferDouble() {
    const Words words = ModeWords();
    doubler.Offer(View->btnDoubleReward, {.Popup = "TowerResultPopup",
                                          .PackageId = words.DoubleRewardPackageId,
                                          .Location = words.Location,
                                          .Won = Model->Assets,
                                          .OnDoubled =
                                              [this](AssetList all) {
                                                  // The displayed list is replaced and prepared again.
                                                  // The countdown then resumes where it stopped: with
                                                  // 6 seconds left it goes on from 6, not from 10.
                                                  Model->Assets = std::move(all);
                                                  PrepareModel(*Model);
                                                  RunCountdown();
                                              },
                                          .OnBegin = [this] { countdown.End(); },
                                          .OnFailed = [this] { RunCountdown(); }});
}

void TowerResultPopupPresenter::BindNextFloorButton() {
    const Ref<PurchaseButton> button = View->btnNextFloor;
    if (!button) return;
    // Checked before NextFloorWithoutKey, so even a free floor has no button when PackageId is
    // empty.
    if (!Model->HasNextFloor || Model->PackageId.empty()) return button->Owner().SetActive(false);
    if (Model->NextFloorWithoutKey) return button->BindBypassPurchase([this] { GoOn(); }, Texts::TowerKeyFreeButton);

    // The payment may end after the popup was closed or its scene unloaded.
    auto whileShown = [this, shown = std::weak_ptr(Model)](void (TowerResultPopupPresenter::*then)()) {
        if (shown.expired()) return;
        // Cleared before the next step runs, because OnClaimAndExit does nothing while isBuying is
        // set. A failed payment could otherwise not lead home.
        isBuying = false;
        View->btnNextFloor->Button().Interactable = true;
        (this->*then)();
    };
    const ShopManager::Package key = shop.QueryExchangePackage(Model->PackageId);
    button->Button().Interactable = true;
    // The callbacks capture by value: they hold their own copy of whileShown, which outlives this
    // method.
    button->BindData(key,
                     {.OnComplete = [=](const TransactionResult&) { whileShown(&TowerResultPopupPresenter::GoOn); },
                      .OnFailed = [=](const Error&) { whileShown(&TowerResultPopupPresenter::OnClaimAndExit); },
                      .OnTap =
                          [this] {
                              isBuying = true;
                              View->btnNextFloor->Button().Interactable = false;
                              // Without this the countdown could reach its end during the payment
                              // and act a second time.
                              countdown.End();
                          },
                      .LabelKey = std::string(GetKeyButtonLabelKey(key)),
                      .OpenRewardPopup = false});
}

// The first option that can be bought decides alone. If it costs an advertisement and a later one
// is free, the result is still the start label. GoesOnByItself compares this result to detect a
// free key, so a change of labels here also changes which floors start by themselves.
std::string_view TowerResultPopupPresenter::GetKeyButtonLabelKey(const ShopManager::Package& package) const {
    if (package) {
        for (PurchaseOptionData& option : package->PurchaseOptions) {
            if (!option.Record || !option.IsAvailableToPurchase()) continue;
            const auto& costs = option.Record->Costs;
            if (!costs.empty() && costs.front().PaymentType == PaymentTypes::Free) return Texts::TowerKeyFreeButton;
            break;
        }
    }
    return Texts::TowerKeyStartButton;
}

void TowerResultPopupPresenter::GoOn() {
    if (IsLeft()) return;
    // Keeps the model alive beyond Leave, since its callbacks are called afterwards.
    const auto model = Model;
    Leave();
    // OnNextFloor returns false when the floor can't start; then, or when it isn't set,
    // OnClaimComplete takes over.
    if (model->OnNextFloor && model->OnNextFloor()) return;
    if (model->OnClaimComplete) model->OnClaimComplete();
}

void TowerResultPopupPresenter::RunCountdown() {
    // After a failed advertisement or doubling this continues with the remaining seconds, but not
    // once the popup was left or the time is used up.
    if (IsLeft() || countdownRemaining < 1) return;
    ShowCountdown();
    countdown = Timer::Every(1, [this] {
        if (Screens().CurrentActiveScreen.Get().get() != this) return true; // the player reads what a reward is
        // From 10, the text shows 10 at once, then 9 down to 1. The tenth tick reaches 0, acts and
        // stops the timer.
        const bool goesOn = --countdownRemaining > 0;
        goesOn ? ShowCountdown() : CompleteNextFloorAction();
        return goesOn;
    });
}

void TowerResultPopupPresenter::ShowCountdown() const {
    if (View->txtNextFloorCountdown)
        Localize(View->txtNextFloorCountdown, DefaultTable,
                 GoesOnByItself() ? ModeWords().Countdown : "result_home_countdown", countdownRemaining);
}

// Only a free floor starts without a tap.
bool TowerResultPopupPresenter::GoesOnByItself() const {
    if (!Model->HasNextFloor || !View->btnNextFloor || !View->btnNextFloor->Owner().IsSetActive()) return false;
    return Model->NextFloorWithoutKey ||
           GetKeyButtonLabelKey(shop.QueryExchangePackage(Model->PackageId)) == Texts::TowerKeyFreeButton;
}

void TowerResultPopupPresenter::CompleteNextFloorAction() {
    // Invoking the click takes the same path as a tap, so it works for the bypass as well as for a
    // free package.
    GoesOnByItself() ? View->btnNextFloor->Button().OnClick.Invoke() : OnClaimAndExit();
}

// ---- Mine

Task<> MineClaimRewardPopupPresenter::BindData(const MineClaimRewardPopupModel& model) {
    // OnBegin and OnFailed stay empty, as there is no countdown to stop or resume; the doubler
    // checks both before calling.
    doubler.Offer(View->btnDoubleReward, {.Popup = "MineClaimRewardPopup",
                                          .PackageId = params.MineDoubleRewardPackageId,
                                          .Location = "mine",
                                          .Won = model.Assets,
                                          .OnDoubled = [this](AssetList all) {
                                              Model->Assets = std::move(all);
                                              OnClaimAndExit();
                                          }});
    return BaseClaimRewardPopupPresenter::BindData(model);
}

void MineClaimRewardPopupPresenter::Dispose() {
    doubler.Withdraw();
    BaseClaimRewardPopupPresenter::Dispose();
}

void RegisterResultPopups() {
    // The defender popup has its own address but uses TowerResultPopupView, so it appears only
    // among the screens.
    RegisterComponents<DungeonResultPopupView, MineClaimRewardPopupView, TowerResultPopupView>();
    RegisterScreens<DefenderResultPopupPresenter, DungeonResultPopupPresenter, MineClaimRewardPopupPresenter,
                    TowerResultPopupPresenter>();
}

} // namespace Game
