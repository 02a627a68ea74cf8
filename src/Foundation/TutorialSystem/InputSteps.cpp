// Tutorial steps that lock or unlock input: all touches, list scrolling.

#include "Engine/Async/Timers.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/ScrollView.h"
#include "Foundation/TaskModule/StepSystem.h"
#include "Foundation/TutorialSystem/StepHolds.h"
#include "Foundation/TutorialSystem/Steps.h"
#include "Foundation/TutorialSystem/TutorialObjectCollection.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Foundation {

namespace {

namespace BlockType { // bit flags
// The values are added up: 3 locks the screens and puts up the overlay.
enum : int {
    UI = 1,      // locks the input of all screens
    Gameplay = 2 // an overlay receives all touches
};
} // namespace BlockType

// The fields are shared; the derived type decides whether they are applied when the step is
// activated or when it completes.
struct SetBlockInput {
    int BlockTypes = 0;
    bool Status = false; // true: block
    float InTime = -1;   // seconds until the status is inverted; 0 or less: never
    REFLECT(SetBlockInput, BlockTypes, Status, InTime)
};
struct SetBlockInputInActiveAction : SetBlockInput {
    REFLECT_DERIVED(SetBlockInputInActiveAction, SetBlockInput)
};
struct SetBlockInputInCompleteAction : SetBlockInput {
    REFLECT_DERIVED(SetBlockInputInCompleteAction, SetBlockInput)
};

struct SetEvenSystemTag {
    bool Status = false; // false: all input of screens is locked
    REFLECT(SetEvenSystemTag, Status)
};
struct SetOSADragTag {
    std::string OsaPath; // path of a list
    bool AllowDrag = false, AllowScroll = false;
    REFLECT(SetOSADragTag, OsaPath, AllowDrag, AllowScroll)
};

// All locks are released at the latest when their step, or the tutorial of the step, has ended.
struct SetBlockInputSystemSystem final : StepSystem {
    void OnUpdate() override {
        // Comes first, because Apply replaces blocker: if a new step took over in the same update,
        // the end of the old one would go unnoticed and its lock could stay.
        if (blocker && !IsRunning(world, blocker)) Release();
        WhenActivated<SetBlockInputInActiveAction>(
            [&](Entity step, const SetBlockInputInActiveAction& block) { Apply(block, step); });
        WhenCompleted<SetBlockInputInCompleteAction>([&](Entity step, const SetBlockInputInCompleteAction& block) {
            // The step is ending, so the lock belongs to its tutorial instead. A step without a
            // ContainerOwner applies nothing.
            if (const auto* tutorial = world.Find<ContainerOwner>(step)) Apply(block, tutorial->Value);
        });
    }
    void OnDestroy() override { Release(); }

    // Sets the given kinds to the status and leaves the others alone. SetEventSystemSystem calls
    // it too, without becoming the blocker.
    void SetupBlockState(int blockType, bool status) {
        if (blockType & BlockType::UI) interface = status ? EventSystem::Current().Lock() : Subscription();
        // Nothing is left to do if the overlay is already as wanted. This keeps a second one from
        // being spawned over the first, and Recycle from getting a null.
        if (!(blockType & BlockType::Gameplay) || status == static_cast<bool>(blockInputCanvas)) return;
        if (status)
            blockInputCanvas = ObjectPoolManager::Instance().Spawn("BlockInputCanvas");
        else
            Recycle(*std::exchange(blockInputCanvas, nullptr).Get());
    }

private:
    void Apply(const SetBlockInput& block, Entity by) {
        // There is one blocker at a time: a later block takes over, and the locks are then
        // released with its step or tutorial.
        blocker = by;
        SetupBlockState(block.BlockTypes, block.Status);
        // Stops the pending reversal of an earlier block, which would otherwise undo this one.
        counterDisposable = {};
        // A block with Status true and InTime 2 locks now and unlocks the same types after 2
        // seconds.
        if (block.InTime > 0)
            counterDisposable = Timer::Once(block.InTime, [this, types = block.BlockTypes, status = !block.Status] {
                SetupBlockState(types, status);
            });
    }
    void Release() {
        blocker = {};
        counterDisposable.End();
        SetupBlockState(BlockType::UI | BlockType::Gameplay, false);
    }

    Entity blocker;
    Subscription interface, counterDisposable;
    Ref<Object> blockInputCanvas;
};

struct SetEventSystemSystem final : StepSystem {
    void OnUpdate() override {
        WhenActivated<SetEvenSystemTag>([&](Entity step, const SetEvenSystemTag& wanted) {
            // True ends only the lock kept by SetBlockInputSystemSystem. False takes a separate
            // lock that is held for this step.
            if (wanted.Status)
                world.FindSystem<SetBlockInputSystemSystem>()->SetupBlockState(BlockType::UI, false);
            else
                HoldForStep(world, step, EventSystem::Current().Lock());
        });
    }
};

struct ControlOSASystem final : StepSystem {
    void OnUpdate() override {
        WhenActivated<SetOSADragTag>([&](Entity step, const SetOSADragTag& wanted) {
            const Object* object = TutorialObjectCollection::GetObjectInstanceByPath(wanted.OsaPath);
            const Ref<ScrollView> list = object ? object->Get<ScrollView>() : nullptr;
            // The list is searched for once; if it isn't there at activation, the step changes
            // nothing.
            if (!list) return;
            // Takes the present settings before they are changed below. The Ref is checked because
            // the list may be destroyed before the step ends.
            auto giveBack = [list, drag = list->DragEnabled, wheel = list->WheelEnabled] {
                if (list) list->DragEnabled = drag, list->WheelEnabled = wheel;
            };
            HoldForStep(world, step, Subscription(giveBack));
            list->DragEnabled = wanted.AllowDrag;
            list->WheelEnabled = wanted.AllowScroll;
        });
    }
};

} // namespace

void RegisterInputSteps(SystemList& systems) {
    AddTaskWord<SetBlockInputInActiveAction, ITaskActiveActionComponentConverter>("SetBlockInputInActiveAction");
    AddTaskWord<SetBlockInputInCompleteAction, ITaskCompleteActionComponentConverter>("SetBlockInputInCompleteAction");
    AddTaskWord<SetEvenSystemTag, ITaskActiveActionComponentConverter>("SetEvenSystemTag");
    AddTaskWord<SetOSADragTag, ITaskActiveActionComponentConverter>("SetOSADragTag");
    systems.Add<ControlOSASystem, SetBlockInputSystemSystem, SetEventSystemSystem>();
}

} // namespace Foundation
