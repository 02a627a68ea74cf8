/*
 * Wires up the main play screen: two buttons open the inventory and the region map, and three
 * child presenters run the quest, combat and idle panels. OnViewReady creates the children and
 * BindData shows them, so the view has to be ready before it is bound.
 */
#include "Game/UIFeatures/MainScreen/MainScreen.h"

#include "Game/InventoryModule/UIs/InventoryScreen.h"
#include "Game/UIFeatures/Map/RegionMapScreen.h"
#include "Game/WayfarWorld/CharacterController/CharacterController.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void MainScreenPresenter::OnViewReady() {
    View->BtnInventory->OnClick.Add(
        [this] { Screens().OpenScreen<InventoryScreenPresenter>(InventoryScreenModel{}).Forget(); });
    View->OpenFullMapBtn->OnClick.Add(
        [this] { Screens().OpenScreen<RegionMapScreenPresenter>(RegionMapScreenModel{}).Forget(); });
    quests = container.Create<QuestManagerItemPresenter>();
    quests->SetView(*View->QuestManagerItemView);
    combat = container.Create<UICombatPresenter>();
    combat->SetView(*View->UICombatView);
    idle = container.Create<AfkPresenter>();
    idle->SetView(*View->AfkView);
}

Task<> MainScreenPresenter::BindData() {
    // Without a world there is no input system to take the joystick; the panels are shown all the
    // same.
    if (World* world = worlds.WorldInstance()) world->FindSystem<GetInputSystem>()->SetJoystick(*View->Joystick);
    quests->Show();
    combat->Show();
    idle->Show();
    return {};
}

void MainScreenPresenter::Dispose() {
    // The three are created together in OnViewReady, so one test answers for all of them.
    if (!quests) return;
    quests->Dispose();
    combat->Dispose();
    idle->Dispose();
}

void InstallMainScreen(Container&) {
    RegisterComponents<AfkView, MainScreenView, QuestManagerItemView, QuestItemView, StatusEffectListAdapter,
                       StatusEffectUIItemView, UICombatView>();
}

} // namespace Game
