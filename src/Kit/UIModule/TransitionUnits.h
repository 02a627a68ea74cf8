#pragma once
// Players for screen transitions: tweens, animator, timeline.

#include "Engine/Animation/Animator.h"
#include "Engine/Animation/Tween.h"
#include "Kit/UIModule/BaseView.h"
#include "Kit/UIModule/UIScreenTransition.h"

namespace Kit {

// How the tweens of one transition are combined.
struct TweenData {
    std::string animationType;
    bool playInSequence = false; // one after the other, the shortest first; otherwise all at once
    float sequenceDelay = 0;     // seconds before the first
    REFLECT(TweenData, animationType, playInSequence, sequenceDelay)
};

// Plays all TweenAnimation components of this object, and below it, that have the animation's name as their Id.
class TweenTransition final : public TransitionAnimationUnit {
public:
    std::vector<TweenData> tweenAnimations; // only for transitions that need more than playing all tweens together
    REFLECT(TweenTransition, tweenAnimations)

    void SetupAnim() override;
    Task<> PlayAnimation(std::string animationType) override;
    void OnDestroy() override;

private:
    Sequence& SequenceOf(const std::string& animationType);

    std::map<std::string, Sequence> sequences; // created on first use
};

// Fires the animator trigger named like the transition, and waits until the resulting state has played.
class AnimatorTransition final : public TransitionAnimationUnit {
public:
    Ref<Animator> animator; // default: the one on this object
    REFLECT(AnimatorTransition, animator)

    Task<> PlayAnimation(std::string animationType) override;
};

// Plays the timeline on the child object named like the transition.
class PlayableDirectorTransition final : public TransitionAnimationUnit {
public:
    REFLECT(PlayableDirectorTransition)

    Task<> PlayAnimation(std::string animationType) override;
};

// Default transition of popups: a fade; popups without a template also grow into place. Input is not locked.
class PopupTransition final : public TransitionAnimationUnit {
public:
    REFLECT(PopupTransition)
    static void AddTo(BaseView& view); // unless the view has its own transition

    Task<> PlayAnimation(std::string animationType) override;
    void OnDisable() override { Stop(); }

private:
    void Stop();

    Ref<CanvasGroup> viewRoot;
    Ref<Object> frame; // panel of a popup without a template
    Tween growing, fading;
};

} // namespace Kit
