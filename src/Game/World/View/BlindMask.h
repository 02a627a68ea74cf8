/*
 * Shrinks a mask from fromScale to its initial scale to blind, and grows it back to unblind, after
 * which Cleanup hides the object.
 */
#pragma once
// Screen mask of the blind effect: closes in on the hero.

#include "Engine/Animation/Tween.h"
#include "Engine/Scene/Object.h"

namespace Game {

class BlindMask final : public Component {
public:
    Ref<Object> mask;
    bool useAnimation = true;
    float fromScale = 5; // at which the mask is off the screen
    float animationDuration = 0.3f;
    Ease animationEase = Ease::OutFlash;
    REFLECT(BlindMask, mask, useAnimation, fromScale, animationDuration, animationEase)

    void Awake() override { initialScale = mask->LocalScale(); }
    void Blind() {
        // With a tween already set, a repeated call does not restart the shrinking.
        if (useAnimation && !fitTween) Fit(Vector3::One() * fromScale, initialScale);
    }
    void Deblind() {
        if (!useAnimation) return;
        Fit(initialScale, Vector3::One() * fromScale);
        // Attached after Fit, which replaces the tween.
        fitTween.OnComplete([this] { Cleanup(); });
    }
    void Cleanup() {
        fitTween.Kill();
        Owner().SetActive(false);
    }

private:
    void Fit(Vector3 from, Vector3 to) {
        fitTween.Kill();
        mask->SetLocalScale(from);
        fitTween = Tween::Scale(*mask, to, animationDuration).SetEase(animationEase);
    }

    // Read in Awake: if it is 1, Blind scales from 5 to 1.
    Vector3 initialScale;
    Tween fitTween;
};

} // namespace Game
