/*
 * Declares the view of the main play screen, with its joystick, buttons and panel views, and the
 * presenter that drives it. The presenter gets its child presenters from the container and shares
 * their ownership.
 */
#pragma once
// The screen that the player plays on: the world, and around its edges what his thumbs reach.

#include "Engine/UI/Button.h"
#include "Engine/UI/Joystick.h"
#include "Game/UIFeatures/MainScreen/CombatPanel.h"
#include "Game/UIFeatures/MainScreen/QuestPanel.h"
#include "Game/WayfarWorld/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class MainScreenView final : public BaseView {
public:
    // Several members here bear the name of their own type and hide it inside the class, so the
    // types are written with their namespace.
    Ref<Engine::Joystick> Joystick;
    Ref<Button> BtnInventory, OpenFullMapBtn;
    Ref<Game::QuestManagerItemView> QuestManagerItemView;
    Ref<Game::UICombatView> UICombatView;
    Ref<Game::AfkView> AfkView;
    REFLECT_DERIVED(MainScreenView, BaseView, Joystick, BtnInventory, OpenFullMapBtn, QuestManagerItemView,
                    UICombatView, AfkView)
};

class MainScreenPresenter final : public BaseScreenPresenter<MainScreenView>, public IMainPlayScreen {
public:
    MainScreenPresenter(Container& container, WayfarWorldController& worlds) : container(container), worlds(worlds) {}
    void OnViewReady() override;
    Task<> BindData() override;
    void Dispose() override;

private:
    Container& container;
    WayfarWorldController& worlds;
    // Empty until OnViewReady has run; Dispose relies on that.
    std::shared_ptr<QuestManagerItemPresenter> quests;
    std::shared_ptr<UICombatPresenter> combat;
    std::shared_ptr<AfkPresenter> idle;
};

void InstallMainScreen(Container& project);

} // namespace Game
