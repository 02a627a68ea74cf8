#pragma once
// Layout components that fit an area to its content, within limits (speech bubbles, tooltips, badges):
//
//     bubble  Image  TextLayoutElement text=bubble/line fitWidth=true fitHeight=true maxValue=600,0
//         line inset=20  Text

#include "Engine/UI/LayoutGroup.h"
#include "Engine/UI/Text.h"

namespace Kit {

class FittingSize : public LayoutController {
public:
    bool fitWidth = false, fitHeight = false;
    Vector2 minValue, maxValue; // maxValue 0: no limit
    REFLECT(FittingSize, fitWidth, fitHeight, minValue, maxValue)

    void Arrange(int axis) final;
    bool SizesItself() const final { return true; }

protected:
    virtual std::optional<float> Measure(int axis) = 0; // none without a text or group to follow
};

// Fits the size of a text.
class TextLayoutElement final : public FittingSize {
public:
    Ref<Text> text;
    REFLECT_DERIVED(TextLayoutElement, FittingSize, text)

protected:
    std::optional<float> Measure(int axis) override;
};

// Follows the preferred size of a layout group inside it, and keeps the initial margin around the group.
class FollowLayoutElementPreferredSize final : public FittingSize {
public:
    Ref<LayoutGroup> target;
    REFLECT_DERIVED(FollowLayoutElementPreferredSize, FittingSize, target)

protected:
    std::optional<float> Measure(int axis) override;

private:
    std::optional<float> room[2]; // initial margin around the group
};

} // namespace Kit
