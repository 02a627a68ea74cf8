#include "Game/UIFeatures/MainScreen/MainScreen.h"

#include "Game/InventoryModule/UIs/InventoryScreen.h"
#include "Game/WayfarWorld/CharacterController/CharacterController.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void MainScreenPresenter::OnViewReady() {
    View->BtnInventory->OnClick.Add(
        [this] { Screens().OpenScreen<InventoryScreenPresenter>(InventoryScreenModel{}).Forget(); });
    quests = container.Create<QuestManagerItemPresenter>();
    quests->SetView(*View->QuestManagerItemView);
}

Task<> MainScreenPresenter::BindData() {
    if (World* world = worlds.WorldInstance()) world->FindSystem<GetInputSystem>()->SetJoystick(*View->Joystick);
    quests->Show();
    return {};
}

void MainScreenPresenter::Dispose() {
    if (quests) quests->Dispose();
}

void InstallMainScreen(Container&) { RegisterComponents<MainScreenView, QuestManagerItemView, QuestItemView>(); }

} // namespace Game
