#pragma once
// The one who starts, pauses and ends the world that the player's hero lives in. The world plays while the screen in
// front is one of play, and stands still behind every other screen and popup; coming back to play saves the profile.
//
//     class MainScreenPresenter : public BaseScreenPresenter<MainScreenView>, public IInGameScreen { … };

#include "Engine/Base/Subscription.h"
#include "Engine/Inject/Hooks.h"
#include "Foundation/EntityCore/GameWorldController.h"
#include "Game/World/WorldController/GameStates.h"

namespace Kit {
class IHandleLocalDataServices;
class ScreenManager;
} // namespace Kit

namespace Game {

// A screen during which the world plays.
struct IInGameScreen {
    virtual ~IInGameScreen() = default;
};

// The one that everything else is opened from, and that the player comes back to.
struct IMainPlayScreen : IInGameScreen {};

class WayfarWorldController final : public GameWorldController, public IDisposable {
public:
    // The world's systems take their services from the scene's container.
    WayfarWorldController(const SystemList& systems, Container& services, ScreenManager& screens,
                          IHandleLocalDataServices& saves);

    // Once for each time that the play scene is entered.
    void Initialize(std::string_view gameState = GameStates::Loading, bool isDefault = true);
    void PauseGame();
    void ResumeGame();
    void EndGame();
    void Dispose() override;

private:
    void Request(std::string_view state);

    ScreenManager& screens;
    IHandleLocalDataServices& saves;
    Subscription activeScreen;
};

} // namespace Game
