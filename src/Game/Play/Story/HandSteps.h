#pragma once
// Tutorial hand: slides from one object to another in a loop, until the player has done the same. Its template is
// `FTUEHand`; another one needs a component that implements IHandController.

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Timers.h"
#include "Engine/UI/RectTransform.h"

namespace Game {

struct FtueHandComponent {
    std::string AddressablePath = "FTUEHand";
    // Names or paths of objects. Alternatives are separated by "|": the hand shows the first pair with both objects
    // visible, the source uncovered and not at the target yet. With one object as source and target, it rests there.
    std::string sourceObj, targetObj;
    Engine::Ease Ease = Engine::Ease::Linear;
    float Time = 1; // seconds for one way
    ELoop LoopType = ELoop::Restart;
    Vector3 Roration, Scale{1, 1, 1}, OffSet; // of the hand; OffSet is ignored
    REFLECT(FtueHandComponent, AddressablePath, sourceObj, targetObj, Ease, Time, LoopType, Roration, Scale, OffSet)
};

struct IHandController {
    virtual ~IHandController() = default;
    virtual void Animation(const FtueHandComponent& step) = 0;
};

class FTUEHandController final : public Component, public IHandController {
public:
    Ref<Object> objHand;
    REFLECT(FTUEHandController, objHand)

    // The hand is visible while both objects are, and nothing covers the first.
    void Animation(const FtueHandComponent& step) override;
    void OnDisable() override;

    using Way = std::pair<Object*, Object*>;
    Way FindWay() const; // source and target; null when nothing can be shown

private:
    void Follow();

    FtueHandComponent shown;
    Vector3 from, to; // where the hand begins and ends
    Subscription search;
    Tween currentTween;
};

struct MoveAnimationTag {
    std::string SourceObject, SourceAnimation, TargetObject; // start, moved object, destination
    REFLECT(MoveAnimationTag, SourceObject, SourceAnimation, TargetObject)
};

// Moves an object of a screen to its destination in a loop, as a demonstration. Stop() restores its position.
class MoveAnimationController final : public Component {
public:
    REFLECT(MoveAnimationController)
    void MoveObj(const MoveAnimationTag& step);
    void Stop();
    void OnAdded() override;
    void OnDestroy() override { currenTween.Kill(); }

private:
    bool isMoving = false;
    Vector2 originPos;
    Ref<RectTransform> rec;
    Tween currenTween;
};

} // namespace Game
