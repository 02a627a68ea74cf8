#pragma once
// Controls that affect all their children: opacity, clipping, fitting to the screen and its safe area.

#include "Engine/UI/Control.h"

namespace Engine {

// Fades, greys out or blocks a whole subtree.
class CanvasGroup final : public Control {
public:
    float Alpha = 1;
    bool Interactable = true;  // buttons in it react
    bool BlocksTouches = true; // if false, touches pass through the whole subtree
    bool GrayScale = false;
    bool IgnoreParentGroups = false;
    REFLECT(CanvasGroup, Alpha, Interactable, BlocksTouches, GrayScale, IgnoreParentGroups)

    void Frame(DrawState& state) override {
        if (IgnoreParentGroups)
            state.Alpha = 1, state.Interactable = state.BlocksTouches = true, state.GrayScale = false;
        state.Alpha *= Clamp01(Alpha);
        state.Interactable &= Interactable;
        state.BlocksTouches &= BlocksTouches;
        state.GrayScale |= GrayScale;
    }
};

// Clips drawing and touches of its children to its rectangle.
class Mask final : public Control {
public:
    Vector4 Padding; // left, top, right, bottom: moves the edges inwards
    REFLECT(Mask, Padding)

    void Frame(DrawState& state) override;
};

// Base class of controls whose rectangle depends on the screen; updated before each layout.
class ScreenFitter : public Control {
public:
    void OnAdded() override;
    void OnEnable() override { Fit(); }
    ~ScreenFitter() override;

    virtual void Fit() = 0;
    static void FitAll();
};

// Keeps its rectangle within the screen's safe area, without notches and rounded corners.
class SafeArea final : public ScreenFitter {
public:
    bool Left = true, Top = true, Right = true, Bottom = true;
    float MostWidth = 0; // a centred column on wider screens; 0: no limit
    REFLECT(SafeArea, Left, Top, Right, Bottom, MostWidth)

    void Fit() override;
};

// Fills its parent and has at least this height inside: on lower screens, such as landscape phones, it scales down.
class ScaleToFit final : public ScreenFitter {
public:
    float Height = 1500;
    REFLECT(ScaleToFit, Height)

    void Fit() override;
};

} // namespace Engine
