/*
 * Polls on every update: while auto-play is on, the one hero exists and some POI is busy, it
 * switches auto-play off in the user data, in the hero's two tags and by a signal to listeners.
 * The check of the user data comes first, so no query runs while the mode is off.
 */
#include "Foundation/TaskModule/TaskBase.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

namespace {

// Disables auto-play as soon as the hero triggers a POI.
class PoiIdleControlSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    PoiIdleControlSystem(UserDataManager& user, SignalBus& signals) : user(user), signals(signals) {}

    void OnUpdate() override {
        if (!user.IsEnableAfkMode()) return;
        const Entity hero = world.SingleOrNone<With<CharacterTag>>();
        if (!hero || !IsAnyBusy()) return;
        user.SetEnableAfkMode(false);
        world.Switch<DisableIdleModeTag>(hero, true);
        world.Switch<PlayerInIdleModeTag>(hero, false);
        signals.Fire(TransitToIdleModeSignal{false});
    }

private:
    // A POI that is active but already completed doesn't count by that state, so its completion
    // alone won't end auto-play.
    bool IsAnyBusy() const {
        return world.Any<With<PoiCommonComponent, TriggerPhase>>() ||
               world.Any<With<PoiCommonComponent, ActivatedState>, Without<CompletedState>>();
    }

    UserDataManager& user;
    SignalBus& signals;
};

} // namespace

void RegisterIdleControl(SystemList& systems) { systems.Add<PoiIdleControlSystem>(); }

} // namespace Game
