#pragma once
// A picture on the screen, or a plain area in one colour: panels, icons, bars that fill.

#include "Engine/UI/Control.h"

namespace Engine {

class Image : public Graphic {
public:
    Name Sprite;                 // the picture's address; none is a plain area
    bool PreserveAspect = false; // the picture keeps its proportions, in the middle of the rectangle
    bool Sliced = false;         // the picture's corners keep their size
    Vector4 Border;              // left, top, right, bottom, in its pixels; zero takes the picture's own
    float Radius = 0;            // round corners of a plain area
    float Softness = 0;          // a soft edge of a plain area, for shadows and glows
    bool GrayScale = false;
    EFill Fill = EFill::None;
    float FillAmount = 1; // from 0 to 1
    bool FillReversed = false;
    REFLECT_DERIVED(Image, Graphic, Sprite, PreserveAspect, Sliced, Border, Radius, Softness, GrayScale, Fill,
                    FillAmount, FillReversed)

    std::shared_ptr<Engine::Material> Material; // none draws the picture as it is

    bool LiesBehind() const override { return true; }
    void Draw(DrawList& list, const DrawState& state) override;
    SizeWish Wish(int axis) override;
};

} // namespace Engine
