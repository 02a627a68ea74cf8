#pragma once
// Carries the hero to another place: he fades out, flaps close over the screen, and he fades in where he arrives.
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

// How the hero comes to another place.
struct ChangeEntrySignal {
    static constexpr auto Walk = "walk", Teleport = "teleport", DeathWithoutRevive = "death_without_revive";
    std::string Entry;
};

// What happens to the hero who steps into a portal.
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

// A portal into which the hero may step; it stays until somebody destroys it.
Entity CreatePortal(World& world, Vector3 place, std::function<void()> onEnter);

class TeleportManager {
public:
    struct Steps {
        std::function<void()> OnComplete{}, OnBeforeChangePos{}; // he stands there; nobody sees him yet
        bool FireExitTownSignal = true;
    };

    TeleportManager(SignalBus& signals, WayfarWorldController& worlds, UserDataManager& user, UserCommonManager& common,
                    TransitionServices& transitions)
        : signals(signals), worlds(worlds), user(user), common(common), transitions(transitions) {}

    void Teleport(Vector3 target, Steps steps);

    // A way into town that opens beside the hero, and from there back to where he was. There is one at a time.
    void OpenPortal(std::function<void()> onClick = nullptr); // when he steps in
    void ForgetPortal();                                      // he has taken another way
    void TeleportBackToLastPosition(std::function<void()> onComplete = nullptr);
    bool HasLastPortalPosition() const { return LastPortalPosition != Vector3(); }

    // His weapons are made anew around him.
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
    Vector3 LastPortalPosition; // where he left the field for the town; none: (0, 0, 0)
    CancelSource lifetime;
};

void InstallTeleportFlow(Container& project);
void InstallTeleportFlowScene(Container& scene);

} // namespace Game
