#pragma once
// The screen that the player plays on: the world, and around its edges what his thumbs reach.

#include "Engine/UI/Button.h"
#include "Engine/UI/Joystick.h"
#include "Game/WayfarWorld/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class MainScreenView final : public BaseView {
public:
    Ref<Engine::Joystick> Joystick;
    Ref<Button> BtnInventory;
    REFLECT_DERIVED(MainScreenView, BaseView, Joystick, BtnInventory)
};

class MainScreenPresenter final : public BaseScreenPresenter<MainScreenView>, public IMainPlayScreen {
public:
    explicit MainScreenPresenter(WayfarWorldController& worlds) : worlds(worlds) {}
    void OnViewReady() override;
    Task<> BindData() override;

private:
    WayfarWorldController& worlds;
};

void InstallMainScreen(Container& project);

} // namespace Game
