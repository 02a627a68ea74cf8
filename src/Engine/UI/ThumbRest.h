#pragma once
// A point of the screen where the steering thumb rests: below the middle, or at the left of a phone on its side.

#include "Engine/UI/Groups.h"

namespace Engine {

class ThumbRest final : public ScreenFitter {
public:
    float Above = 350, Aside = 420; // the lower and the left edge
    REFLECT(ThumbRest, Above, Aside)

    void Fit() override;
};

} // namespace Engine
