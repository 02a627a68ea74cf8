// Systems of teleports without a screen transition (Components.h).
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/TeleportFlow/Components.h"

#include "Engine/Physics/Physics.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

namespace {

// A portal reacts here just when it carries the tags, a TeleportActionData and trigger events.
// HeroEnters then decides from those events whether it was the hero who came in.
struct TelePostPlayerSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        ForEach<With<TeleportPortalTag, OnStatefulTriggerTag>>(
            [&](Entity portal, const TeleportActionData& action, const Buffer<StatefulTriggerEvent>& events) {
                if (!action.OnTeleported || !HeroEnters(world, portal, events)) return;
                const auto go = action.OnTeleported; // a copy: it may destroy the portal
                go();
            });
    }
};

class MovePlayerAfterDelaySystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>;

    MovePlayerAfterDelaySystem(TeleportManager& teleports, const TransitionServices& transitions)
        : teleports(teleports), transitions(transitions) {}

    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<With<CharacterTag>>();
        // One slow frame can outlast the delay before the wipe has closed.
        if (!hero || transitions.IsClosing()) return;
        ForEach([&](Entity request, const RequestMovePlayerAfterDelay& move) {
            // With TimeStarted 10 and DelayDuration 0.5, the move happens in the first update at
            // which Elapsed is at least 10.5.
            if (Time().Elapsed - move.TimeStarted < move.DelayDuration) return;
            // The reference `move` ends with the component removed below, so the position and the
            // callback are copied first.
            const RequestMovePlayerAfterDelay due = move;
            // Removed before the callback runs, so OnComplete can put a new request on the same
            // entity without losing it here.
            world.Remove<RequestMovePlayerAfterDelay>(request);
            teleports.ResetPlayerWeaponsForRelocation(world, hero);
            world.Edit<LocalTransform>(hero).Position = due.TargetPosition;
            // Comes last, so that the callback finds the hero at the target with his weapons
            // reset.
            if (due.OnComplete) due.OnComplete();
        });
    }

private:
    TeleportManager& teleports;
    const TransitionServices& transitions;
};

} // namespace

void RegisterRelocation(SystemList& systems) { systems.Add<MovePlayerAfterDelaySystem, TelePostPlayerSystem>(); }

} // namespace Game
