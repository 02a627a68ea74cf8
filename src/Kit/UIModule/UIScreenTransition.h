#pragma once
// Opening and closing animation of a screen ("Intro", "Outro"), defined in the view's file:
//
//     ShopView  ShopView  TweenTransition
//         panel  Image …
//             + TweenAnimation Id=Intro Kind=Scale To=0.8,0.8,1 IsFrom=true Duration=0.2
//             + TweenAnimation Id=Outro Kind=Fade To=0 Duration=0.15
//
// Without an animation the screen appears at once. Touches are ignored while an animation plays.

#include "Engine/Async/Task.h"
#include "Engine/Base/Subscription.h"
#include "Engine/Scene/Object.h"

namespace Kit {

// Plays the animations: one of those in TransitionUnits.h, or a custom one.
class TransitionAnimationUnit : public Component {
public:
    virtual void SetupAnim() {} // once, before the first animation
    // Done when the animation ends. A running animation is abandoned.
    virtual Task<> PlayAnimation(std::string animationType) = 0;
};

class UIScreenTransition final : public Component {
public:
    Ref<TransitionAnimationUnit> transitionAnimationUnit; // default: the one on this object
    bool lockInput = true;                                // while it plays
    bool waitTransition = true; // false: the caller continues at once, while the animation plays on
    REFLECT(UIScreenTransition, transitionAnimationUnit, lockInput, waitTransition)

    Task<> PlayIntroAnim() { return PlayAnim("Intro"); }
    Task<> PlayOutroAnim() { return PlayAnim("Outro"); }
    // Does nothing while another animation plays.
    Task<> PlayAnim(std::string animType);
    // Skips the next animation: the screen appears at once.
    void SkipNext() { skipsNext = true; }
    bool IsPlaying() const { return playing && !playing->IsDone(); }
    // Ends the animation for its waiters and unlocks the input. Also happens when the view is deactivated or destroyed.
    void Stop();

    void Awake() override;
    void OnDisable() override { Stop(); }

private:
    static Task<> Run(Ref<UIScreenTransition> self, std::string animType, CompletionSource<> end);

    std::optional<CompletionSource<>> playing;
    Subscription inputLock;
    bool skipsNext = false;
};

} // namespace Kit
