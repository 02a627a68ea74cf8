#pragma once
// The ways to animate a screen that comes or goes: tweens, an animator or a timeline.

#include "Engine/Animation/Animator.h"
#include "Engine/Animation/Tween.h"
#include "Kit/UIModule/BaseView.h"
#include "Kit/UIModule/UIScreenTransition.h"

namespace Kit {

// How the tweens of one animation go together.
struct TweenData {
    std::string animationType;
    bool playInSequence = false; // one after the other, the shortest first; else all at once
    float sequenceDelay = 0;     // seconds before the first
    REFLECT(TweenData, animationType, playInSequence, sequenceDelay)
};

// Plays all TweenAnimation components of this object, and below it, that have the animation's name as their Id.
class TweenTransition final : public TransitionAnimationUnit {
public:
    std::vector<TweenData> tweenAnimations; // only for those that are not simply played together
    REFLECT(TweenTransition, tweenAnimations)

    void SetupAnim() override;
    Task<> PlayAnimation(std::string animationType) override;
    void OnDestroy() override;

private:
    Sequence& SequenceOf(const std::string& animationType);

    std::map<std::string, Sequence> sequences; // made when they are first played
};

// Pulls the trigger of the animation's name and waits until the state that it leads to has played.
class AnimatorTransition final : public TransitionAnimationUnit {
public:
    Ref<Animator> animator; // the one of this object unless another is named
    REFLECT(AnimatorTransition, animator)

    Task<> PlayAnimation(std::string animationType) override;
};

// Plays the timeline of the object below that has the animation's name.
class PlayableDirectorTransition final : public TransitionAnimationUnit {
public:
    REFLECT(PlayableDirectorTransition)

    Task<> PlayAnimation(std::string animationType) override;
};

// How popups come and go whose files say nothing of it. They fade away; those without a file grow into their place, too.
// Nobody waits for that: they can be touched at once.
class PopupTransition final : public TransitionAnimationUnit {
public:
    REFLECT(PopupTransition)
    static void AddTo(BaseView& view); // unless it has a way of its own

    Task<> PlayAnimation(std::string animationType) override;
    void OnDisable() override { Stop(); }

private:
    void Stop();

    Ref<CanvasGroup> viewRoot;
    Ref<Object> frame; // of one without a file
    Tween growing, fading;
};

} // namespace Kit
