#pragma once
// Where the player arrives when the game has started: the camp before the village, with the ways into the game. Who
// comes for the first time is welcomed.

#include "Engine/UI/Button.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Kit {
class SceneDirector;
}

namespace Game {

class GameSoundServices;

class CampScreenView final : public BaseView {
public:
    Ref<Button> btnFight, btnSettings;
    REFLECT_DERIVED(CampScreenView, BaseView, btnFight, btnSettings)
};

class CampScreenPresenter final : public BaseScreenPresenter<CampScreenView> {
public:
    CampScreenPresenter(SceneDirector& director, GameSoundServices& sounds) : director(director), sounds(sounds) {}
    Task<> BindData() override;

private:
    SceneDirector& director;
    GameSoundServices& sounds;
};

class WelcomePopupView final : public BaseView {
public:
    Ref<Button> btnClose;
    REFLECT_DERIVED(WelcomePopupView, BaseView, btnClose)
};

class WelcomePopupPresenter final : public BasePopupPresenter<WelcomePopupView> {
public:
    Task<> BindData() override;
};

// Opens the camp's screen as soon as the player's data is there.
class CampOpening final : public Component {
public:
    REFLECT(CampOpening)
    void Start() override;
};

// Leads back to the camp:  btnBack  Button  CampButton
class CampButton final : public Component {
public:
    REFLECT(CampButton)
    void Awake() override;
};

void InstallCamp();

} // namespace Game
