#pragma once
// Draws a skeletal figure in the interface, such as a hero on his card. It stands on the lower edge of its rectangle
// and is scaled to fit. The figure and its animation come from the SkeletonView on the same object:
//
//     hero size=200,260  SkeletonView Address=Knight StartAnimation=Walk  SkeletonGraphic

#include "Engine/Animation/SkeletonView.h"
#include "Engine/UI/Control.h"

namespace Engine {

class SkeletonGraphic final : public Graphic {
public:
    bool GrayScale = false;
    REFLECT_DERIVED(SkeletonGraphic, Graphic, GrayScale)

    SkeletonGraphic() { Touchable = false; }
    SkeletonView& Figure() const { return *figure; }

    void OnAdded() override;
    void Draw(DrawList& list, const DrawState& state) override;

private:
    Ref<SkeletonView> figure;
};

} // namespace Engine
