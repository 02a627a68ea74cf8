#include "Game/UIFeatures/MainScreen/MainScreen.h"

#include "Game/WayfarWorld/CharacterController/CharacterController.h"

namespace Game {

Task<> MainScreenPresenter::BindData() {
    if (World* world = worlds.WorldInstance()) world->FindSystem<GetInputSystem>()->SetJoystick(*View->Joystick);
    return {};
}

void InstallMainScreen(Container&) { RegisterComponents<MainScreenView>(); }

} // namespace Game
