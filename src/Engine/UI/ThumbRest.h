#pragma once
// Places its object where the steering thumb rests: below the middle in portrait, at the left in landscape.

#include "Engine/UI/Groups.h"

namespace Engine {

class ThumbRest final : public ScreenFitter {
public:
    float Above = 350, Aside = 420; // distances from the lower and the left edge
    REFLECT(ThumbRest, Above, Aside)

    void Fit() override;
};

} // namespace Engine
