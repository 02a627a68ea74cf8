#pragma once
// Tutorial effects on UI objects: tweens, tooltips, colours. Steps list them for the objects that they change:
//
//     "Effects": [{"$type": "TweenAnimationEffect", "Animations": [
//         {"$type": "ScaleTweenAnimationInfo", "endScale": {"x": 1.2, "y": 1.2, "z": 1}, "loops": -1, "loopType": "Yoyo"}]}]

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Control.h"
#include "Foundation/TutorialSystem/FtueEffects.h"
#include "Game/Rules/Services/TooltipControllerView.h"

namespace Game {

// ---- Tweens

struct ITweenAnimationInfo {
    virtual ~ITweenAnimationInfo() = default;
    virtual Tween CreateTween(Object& target) const = 0; // empty when the target lacks the component
};

struct BaseTweenAnimationInfo : ITweenAnimationInfo {
    float delay = 0, duration = 1; // seconds
    Ease easeType = Ease::OutQuad;
    ELoop loopType = ELoop::Restart;
    int loops = 1; // -1: without end
    std::string id;
    bool isFrom = false; // true: from the start value to the current one, else from the current one to the end value
    REFLECT(BaseTweenAnimationInfo, delay, duration, easeType, loopType, loops, id, isFrom)

    Tween CreateTween(Object& target) const final;

protected:
    virtual Tween Make(Object& target) const = 0;
};

struct FadeTweenAnimationInfo final : BaseTweenAnimationInfo {
    float startAlpha = 0, endAlpha = 1;
    REFLECT_DERIVED(FadeTweenAnimationInfo, BaseTweenAnimationInfo, startAlpha, endAlpha)
    Tween Make(Object& target) const override;
};
struct ScaleTweenAnimationInfo final : BaseTweenAnimationInfo {
    Vector3 startScale, endScale{1, 1, 1};
    REFLECT_DERIVED(ScaleTweenAnimationInfo, BaseTweenAnimationInfo, startScale, endScale)
    Tween Make(Object& target) const override;
};
struct SliderValueTweenAnimationInfo final : BaseTweenAnimationInfo {
    float startValue = 0, endValue = 1;
    REFLECT_DERIVED(SliderValueTweenAnimationInfo, BaseTweenAnimationInfo, startValue, endValue)
    Tween Make(Object& target) const override;
};
struct MoveTweenAnimationInfo final : BaseTweenAnimationInfo {
    Vector3 startPosition, endPosition; // in the world
    REFLECT_DERIVED(MoveTweenAnimationInfo, BaseTweenAnimationInfo, startPosition, endPosition)
    Tween Make(Object& target) const override;
};
struct MoveTargetTweenAnimationInfo final : BaseTweenAnimationInfo {
    std::string StartObjectPath, EndObjectPath;
    REFLECT_DERIVED(MoveTargetTweenAnimationInfo, BaseTweenAnimationInfo, StartObjectPath, EndObjectPath)
    Tween Make(Object& target) const override;
};

// A component that creates the tween for its object.
struct ICustomTweenAnimation {
    virtual ~ICustomTweenAnimation() = default;
    virtual Tween GetTween() = 0;
};
struct CustomTweenAnimationEffect final : ITweenAnimationInfo {
    REFLECT(CustomTweenAnimationEffect)
    Tween CreateTween(Object& target) const override;
};
// Demonstration of equipping: a hand takes an item and lifts its ghost.
class EquipItemStepTween final : public Component, public ICustomTweenAnimation {
public:
    Ref<Object> handObj, itemGhostObj;
    REFLECT(EquipItemStepTween, handObj, itemGhostObj)
    Tween GetTween() override;
};

// ---- Effects

struct TweenAnimationEffect final : IFtueEffect {
    bool PlayInSequence = false; // one after the other; loopType and loops then apply to the whole sequence
    ELoop loopType = ELoop::Restart;
    int loops = 1;
    std::vector<std::shared_ptr<ITweenAnimationInfo>> Animations;
    REFLECT(TweenAnimationEffect, PlayInSequence, loopType, loops, Animations)

    Task<> Initialize(Object& target) override;
    void Cleanup() override;

private:
    std::vector<Tween> currentTweens;
};

struct TooltipEffect final : IFtueEffect {
    std::string Content; // an entry of the default table
    TooltipPositionType PositionType = TooltipPositionType::Auto;
    bool tapToClose = true;
    REFLECT(TooltipEffect, Content, PositionType, tapToClose)

    Task<> Initialize(Object& target) override;
    void Cleanup() override;
};

// Tints the object: a colour as in texts ("#FFD97A").
struct UIEffectInfo final : IFtueEffect {
    bool IsApplyToChildren = false; // also tints its children
    std::string EffectPreset;
    REFLECT(UIEffectInfo, IsApplyToChildren, EffectPreset)

    Task<> Initialize(Object& target) override;
    void Cleanup() override;

private:
    std::vector<std::pair<Ref<Graphic>, Color>> own; // original colours
};

// Draws the popup of an item above the objects that the step has raised.
struct CustomEquipArmorStepScript final : IFtueEffect {
    REFLECT(CustomEquipArmorStepScript)
    Task<> Initialize(Object& target) override;
    void Cleanup() override;

private:
    Subscription screenChangeDisposable;
    Ref<Object> inventoryItemDetailPopup;
};

} // namespace Game
