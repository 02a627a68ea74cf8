// Tutorial steps that move the camera to an object or a position, and back to the hero.

#include "Engine/Async/Loop.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/TutorialSystem/StepHolds.h"
#include "Foundation/TutorialSystem/TutorialObjectCollection.h"
#include "Game/Play/Story/StorySteps.h"
#include "Game/World/View/CameraController.h"

namespace Game {

namespace {

// IsFocus isn't reflected, so tables can't set it; it starts as false for every step.
struct CameraFocus {
    std::string FocusTargetPath;
    bool CameraState = false;          // read from tables, but ignored
    float Duration = 1, DelayBack = 1; // seconds; DelayBack = 0: the camera stays there
    bool IsFocus = false;              // the flight has begun
    REFLECT(CameraFocus, FocusTargetPath, CameraState, Duration, DelayBack)
};
struct CameraFocusPositionTag {
    Vector3 FocusPosition;
    float Duration = 0, DelayBack = 1;
    bool IsFocus = false;
    REFLECT(CameraFocusPositionTag, FocusPosition, Duration, DelayBack)
};

// The place is a copy taken at the start, so the camera doesn't follow a target that moves during
// the flight. `camera` is checked again after the delay, as the view may be destroyed by then.
Task<> ShowPlace(Ref<CameraController> camera, Vector3 place, float seconds, float delayBack, CancelToken token) {
    co_await WithCancel(camera->FreeMoveToPosition(place, seconds), token);
    if (delayBack <= 0) co_return;
    co_await Delay(delayBack, token);
    if (camera) camera->TransitToState(StaticValue::CameraController::StatePlayer);
}

// Pauses the world during the flight.
class CameraFocusSystem final : public StepSystem {
public:
    CameraFocusSystem(WayfarWorldController& worlds, ScreenManager& screens) : worlds(worlds), screens(screens) {}
    void OnUpdate() override {
        // Tries again on every update until both the camera and the target exist; the step simply
        // waits meanwhile.
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState>>([&](Entity step, CameraFocus& focus) {
            auto* camera = focus.IsFocus ? nullptr : SingleView<CameraController>(world);
            if (!camera) return;
            const bool isFirstLook = world.Has<StepShows>(step); // logs a missing object once
            const Object* target =
                TutorialObjectCollection::GetObjectInstanceByPath(focus.FocusTargetPath, isFirstLook);
            if (!target) return;
            // Set before the flight starts, otherwise the next update would launch a second one
            // for the same step.
            focus.IsFocus = true;
            MoveToTarget(*camera, target->Position(), focus.Duration, focus.DelayBack).Forget();
        });
    }
    void OnDestroy() override { lifetime.Cancel(); }

private:
    Task<> MoveToTarget(CameraController& camera, Vector3 place, float seconds, float delayBack) {
        // Held by the coroutine until ShowPlace ends, so the pause covers the stay at the target
        // too: with the defaults, 1 second of flight and 1 of delay.
        const WorldPause pause(worlds, screens);
        co_await ShowPlace(camera, place, seconds, delayBack, lifetime.Token());
    }

    WayfarWorldController& worlds;
    ScreenManager& screens;
    CancelSource lifetime;
};

// Flies to fixed coordinates, so no object has to be found, and the world keeps running. With the
// default Duration of 0 the move is given no time.
class CameraFocusPositionSystem final : public StepSystem {
public:
    void OnUpdate() override {
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState>>([&](CameraFocusPositionTag& focus) {
            auto* camera = focus.IsFocus ? nullptr : SingleView<CameraController>(world);
            if (!camera) return;
            focus.IsFocus = true;
            ShowPlace(*camera, focus.FocusPosition, focus.Duration, focus.DelayBack, lifetime.Token()).Forget();
        });
    }
    // Cancels the token shared by all flights of this system, so that none goes on after the world
    // is gone.
    void OnDestroy() override { lifetime.Cancel(); }

private:
    CancelSource lifetime;
};

} // namespace

void RegisterCameraSteps(SystemList& systems) {
    // Each word is registered with both the active and the complete action converter.
    AddTaskWord<CameraFocus, ITaskActiveActionComponentConverter, ITaskCompleteActionComponentConverter>("CameraFocus");
    AddTaskWord<CameraFocusPositionTag, ITaskActiveActionComponentConverter, ITaskCompleteActionComponentConverter>(
        "CameraFocusPositionTag");
    systems.Add<CameraFocusSystem, CameraFocusPositionSystem>();
}

} // namespace Game
