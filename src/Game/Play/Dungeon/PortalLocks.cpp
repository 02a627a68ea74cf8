// Closes a room's portals while enemies are left in it.

#include "Game/Play/Dungeon/PortalView.h"
#include "Game/Play/Dungeon/Rooms.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/World/GameMode/Components.h"

namespace Game {

// Lock and unlock requests name a room, and the two systems add or remove `PortalLockComponent` on
// that room's portals, along with animation and sound. `PortalTriggerSystem` passes over portals
// that have the component. Unlocking runs before locking, and both change the component through
// the `EndSimulation` commands, so neither sees the other's result in the same update.
class HandleLockPortal final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.After<MappingPoiSystem>();

    void OnUpdate() override {
        ForEach([&](Entity request, const LockPortalRequest& lock) {
            bool isDone = true; // false: a portal has no view yet, so the request stays
            // Portals locked earlier are left out, which makes a repeated request harmless. If one
            // of three portals has no view yet, two are locked now and a later update handles just
            // the third.
            ForEach<Without<PortalLockComponent>>([&](Entity portal, const PortalElementComponent& element) {
                if (element.RoomId != lock.OwnerRoomId) return;
                if (!world.Has<GameObjectHybridLink>(portal)) {
                    isDone = false;
                    return;
                }
                if (auto* view = FindView<PortalViewMono>(world, portal)) view->SetOnToOff();
                PlayEffect("portal_off");
                Commands<EndSimulation>().Add(portal, PortalLockComponent{});
            });
            if (!isDone) return;
            PlayEffect("room_locked");
            world.Destroy(request);
        });
    }
};

namespace {

// Requests wait until a portal is locked.
struct HandleUnlockPortal final : System {
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.Before<HandleLockPortal>();

    void OnUpdate() override {
        // A lock ordered in this update arrives only with the commands. If no other portal is
        // locked, an unlock request made alongside it is kept for a later update instead of being
        // used up without effect.
        if (!world.Any<With<PortalElementComponent, PortalLockComponent>>()) return;
        ForEach([&](Entity request, const UnlockPortalRequest& unlock) {
            ForEach<With<PortalLockComponent>>([&](Entity portal, const PortalElementComponent& element) {
                if (element.RoomId != unlock.OwnerRoomId) return;
                if (auto* view = FindView<PortalViewMono>(world, portal)) view->SetOffToOn();
                PlayEffect("portal_on");
                Commands<EndSimulation>().Remove<PortalLockComponent>(portal);
            });
            world.Destroy(request);
        });
    }
};

} // namespace

void RegisterPortalLocks(SystemList& systems) { systems.Add<HandleLockPortal, HandleUnlockPortal>(); }

} // namespace Game
