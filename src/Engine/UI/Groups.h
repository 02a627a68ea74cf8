#pragma once
// Controls that change everything below them: shared opacity, cut edges, the area that a phone's notch leaves free.

#include "Engine/UI/Control.h"

namespace Engine {

// Fades, greys or blocks a whole screen at once.
class CanvasGroup final : public Control {
public:
    float Alpha = 1;
    bool Interactable = true;  // buttons below it react
    bool BlocksTouches = true; // switched off, touches fall through everything below it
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

// Nothing below it is drawn, or touched, outside its rectangle.
class Mask final : public Control {
public:
    Vector4 Padding; // left, top, right, bottom: moves the edges inwards
    REFLECT(Mask, Padding)

    void Frame(DrawState& state) override;
};

// Takes its rectangle from the screen, as it is before each layout.
class ScreenFitter : public Control {
public:
    void OnAdded() override;
    void OnEnable() override { Fit(); }
    ~ScreenFitter() override;

    virtual void Fit() = 0;
    static void FitAll();
};

// Keeps its rectangle inside the part of the screen that is free of notches and rounded corners.
class SafeArea final : public ScreenFitter {
public:
    bool Left = true, Top = true, Right = true, Bottom = true;
    float MostWidth = 0; // it is a column in the middle of a screen that is wider; 0: no limit
    REFLECT(SafeArea, Left, Top, Right, Bottom, MostWidth)

    void Fit() override;
};

// Fills its parent and has at least this height inside: on a phone that lies on its side, everything becomes smaller.
class ScaleToFit final : public ScreenFitter {
public:
    float Height = 1500;
    REFLECT(ScaleToFit, Height)

    void Fit() override;
};

} // namespace Engine
