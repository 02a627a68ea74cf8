#pragma once
// A picture, or a plain area in one colour: panels, icons, progress bars.

#include "Engine/UI/Control.h"

namespace Engine {

class Image : public Graphic {
public:
    Name Sprite;                 // address of the picture; empty: a plain area
    bool PreserveAspect = false; // fits the picture into the rectangle, centred, with its proportions
    bool Sliced = false;         // nine-slice: the corners keep their size
    Vector4 Border;     // of the slices: left, top, right, bottom, in the picture's pixels; 0: the picture's own
    float Radius = 0;   // of the corners of a plain area
    float Softness = 0; // of the edge of a plain area, for shadows and glows
    bool GrayScale = false;
    EFill Fill = EFill::None;
    float FillAmount = 1; // from 0 to 1
    bool FillReversed = false;
    REFLECT_DERIVED(Image, Graphic, Sprite, PreserveAspect, Sliced, Border, Radius, Softness, GrayScale, Fill,
                    FillAmount, FillReversed)

    std::shared_ptr<Engine::Material> Material; // parameters for special drawing; null: none

    bool LiesBehind() const override { return true; }
    void Draw(DrawList& list, const DrawState& state) override;
    SizeWish Wish(int axis) override;
};

} // namespace Engine
