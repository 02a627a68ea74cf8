/*
 * Turns changes of the front screen into requests for a game state. `Initialize` creates the world
 * and its state, then listens to the screens until `Dispose`. Requests are dropped once the world
 * is gone.
 */
#include "Game/World/WorldController/WayfarWorldController.h"

#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/GameState.h"
#include "Game/World/WorldController/Groups.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

WayfarWorldController::WayfarWorldController(const SystemList& systems, Container& services, ScreenManager& screens,
                                             IHandleLocalDataServices& saves)
    : GameWorldController(systems, &services), screens(screens), saves(saves) {}

void WayfarWorldController::Initialize(std::string_view gameState, bool isDefault) {
    GameWorldController::Initialize(std::string(WayfarWorldName), isDefault);
    CreateGameState(*WorldInstance(), gameState);
    // The screen already open at the start is skipped, so the initial state stays until the first
    // change.
    activeScreen = screens.CurrentActiveScreen.SubscribeSkipFirst([this](const ScreenManager::AnyScreen& screen) {
        // A null screen fails the cast and pauses, whereas `IsCovered` reports it as not covered.
        dynamic_cast<IInGameScreen*>(screen.get()) ? ResumeGame() : PauseGame();
    });
}

void WayfarWorldController::PauseGame() {
    Log::Info("pause game");
    if (IsWorldAlive()) Request(GameStates::Pause);
}

void WayfarWorldController::ResumeGame() {
    Log::Info("resume game");
    if (!IsWorldAlive()) return;
    Request(GameStates::InGame);
    saves.SaveInBackground();
}

bool WayfarWorldController::IsCovered() const {
    const ScreenManager::AnyScreen front = screens.CurrentActiveScreen;
    return front && !dynamic_cast<IInGameScreen*>(front.get());
}

void WayfarWorldController::ResumeUnlessCovered() {
    if (!IsCovered()) ResumeGame();
}

void WayfarWorldController::EndGame() {
    if (IsWorldAlive()) Request(GameStates::GameOver);
}

void WayfarWorldController::Dispose() {
    // Ends first, so no screen change can arrive during the cleanup.
    activeScreen.End();
    Cleanup();
}

void WayfarWorldController::Request(std::string_view state) { RequestGameState(*WorldInstance(), state); }

} // namespace Game
