#pragma once
// Teleports the hero behind a screen wipe, and manages the portal between town and field.
//
//     teleports.Teleport(lamp, {.OnBeforeChangePos = [&] { common.SetCurrentRegionId("2"); }});

#include "Engine/Entities/World.h"
#include "Engine/Inject/Container.h"
#include "Game/World/InteractivePoint/InteractiveButton.h"
#include "Game/World/TeleportFlow/TransitionServices.h"

namespace Game {

class RegionBlueprint;
class UserCommonManager;
class UserDataManager;

// Fired when the hero teleports, when he can walk again, and when he respawns.
struct ChangeEntrySignal {
    static constexpr auto Walk = "walk", Teleport = "teleport", DeathWithoutRevive = "death_without_revive";
    std::string Entry;
};

// Action of a portal, run when the player taps its button.
struct PortalAction {
    std::function<void()> OnInteractAction;
};
class PortalInteractive final : public InteractHandler {
public:
    REFLECT(PortalInteractive)
    void OnStayFocus() override { buttonView->button->Interactable = InteractCondition(); }
    void OnInteract() override;

private:
    bool BindEntityInternal(World& world, Entity entity) override { return world.Has<PortalAction>(entity); }
};

// Creates a portal with a button; it stays until it is destroyed.
Entity CreatePortal(World& world, Vector3 place, std::function<void()> onEnter);

class TeleportManager {
public:
    struct Steps {
        std::function<void()> OnComplete{}, OnBeforeChangePos{}; // after arrival; behind the closed wipe
        bool FireExitTownSignal = true;
    };

    TeleportManager(SignalBus& signals, WayfarWorldController& worlds, UserDataManager& user, UserCommonManager& common,
                    TransitionServices& transitions)
        : signals(signals), worlds(worlds), user(user), common(common), transitions(transitions) {}

    void Teleport(Vector3 target, Steps steps);

    // Portal into town, opened beside the hero, and back again. Only one exists at a time.
    void OpenPortal(std::function<void()> onClick = nullptr); // `onClick`: the player taps its button
    void ForgetPortal();                                      // the hero has left by another way
    void TeleportBackToLastPosition(std::function<void()> onComplete = nullptr);
    bool HasLastPortalPosition() const { return LastPortalPosition != Vector3(); }

    // Creates his weapons anew at the new position.
    void ResetPlayerWeaponsForRelocation(World& world, Entity player);

private:
    void CreateNewPortalView(Vector3 place, std::function<void()> onClick);
    void StepInto();
    void DestroyOldPortal();
    Task<> TeleportSequence(Vector3 target, Steps steps);
    void Arrive(Vector3 target, const Steps& steps);
    void Appear(const Steps& steps);
    void Finish(const Steps& steps);

    SignalBus& signals;
    WayfarWorldController& worlds;
    UserDataManager& user;
    UserCommonManager& common;
    TransitionServices& transitions;
    Entity portal;
    Vector3 LastPortalPosition; // where he entered the portal to town; none: (0, 0, 0)
    CancelSource lifetime;
};

void InstallTeleportFlow(Container& project);
void InstallTeleportFlowScene(Container& scene);

} // namespace Game
