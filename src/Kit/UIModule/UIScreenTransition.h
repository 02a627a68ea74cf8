#pragma once
// How a screen comes and goes. The animations stand in the view's file, on the view itself or on anything below it:
//
//     ShopView  ShopView  TweenTransition
//         panel  Image …
//             + TweenAnimation Id=Intro Kind=Scale To=0.8,0.8,1 IsFrom=true Duration=0.2
//             + TweenAnimation Id=Outro Kind=Fade To=0 Duration=0.15
//
// Without any the screen is there at once. While an animation plays, nothing of the interface takes touches.

#include "Engine/Async/Task.h"
#include "Engine/Base/Subscription.h"
#include "Engine/Scene/Object.h"

namespace Kit {

// What plays them: one of those in TransitionUnits.h, or the game's own.
class TransitionAnimationUnit : public Component {
public:
    virtual void SetupAnim() {} // once, before the first one
    // Done at its end. Another one that still plays is given up.
    virtual Task<> PlayAnimation(std::string animationType) = 0;
};

class UIScreenTransition final : public Component {
public:
    Ref<TransitionAnimationUnit> transitionAnimationUnit; // the one of this object unless another is named
    bool lockInput = true;                                // while it plays
    bool waitTransition = true;                           // else the caller goes on at once, and the animation plays on
    REFLECT(UIScreenTransition, transitionAnimationUnit, lockInput, waitTransition)

    Task<> PlayIntroAnim() { return PlayAnim("Intro"); }
    Task<> PlayOutroAnim() { return PlayAnim("Outro"); }
    // Nothing while another one plays.
    Task<> PlayAnim(std::string animType);
    // The next animation ends as it begins: the screen is simply there.
    void SkipNext() { skipsNext = true; }
    bool IsPlaying() const { return playing && !playing->IsDone(); }
    // Whoever waits for it goes on, and the input is free again. So it ends too when the view is switched off or goes.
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
