#pragma once
// Shows the player a place of the world: the world stands still, the screens hide, the camera flies there, stays for a
// moment (a touch ends it) and flies back.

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

// What all cells of such links may say.
struct BaseDeepLinkModel {
    float TimeMoveCamera = 1, DelayBackCamera = 1; // seconds
    REFLECT(BaseDeepLinkModel, TimeMoveCamera, DelayBackCamera)
};

class CameraTrip {
public:
    CameraTrip(ScreenManager& screens, SignalBus& signals, UserDataManager& user)
        : screens(screens), signals(signals), user(user) {}

    static World* CurrentWorld(); // that is played; none between the scenes
    static std::optional<Vector3> HeroPosition(World& world);

    // True when the camera has been there; false when it could not go, or was called elsewhere. It flies back by itself;
    // then onBack is called, also after a failure. When it shall not come back the world stands still until a screen of
    // play is in front again.
    Task<bool> MoveCameraToPos(Vector3 target, float timeMove, float timeWait, bool canMoveBack,
                               std::function<void()> onBack = {});

private:
    struct Journey;
    Task<> MoveBack(std::shared_ptr<Journey> journey, float seconds);
    bool DisableAfkMode(World& world);
    void RestoreAfkMode(World& world);

    ScreenManager& screens;
    SignalBus& signals;
    UserDataManager& user;
    std::weak_ptr<Journey> underway;
};

// An action that leads the camera; one trip of each kind at a time.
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
