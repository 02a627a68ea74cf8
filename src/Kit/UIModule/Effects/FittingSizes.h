#pragma once
// Speech bubbles, tooltips, badges: areas as large as what is in them, within limits. In text files:
//
//     bubble  Image  TextLayoutElement text=bubble/line fitWidth=true fitHeight=true maxValue=600,0
//         line inset=20  Text

#include "Engine/UI/LayoutGroup.h"
#include "Engine/UI/Text.h"

namespace Kit {

class FittingSize : public LayoutController {
public:
    bool fitWidth = false, fitHeight = false;
    Vector2 minValue, maxValue; // the largest size; 0 is no limit
    REFLECT(FittingSize, fitWidth, fitHeight, minValue, maxValue)

    void Arrange(int axis) final;
    bool SizesItself() const final { return true; }

protected:
    virtual std::optional<float> Measure(int axis) = 0; // none when there is nothing to follow
};

// As large as a text.
class TextLayoutElement final : public FittingSize {
public:
    Ref<Text> text;
    REFLECT_DERIVED(TextLayoutElement, FittingSize, text)

protected:
    std::optional<float> Measure(int axis) override;
};

// Grows and shrinks with a layout group inside it, and keeps the room around it.
class FollowLayoutElementPreferredSize final : public FittingSize {
public:
    Ref<LayoutGroup> target;
    REFLECT_DERIVED(FollowLayoutElementPreferredSize, FittingSize, target)

protected:
    std::optional<float> Measure(int axis) override;

private:
    std::optional<float> room[2]; // around the group, as it was at first
};

} // namespace Kit
