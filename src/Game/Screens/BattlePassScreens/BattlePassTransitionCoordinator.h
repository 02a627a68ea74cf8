#pragma once
// Blocking notice over the main screen, shown when the change of season takes longer than 0.5 s.

#include "Engine/Async/Task.h"
#include "Engine/Inject/Hooks.h"
#include "Engine/Inject/SignalBus.h"

namespace Kit {
class NotificationPopupPresenter;
class ScreenManager;
} // namespace Kit

namespace Game {

class BattlePassCycleService;

class BattlePassTransitionCoordinator final : public IInitializable, public IDisposable {
public:
    BattlePassTransitionCoordinator(SignalBus& signals, ScreenManager& screens, const BattlePassCycleService& cycle)
        : signals(signals), screens(screens), cycle(cycle) {}
    void Initialize() override;
    void Dispose() override;

private:
    bool IsWanted() const;
    Task<> ShowRolloverPopupAsync();
    void CloseRolloverPopup();

    SignalBus& signals;
    ScreenManager& screens;
    const BattlePassCycleService& cycle;
    std::shared_ptr<NotificationPopupPresenter> rolloverPopup;
    bool isOpeningPopup = false;
    Subscriptions subscriptions;
    CancelSource lifetime;
};

} // namespace Game
