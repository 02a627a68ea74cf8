// Tutorial steps that lock the joystick or the inventory, and the hand that shows how to use the joystick.

#include "Engine/Animation/Tween.h"
#include "Foundation/TaskModule/StepSystem.h"
#include "Foundation/TutorialSystem/StepHolds.h"
#include "Game/Play/Story/TutorialSteps.h"
#include "Game/Screens/InventoryModule/CommonServices.h"
#include "Game/World/CharacterController/CharacterController.h"

namespace Game {

namespace {

struct SetJoyStickTag {
    bool Status = false; // true: unlocks the joystick, whatever has locked it
    REFLECT(SetJoyStickTag, Status)
};
struct SetInventoryItemActionTag { // what the player may do with the items in the backpack
    bool AllowDrag = true, AllowClick = true;
    REFLECT(SetInventoryItemActionTag, AllowDrag, AllowClick)
};

class SetJoyStickSystem final : public StepSystem {
public:
    explicit SetJoyStickSystem(SignalBus& signals) : signals(signals) {}

    void OnUpdate() override {
        WhenActivated<SetJoyStickTag>([&](Entity step, const SetJoyStickTag& wanted) {
            signals.Fire(PlayerInputStateSignal{wanted.Status});
            // Unlocking needs no undoing. A lock does: the Subscription held for the step sends
            // the unlocking signal when it is released, so the joystick doesn't stay locked after
            // the step.
            if (wanted.Status) return;
            // Captures the bus and not this, so the callback doesn't need the system when it runs.
            auto letWalk = [&signals = signals] { signals.Fire(PlayerInputStateSignal{true}); };
            HoldForStep(world, step, Subscription(letWalk));
        });
    }

private:
    SignalBus& signals;
};

class SetInventoryItemActionSystem final : public StepSystem {
public:
    explicit SetInventoryItemActionSystem(GameDataState& allowed) : allowed(allowed) {}

    void OnUpdate() override {
        WhenActivated<SetInventoryItemActionTag>([&](Entity step, const SetInventoryItemActionTag& wanted) {
            // Both flags go to true, not back to their earlier values, so the end of this step
            // also lifts limits set before it.
            auto giveBack = [&allowed = allowed] { allowed.AllowDragButton = allowed.AllowInventoryItemClick = true; };
            HoldForStep(world, step, Subscription(giveBack));
            allowed.AllowDragButton = wanted.AllowDrag;
            allowed.AllowInventoryItemClick = wanted.AllowClick;
        });
    }

private:
    GameDataState& allowed;
};

// Moves the hand along the child objects of `path`, in a loop.
class GuideJoyStickMono final : public Component {
public:
    Ref<Object> hand, path;
    float duration = 2; // seconds for the whole way
    REFLECT(GuideJoyStickMono, hand, path, duration)

    void OnEnable() override {
        if (!hand || !path) return;
        std::vector<Vector3> points;
        for (const Object* point : path->Children()) {
            const auto* rect = point->Get<RectTransform>();
            // Interface objects give their anchored position, because the hand is moved by its
            // AnchoredPosition too.
            points.push_back(rect ? Vector3{rect->AnchoredPosition.x, rect->AnchoredPosition.y, 0}
                                  : point->LocalPosition());
        }
        // A single point gives no way to move along; the hand then stays where it is.
        if (points.size() < 2) return;
        auto& moved = hand->Require<RectTransform>();
        // The Ref is tested in each call, since the hand may be gone while the tween runs.
        auto move = [moved = Ref<RectTransform>(moved)](Vector3 place) {
            if (moved) moved->AnchoredPosition = {place.x, place.y};
        };
        // Has to come before std::move, which takes the points away. It puts the hand at the start
        // without waiting for the tween's first update.
        move(points.front());
        // Unscaled time keeps the hand moving while the game's time is stopped.
        tween = Tween::Path(std::move(points), duration, move).SetEase(Ease::Linear).SetLoops(-1).SetUnscaled();
    }
    // The loop has no end of its own. The next OnEnable reads the points again and starts from the
    // first.
    void OnDisable() override { tween.Kill(); }

private:
    Tween tween;
};

} // namespace

void RegisterStickSteps(SystemList& systems) {
    RegisterComponents<GuideJoyStickMono>();
    AddTaskWord<SetInventoryItemActionTag, ITaskActiveActionComponentConverter>("SetInventoryItemActionTag");
    AddTaskWord<SetJoyStickTag, ITaskActiveActionComponentConverter>("SetJoyStickTag");
    systems.Add<SetInventoryItemActionSystem, SetJoyStickSystem>();
}

} // namespace Game
