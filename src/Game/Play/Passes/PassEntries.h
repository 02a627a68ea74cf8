#pragma once
// Buttons of the battle pass and of event passes on the main screen. A line in the screen's template adds them:
// `safe  PassEntriesView`.

#include "Game/Screens/BattlePassScreens/BattlePassMileStoneScreen.h"
#include "Game/Screens/EventPassScreens/NewbieEventButtons.h"

namespace Game {

class ElitePassManager;
class NewbieEventManager;

class PassEntriesView final : public TViewMono {
public:
    Ref<BattlePassButtonView> btnBattlePassMileStone;
    Ref<NewbieEventCollapsibleView> newbieEventCollapsibleView;
    REFLECT(PassEntriesView, btnBattlePassMileStone, newbieEventCollapsibleView)

    void OnConstructed(SignalBus& signals, BattlePassMileStoneManager& seasons, NewbieEventManager& newbieEvents,
                       ElitePassManager& elitePasses, ScreenManager& screens);
    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void ShowSeason();
    void ShowEvents();

    SignalBus* signals = nullptr;
    BattlePassMileStoneManager* seasons = nullptr;
    NewbieEventManager* newbieEvents = nullptr;
    ElitePassManager* elitePasses = nullptr;
    ScreenManager* screens = nullptr;
    Subscriptions subscriptions; // while enabled
};

void InstallPasses(Container& project);

} // namespace Game
