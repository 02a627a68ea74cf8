/*
 * Demonstrates a gesture to the player, either with a hand that slides between two objects or by
 * moving an object itself. For the hand, a timer polls FindWay and Follow restarts the loop when
 * the visible pair or its positions change. For a moved object, a controller is added to it for
 * the duration of the step, and its removal frees the object for another step.
 */
#include "Game/Play/Story/HandSteps.h"

#include "Foundation/TutorialSystem/StepHolds.h"
#include "Foundation/TutorialSystem/TutorialObjectCollection.h"
#include "Foundation/TutorialSystem/UIUtilities.h"
#include "Game/Play/Story/StorySteps.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// The hand rests on the source before it moves: an item has to be held for a moment before it can be pulled out of a list.
static constexpr float HoldSeconds = 0.5f;
static constexpr float ReachedDistance = 20; // pixels

// ---- Hand

void FTUEHandController::Animation(const FtueHandComponent& step) {
    currentTween.Kill();
    shown = step;
    objHand->SetLocalScale(step.Scale);
    objHand->SetLocalEuler(step.Roration);
    objHand->SetActive(false);
    search = Timer::EveryFromNow(0.2, [this] {
        Follow();
        return true;
    });
}

FTUEHandController::Way FTUEHandController::FindWay() const {
    // Cuts off the part before "|": "a|b" gives "a" and leaves "b", then "b" and leaves nothing.
    // The min keeps the last cut within the text, where no separator follows.
    auto takeFirst = [](std::string_view& names) {
        const std::string_view first = names.substr(0, names.find('|'));
        names.remove_prefix(std::min(first.size() + 1, names.size()));
        return TutorialObjectCollection::GetObjectInstanceByPath(first, false);
    };
    for (std::string_view sources = shown.sourceObj, targets = shown.targetObj; !sources.empty();) {
        // Both lists advance together, before anything is rejected, so that the n-th source stays
        // paired with the n-th target.
        Object *source = takeFirst(sources), *target = takeFirst(targets);
        if (!source || !target || !source->IsActive() || !target->IsActive() || UIUtilities::IsCovered(*source))
            continue;
        // A single object is at distance 0 from itself and would count as reached, hence the first
        // test. For two objects, 19 pixels apart is reached and 20 is not.
        const bool isThere = source != target && Distance(source->Position(), target->Position()) < ReachedDistance;
        if (!isThere) return {source, target};
    }
    return {};
}

void FTUEHandController::Follow() {
    const auto [source, target] = FindWay();
    const bool canBeSeen = source != nullptr;
    // With a single object, the hand rests on its middle: the pivot of a button may be a corner. Drags join two pivots.
    auto placeOf = [isResting = source == target](const Object& object) {
        const auto* rect = isResting ? object.Get<RectTransform>() : nullptr;
        if (!rect) return object.Position();
        const Vector2 middle = rect->Area().Center();
        return object.WorldMatrix().Point({middle.x, middle.y, 0});
    };
    const bool hasMoved = canBeSeen && (placeOf(*source) != from || placeOf(*target) != to);
    // Runs at each poll; without this return the loop would start over every 0.2 seconds and the
    // hand would never leave the source.
    if (canBeSeen == objHand->IsActive() && !hasMoved) return;
    currentTween.Kill();
    // Tested before SetActive, so the effect plays when the hand appears and not when a visible
    // hand changes its way.
    if (canBeSeen && !objHand->IsActive()) PlayEffect("hand");
    objHand->SetActive(canBeSeen);
    if (!canBeSeen) return;
    from = placeOf(*source);
    to = placeOf(*target);
    objHand->SetPosition(from);
    // The pause is part of the loop: with a Time of 1, one pass takes 1.5 seconds. A resting hand
    // has equal ends and stays in place.
    currentTween = Sequence::Create()
                       .AppendInterval(HoldSeconds)
                       .Append(Tween::Move(*objHand, to, shown.Time).SetEase(shown.Ease))
                       .SetLoops(-1, shown.LoopType)
                       .SetUnscaled();
}

void FTUEHandController::OnDisable() {
    search.End();
    currentTween.Kill();
}

// ---- Moving objects

void MoveAnimationController::OnAdded() {
    rec = Owner().Get<RectTransform>();
    if (rec) originPos = rec->AnchoredPosition;
}

void MoveAnimationController::MoveObj(const MoveAnimationTag& step) {
    const Object* source = TutorialObjectCollection::GetObjectInstanceByPath(step.SourceObject);
    const Object* target = TutorialObjectCollection::GetObjectInstanceByPath(step.TargetObject);
    // If either end is missing, nothing moves, but the controller stays on the object until Stop.
    if (isMoving || !source || !target) return;
    isMoving = true;
    Owner().SetPosition(source->Position());
    currenTween = Tween::Move(Owner(), target->Position(), 1).SetLoops(-1);
}

void MoveAnimationController::Stop() {
    // The tween goes first, as it would otherwise overwrite the restored position. Removing the
    // component comes last, because no member may be used afterwards.
    currenTween.Kill();
    if (rec) rec->AnchoredPosition = originPos;
    Owner().Remove(*this);
}

namespace {

class FTUEAnimationHandSystem final : public ShowingSystem {
public:
    explicit FTUEAnimationHandSystem(ScreenManager& screens) : screens(screens) {}
    void OnUpdate() override {
        WhenShown<FtueHandComponent>([&](Entity step, const FtueHandComponent& animation) {
            Object& hand = ShowForStep(world, step, animation.AddressablePath);
            hand.SetParent(screens.CurrentOverlayRoot);
            hand.SetLocalScale({1, 1, 1});
            // A template without IHandController is still shown, but nothing animates it.
            if (auto* controller = hand.Get<IHandController>()) controller->Animation(animation);
        });
    }

private:
    ScreenManager& screens;
};

struct MoveAnimationSystem final : StepSystem {
    void OnUpdate() override {
        WhenActivated<MoveAnimationTag>([&](Entity step, const MoveAnimationTag& animation) {
            Object* moved = TutorialObjectCollection::GetObjectInstanceByPath(animation.SourceAnimation);
            if (!moved || moved->Get<MoveAnimationController>()) return; // another step moves it
            const Ref<MoveAnimationController> controller = moved->Add<MoveAnimationController>();
            controller->MoveObj(animation);
            HoldForStep(world, step, Subscription([controller] {
                            // The object may be gone before the step ends, so the reference is
                            // tested first.
                            if (controller) controller->Stop();
                        }));
        });
    }
};

} // namespace

void RegisterHandSteps(SystemList& systems) {
    RegisterComponents<FTUEHandController, MoveAnimationController>();
    AddTaskWord<FtueHandComponent, ITaskActiveActionComponentConverter>("FtueHandComponent");
    AddTaskWord<MoveAnimationTag, ITaskActiveActionComponentConverter>("MoveAnimationTag");
    systems.Add<FTUEAnimationHandSystem, MoveAnimationSystem>();
}

} // namespace Game
