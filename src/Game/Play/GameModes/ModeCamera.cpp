// Camera target and background colour of the current game mode.

#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Game/Play/GameModes/GameModeScreens.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/TeleportFlow/TransitionServices.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

namespace {

// In Defender mode the target is set again whenever the camera follows something else; in other modes only once.
class GameModeCameraFocusSystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameFixedUpdateWayfarStateGroup>.Last();

    GameModeCameraFocusSystem(IGameModeScreens& screens, const TransitionServices& transitions)
        : screens(screens), transitions(transitions) {}

    void OnUpdate() override {
        const EGameMode mode = GameModeManager::CurrentGameMode;
        // After a mode ends, overrideActive keeps the system at work in Normal mode until the
        // camera has been given back to the hero.
        if (mode == EGameMode::Normal && !overrideActive) return;
        // While a transition covers the screen, the target may be set before the game state is
        // InGame.
        if (world.GetSingle<CurrentGameState>().Value != GameStates::InGame && !transitions.IsCovering()) return;
        if (transitions.IsClosing()) return; // the player still sees the old place
        auto* camera = SingleView<CameraController>(world);
        if (!camera) return;
        // Comes after the guards, so a change of mode that happens while they hold is noticed at
        // the first update that passes them.
        if (std::exchange(lastAppliedMode, mode) != mode) appliedForCurrentMode = false;

        auto* config = screens.GetConfig(mode);
        if (Object* target = config ? config->CameraFocusTarget() : nullptr) {
            if (mode == EGameMode::Defender || !appliedForCurrentMode) Follow(*camera, *target);
            overrideActive = appliedForCurrentMode = true;
        } else if (overrideActive) {
            const Entity hero = world.SingleOrNone<Present<CharacterTag, GameObjectHybridLink>>();
            const auto* link = world.Find<GameObjectHybridLink>(hero);
            // overrideActive stays true on this return, so the next update tries again.
            if (!link || !link->Value) return; // the hero has no view yet
            Follow(*camera, *link->Value);
            overrideActive = false;
            // Counts as the one setting for this mode: a target that appears later in it is
            // followed only in Defender mode.
            appliedForCurrentMode = true;
        }
    }

private:
    static void Follow(CameraController& camera, Object& target) {
        // Defender mode calls this on each update with a target, so an unchanged one is not set
        // again.
        if (camera.CameraOfState(StaticValue::CameraController::StatePlayer).Follow.Get() != &target)
            camera.SetTrackingTarget(target, true);
    }

    IGameModeScreens& screens;
    const TransitionServices& transitions;
    EGameMode lastAppliedMode = EGameMode::Normal;
    bool overrideActive = false, appliedForCurrentMode = false;
};

class SyncCameraBackgroundWithGameModeSystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>;

    void OnUpdate() override {
        ForEach([&](const GameModeStateData& mode, const TravelStateData& travel) {
            // A new theme within the same mode is not applied. Without a camera nothing is
            // recorded, so the change is tried again.
            if (lastAppliedMode == mode.Current) return;
            auto* camera = SingleView<CameraController>(world);
            if (!camera) return;
            camera->SetBackGround(mode.Current, travel.ThemeId.ToString());
            lastAppliedMode = mode.Current;
        });
    }

private:
    // Empty at first, so that the first mode is applied too, even Normal.
    std::optional<EGameMode> lastAppliedMode;
};

} // namespace

// GameModeScreens.cpp declares this function itself, so a new signature must be repeated there.
void RegisterModeCamera(SystemList& systems) {
    systems.Add<GameModeCameraFocusSystem, SyncCameraBackgroundWithGameModeSystem>();
}

} // namespace Game
