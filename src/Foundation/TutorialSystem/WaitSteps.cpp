// Tutorial goals for simple events: a screen opens, a tap, time passes.

#include "Engine/UI/EventSystem.h"
#include "Foundation/TutorialSystem/GoalSystem.h"
#include "Foundation/TutorialSystem/StepHolds.h"
#include "Foundation/TutorialSystem/Steps.h"
#include "Foundation/TutorialSystem/TutorialObjectCollection.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Foundation {

namespace {

struct WaitOnEnterScreen {
    std::string ScreenId; // end of the screen's id, such as the name of its view
    bool IsLockUIInput = false;
    REFLECT(WaitOnEnterScreen, ScreenId, IsLockUIInput)
};
struct TapAnyWhereToComplete {
    bool IsPointerUp = false; // true: on release, false: on press
    float DelayTime = 0;      // seconds from the tap to the end of the step
    // End of the step in elapsed time, set by the system while the step runs; a negative value
    // means that no tap has come yet.
    double NextEndTimeValue = -1;
    REFLECT(TapAnyWhereToComplete, IsPointerUp, DelayTime)
};
struct TapToGameObjectComplete {
    std::string GameObjectPath;
    float Delaytime = 0; // seconds in which taps are ignored
    REFLECT(TapToGameObjectComplete, GameObjectPath, Delaytime)
};
struct WaitTime {
    float Seconds = 0;
    double NextEndTimeValue = -1;
    REFLECT(WaitTime, Seconds)
};

class WaitOnEnterScreenSystem final : public GoalSystem {
public:
    explicit WaitOnEnterScreenSystem(ScreenManager& screens) : screens(screens) {}

    void OnUpdate() override {
        CompleteWhen<const WaitOnEnterScreen>([&](Entity step, const WaitOnEnterScreen& goal) {
            // Only on the first update, otherwise a further lock would be taken on each one.
            if (goal.IsLockUIInput && HasJustBegun(step)) HoldForStep(world, step, EventSystem::Current().Lock());
            // Tests the state and not an event, so the step also ends if the screen is already
            // open. While no screen is active it goes on waiting.
            const auto& front = screens.CurrentActiveScreen.Get();
            return front && front->ScreenId().ends_with(goal.ScreenId);
        });
    }

private:
    ScreenManager& screens;
};

struct WaitTapToScreenSystem final : GoalSystem {
    void OnUpdate() override {
        const EventSystem& touches = EventSystem::Current();
        CompleteWhen<TapAnyWhereToComplete>([&](Entity step, TapAnyWhereToComplete& goal) {
            // Clears the time left from an earlier run of the same step, which would otherwise end
            // it at once.
            if (HasJustBegun(step)) goal.NextEndTimeValue = -1;
            if (goal.NextEndTimeValue < 0) {
                if (!(goal.IsPointerUp ? touches.ReleasedThisFrame() : touches.PressedThisFrame())) return false;
                // The first tap fixes the end, and later taps do not move it: a tap at 12 s with a
                // delay of 0.5 ends the step at 12.5 s. With no delay the check below passes in
                // the same update.
                goal.NextEndTimeValue = Time().Elapsed + std::max(goal.DelayTime, 0.f);
            }
            return Time().Elapsed >= goal.NextEndTimeValue;
        });
        CompleteWhen<TapToGameObjectComplete>([&](Entity, TapToGameObjectComplete& goal) {
            // Counts down in the component itself, so the field holds the time that remains. A
            // click in the update that reaches zero already counts.
            goal.Delaytime -= Time().Delta;
            const Object* tapped = goal.Delaytime <= 0 ? touches.ClickedThisFrame() : nullptr;
            if (!tapped) return false;
            // Looked up at the click and not at the start, so the object may appear while the step
            // is running. If it is missing, the click is ignored and the step stays open.
            const Object* wanted = TutorialObjectCollection::GetObjectInstanceByPath(goal.GameObjectPath);
            return wanted && tapped->IsInside(*wanted);
        });
    }
};

struct WaitTimeSystem final : GoalSystem {
    void OnUpdate() override {
        CompleteWhen<WaitTime>([&](Entity step, WaitTime& goal) {
            // Must come before the comparison: the initial -1 would count as already over. A step
            // of 3 seconds that begins at 10 s ends at 13 s.
            if (HasJustBegun(step)) goal.NextEndTimeValue = Time().Elapsed + goal.Seconds;
            return Time().Elapsed >= goal.NextEndTimeValue;
        });
    }
};

} // namespace

// The strings are the names by which steps refer to these goals. There are four words but three
// systems, because one system handles both kinds of tap.
void RegisterWaitSteps(SystemList& systems) {
    AddTaskWord<TapAnyWhereToComplete, ITaskGoalComponentConverter>("TapAnyWhereToComplete");
    AddTaskWord<TapToGameObjectComplete, ITaskGoalComponentConverter>("TapToGameObjectComplete");
    AddTaskWord<WaitOnEnterScreen, ITaskGoalComponentConverter>("WaitOnEnterScreen");
    AddTaskWord<WaitTime, ITaskGoalComponentConverter>("WaitTime");
    systems.Add<WaitOnEnterScreenSystem, WaitTapToScreenSystem, WaitTimeSystem>();
}

} // namespace Foundation
