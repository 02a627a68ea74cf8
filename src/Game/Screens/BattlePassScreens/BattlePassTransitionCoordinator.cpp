/*
 * Puts a blocking notification over the main screen while a battle pass rollover runs. Two signals
 * can start the opening; the completion signal closes the popup, and the close signal makes the
 * coordinator forget it. Opening is asynchronous, so isOpeningPopup blocks a second popup until
 * the first is stored in rolloverPopup, which blocks it from then on.
 */
#include "Game/Screens/BattlePassScreens/BattlePassTransitionCoordinator.h"

#include "Engine/Async/Loop.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/BattlePass/BattlePassCycleService.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/UIModule/ScreenSignals.h"

namespace Game {

void BattlePassTransitionCoordinator::Initialize() {
    // Also runs when a screen is shown, because the player may reach the main screen after the
    // rollover began.
    auto show = [this] {
        if (IsWanted() && !isOpeningPopup && !rolloverPopup) ShowRolloverPopupAsync().Forget();
    };
    subscriptions += signals.Subscribe<BattlePassRolloverStartedSignal>(show);
    subscriptions += signals.Subscribe<ScreenShowSignal>(show);
    subscriptions += signals.Subscribe<BattlePassRolloverCompletedSignal>([this] { CloseRolloverPopup(); });
    subscriptions += signals.Subscribe<ScreenCloseSignal>([this](const ScreenCloseSignal& closed) {
        if (closed.ScreenPresenter == rolloverPopup.get()) rolloverPopup = nullptr;
    });
}

void BattlePassTransitionCoordinator::Dispose() {
    lifetime.Cancel();
    subscriptions.Clear();
}

bool BattlePassTransitionCoordinator::IsWanted() const {
    return cycle.IsRolloverInProgress() && std::ranges::any_of(screens.ActiveScreens(), [](const auto& screen) {
               return screen->ScreenId() == "1.MainScene/MainScreenView";
           });
}

Task<> BattlePassTransitionCoordinator::ShowRolloverPopupAsync() {
    isOpeningPopup = true;
    co_await DelayReal(0.5, lifetime.Token());
    // Asked again after the wait: a rollover that took 0.3 s, or a player who left the main
    // screen, gets no popup.
    if (IsWanted()) {
        NotificationPopupModel model{StringTables::Find(DefaultTable, Texts::BattlePassCommonTitle),
                                     StringTables::Find(DefaultTable, Texts::BattlePassRolloverPreparing),
                                     NotificationType::Blocking};
        rolloverPopup =
            co_await WithCancel(screens.OpenScreen<NotificationPopupPresenter>(std::move(model)), lifetime.Token());
    }
    isOpeningPopup = false;
    // The rollover may complete while OpenScreen is awaited. Its signal then finds rolloverPopup
    // still null and closes nothing, so the popup is closed here.
    if (!cycle.IsRolloverInProgress()) CloseRolloverPopup();
}

void BattlePassTransitionCoordinator::CloseRolloverPopup() {
    // Cleared before closing, so a second call does nothing.
    if (auto popup = std::exchange(rolloverPopup, nullptr)) popup->CompleteAndClose().Forget();
}

} // namespace Game
