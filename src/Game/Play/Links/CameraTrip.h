#pragma once
// Camera flight to a position and back. The world is paused and the screens are hidden; a touch shortens the stay.

#include "Engine/Async/Task.h"
#include "Engine/Base/Math.h"
#include "Engine/Entities/World.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/Rules/Services/DeepLinks.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class UserDataManager;

// Parameters that all deep links with a camera flight share.
struct BaseDeepLinkModel {
    float TimeMoveCamera = 1, DelayBackCamera = 1; // seconds
    REFLECT(BaseDeepLinkModel, TimeMoveCamera, DelayBackCamera)
};

class CameraTrip {
public:
    using Search = std::function<std::optional<Vector3>()>;

    CameraTrip(ScreenManager& screens, SignalBus& signals, UserDataManager& user);

    static World* CurrentWorld(); // null between scenes
    static std::optional<Vector3> HeroPosition(World& world);
    // Quest arrow: points to the target until the hero arrives. `next` finds its target after a NextTargetSignal.
    void Track(Vector3 target, Search next);

    // Returns true after the stay at `target`, false without a camera or when a newer flight has replaced this one.
    // `onBack` is called in any case, after the flight back. With canMoveBack = false the camera stays, and the world is
    // paused until a gameplay screen is in front again.
    Task<bool> MoveCameraToPos(Vector3 target, float timeMove, float timeWait, bool canMoveBack,
                               std::function<void()> onBack = {});

private:
    struct Journey;
    void TrackNext();
    Task<> MoveBack(std::shared_ptr<Journey> journey, float seconds);
    bool DisableAfkMode(World& world);
    void RestoreAfkMode(World& world);

    ScreenManager& screens;
    SignalBus& signals;
    UserDataManager& user;
    std::weak_ptr<Journey> underway;
    Search findNext;
    Subscriptions subscriptions;
};

// Base class of deep-link actions with a camera flight; one flight per action at a time.
template<class Data> class WorldLink : public ActionHandler<Data> {
public:
    explicit WorldLink(CameraTrip& trips) : trips(trips) {}

protected:
    void MoveTo(Vector3 place, const BaseDeepLinkModel& data) {
        IsCamMoving = true;
        trips.MoveCameraToPos(place, data.TimeMoveCamera, data.DelayBackCamera, true, [this] { IsCamMoving = false; })
            .Forget();
    }

    bool IsCamMoving = false;
    CameraTrip& trips;
};

} // namespace Game
