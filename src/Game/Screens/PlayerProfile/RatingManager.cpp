/*
 * Turns success signals into a rating popup and records the answer. Each signal goes through
 * TryShowPopup, which checks the saved limits, raises isShowingPopup and starts a short wait,
 * after which the popup is queued. The popup's buttons call back into the manager, which lowers
 * the flag and updates the saved data that the next check reads.
 */
#include "Game/Screens/PlayerProfile/RatingManager.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Services/Device.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Screens/CombatScreens/Signals.h"
#include "Kit/UIModule/DeferredActions.h"
#include "Kit/UIModule/SceneDirector.h"

namespace Game {

SAVED_RECORD(RatingData)

void RatingManager::OnDataInitialized() {
    isShowingPopup = false;
    // After a rating there is nothing left to listen for. A rating given later in the same session
    // is caught by IsEligibleToShow.
    if (Data->HasRated) return;
    subscriptions += signals.Subscribe<BossDefeatedSignal>([this] { TryShowPopup(1); });
    subscriptions += signals.Subscribe<MakePaymentSuccessSignal>([this](const MakePaymentSuccessSignal& paid) {
        // A payment counts if at least one of its cost records is an in-app purchase.
        if (std::ranges::count(paid.CostRecords, PaymentTypes::IAP, &CostRecord::PaymentType) > 0) TryShowPopup(1);
    });
    using Changed = InventoryManager::ItemChangeStateSignal;
    subscriptions += signals.Subscribe<Changed>([this](const Changed& change) {
        if (change.Item && change.State == Changed::Acquire && change.Item->Rarity == Rarity::Legendary)
            TryShowPopup(1);
    });
}

bool RatingManager::IsEligibleToShow() const {
    return !Data->HasRated && Data->ShowCount < MaxShowCount && Clock::UtcNow().Ticks >= Data->NextShowTimeTicks;
}

void RatingManager::TryShowPopup(float delay) {
    if (isShowingPopup || !IsEligibleToShow()) return;
    // Raised before the wait, not after it: a legendary item gained half a second after a boss
    // falls finds the flag set and asks for no second popup.
    isShowingPopup = true;
    AskAfter(delay).Forget();
}

// Waits, so that the player sees his success first.
Task<> RatingManager::AskAfter(float seconds) {
    co_await Delay(seconds, lifetime.Token());
    // The scene name is read after the wait, so a change of scene in the meantime is taken into
    // account.
    queue.AddScreenToQueueAction<RatingPopupPresenter>("RatingManager", director.CurrentSceneName + "/MainScreenView");
}

void RatingManager::OpenRatingPopupForced() { screens.OpenScreen<RatingPopupPresenter>().Forget(); }

void RatingManager::HandleRateUsTapped() {
    isShowingPopup = false;
    // Set before the store opens, so the player is not asked again even if opening fails.
    Data->HasRated = true;
    const std::string& package = params.RatingAndroidPackageName;
    // Without a configured package name the link leads to the running application's own package.
    const std::string address =
        "market://details?id=" + (package.empty() ? BuildInformation::Current().PackageIdentifier : package);
    try {
        if (browser) browser->Open(address);
    } catch (const std::exception& error) {
        Log::Error("[Rating] Failed to open store URL '{0}': {1}", address, error.what());
    }
}

void RatingManager::HandleLaterTapped() {
    isShowingPopup = false;
    ++Data->ShowCount;
    // Counted from the start of the UTC day, not from the tap: "later" on the 10th at 23:00 allows
    // the next prompt from the 12th at 00:00.
    Data->NextShowTimeTicks = Clock::UtcNow().Date().AddDays(ReShowDelayDays).Ticks;
}

void RatingPopupPresenter::OnViewReady() {
    View->btnRateUs->OnClick.Add([this] {
        if (!IsOpened()) return; // ignore taps while closing
        rating.HandleRateUsTapped();
        CloseView();
    });
    View->btnLater->OnClick.Add([this] {
        // Without this a double tap would raise ShowCount by two and use up two of the three
        // prompts.
        if (!IsOpened()) return;
        rating.HandleLaterTapped();
        CloseView();
    });
}

} // namespace Game
