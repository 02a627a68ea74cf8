#pragma once
// The ways from the play screen to letters, the season and running events. A line in the screen's template brings them:
// `safe  PassEntriesView`.

#include "Game/Screens/BattlePass/BattlePassMileStoneScreen.h"
#include "Game/Screens/EventPasses/NewbieEventButtons.h"

namespace Game {

class PassEntriesView final : public TViewMono {
public:
    Ref<Button> BtnMail;
    Ref<BattlePassButtonView> btnBattlePassMileStone;
    Ref<NewbieEventCollapsibleView> newbieEventCollapsibleView;
    REFLECT(PassEntriesView, BtnMail, btnBattlePassMileStone, newbieEventCollapsibleView)

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void ShowSeason();
    void ShowEvents();

    Subscriptions subscriptions; // while it is in sight
};

void InstallPassEntries(Container& project);

} // namespace Game
