#pragma once
// Starts, pauses and ends the game world. It runs while the screen in front is an `IInGameScreen`; returning to such a
// screen saves the profile.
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

// The main screen: root of all others.
struct IMainPlayScreen : IInGameScreen {};

class WayfarWorldController final : public GameWorldController, public IDisposable {
public:
    // `services`: the scene's container, from which systems take their constructor parameters.
    WayfarWorldController(const SystemList& systems, Container& services, ScreenManager& screens,
                          IHandleLocalDataServices& saves);

    // Once for each start of the play scene.
    void Initialize(std::string_view gameState = GameStates::Loading, bool isDefault = true);
    void PauseGame();
    void ResumeGame();
    bool IsCovered() const; // a screen or popup is open that pauses the game
    void ResumeUnlessCovered();
    void EndGame();
    void Dispose() override;

private:
    void Request(std::string_view state);

    ScreenManager& screens;
    IHandleLocalDataServices& saves;
    Subscription activeScreen;
};

} // namespace Game
