#pragma once
// A figure within the interface: a hero on his card, a monster in a list. It stands on the lower edge of its rectangle
// and is as large as fits. What it is and does, its SkeletonView on the same object says:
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
