#pragma once
// The ways from the play screen to letters, the season and running events. A line in the screen's template brings them:
// `safe  PassEntriesView`.

#include "Game/Screens/BattlePassScreens/BattlePassMileStoneScreen.h"
#include "Game/Screens/EventPassScreens/NewbieEventButtons.h"

namespace Game {

class PassEntriesView final : public TViewMono {
public:
    Ref<BattlePassButtonView> btnBattlePassMileStone;
    Ref<NewbieEventCollapsibleView> newbieEventCollapsibleView;
    REFLECT(PassEntriesView, btnBattlePassMileStone, newbieEventCollapsibleView)

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void ShowSeason();
    void ShowEvents();

    Subscriptions subscriptions; // while it is in sight
};

void InstallPasses(Container& project);

} // namespace Game
