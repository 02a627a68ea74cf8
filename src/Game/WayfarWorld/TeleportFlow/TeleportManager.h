#pragma once
// Carries the hero to another place: he fades out, flaps close over the screen, and he fades in where he arrives.
//
//     teleports.Teleport(lamp, {.OnBeforeChangePos = [&] { common.SetCurrentRegionId("2"); }});

#include "Engine/Entities/World.h"
#include "Engine/Inject/Container.h"
#include "Game/WayfarWorld/TeleportFlow/TransitionServices.h"

namespace Game {

class RegionBlueprint;
class UserCommonManager;
class UserDataManager;

// How the hero comes to another place.
struct ChangeEntrySignal {
    static constexpr auto Walk = "walk", Teleport = "teleport", DeathWithoutRevive = "death_without_revive";
    std::string Entry;
};

class TeleportManager {
public:
    struct Steps {
        std::function<void()> OnComplete{}, OnBeforeChangePos{}; // he stands there; nobody sees him yet
        bool FireExitTownSignal = true;
    };

    TeleportManager(SignalBus& signals, WayfarWorldController& worlds, UserDataManager& user,
                    TransitionServices& transitions)
        : signals(signals), worlds(worlds), user(user), transitions(transitions) {}

    void Teleport(Vector3 target, Steps steps);
    // His weapons are made anew around him.
    void ResetPlayerWeaponsForRelocation(World& world, Entity player);

private:
    Task<> TeleportSequence(Vector3 target, Steps steps);
    void Arrive(Vector3 target, const Steps& steps);
    void Appear(const Steps& steps);
    void Finish(const Steps& steps);

    SignalBus& signals;
    WayfarWorldController& worlds;
    UserDataManager& user;
    TransitionServices& transitions;
    CancelSource lifetime;
};

void InstallTeleportFlow(Container& project);
void InstallTeleportFlowScene(Container& scene);

} // namespace Game
