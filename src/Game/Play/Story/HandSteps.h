#pragma once
// A hand that slides from one thing to another, again and again, until the player has done the same. What lies in the
// template `FTUEHand` moves; another hand is another template with a component that is an IHandController.

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Timers.h"
#include "Engine/UI/RectTransform.h"

namespace Game {

struct FtueHandComponent {
    std::string AddressablePath = "FTUEHand";
    std::string sourceObj, targetObj; // names or paths
    Engine::Ease Ease = Engine::Ease::Linear;
    float Time = 1; // seconds for one way
    ELoop LoopType = ELoop::Restart;
    Vector3 Roration, Scale{1, 1, 1}, OffSet; // of the hand; nobody asks for the last one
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

    // It is there while both can be seen.
    void Animation(const FtueHandComponent& step) override;
    void OnDisable() override;

private:
    void Follow();

    FtueHandComponent shown;
    Vector3 from, to; // where the two are
    Subscription search;
    Tween currentTween;
};

struct MoveAnimationTag {
    std::string SourceObject, SourceAnimation, TargetObject; // from, what moves, and where to
    REFLECT(MoveAnimationTag, SourceObject, SourceAnimation, TargetObject)
};

// On something of a screen that shows by itself how it can be moved. Afterwards it is back in its place.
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
