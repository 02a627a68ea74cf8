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

// Keeps its rectangle inside the part of the screen that is free of notches and rounded corners.
class SafeArea final : public Control {
public:
    bool Left = true, Top = true, Right = true, Bottom = true;
    REFLECT(SafeArea, Left, Top, Right, Bottom)

    void OnEnable() override { Fit(); }
    void Fit(); // done before each layout
    ~SafeArea() override;
    void OnAdded() override;
    static void FitAll();
};

} // namespace Engine
