#pragma once
// Generated layout for screens without a template file: title and close button on top, scrollable content in the
// middle, frequent actions at the bottom within reach of the thumb. Works in portrait and landscape.

#include "Engine/UI/LayoutGroup.h"

namespace Engine {

struct ComponentClass;

// Creates and arranges the widgets that a view class declares. Used for templates without a file.
void LayoutPlainly(Object& root, const ComponentClass& type);

// Frame of a screen, or of a popup, which is as high as its content.
class PlainFrame final : public LayoutController {
public:
    bool Popup = false;
    Ref<RectTransform> Header, Body, Content, Footer;
    REFLECT(PlainFrame, Popup, Header, Body, Content, Footer)

    void Arrange(int axis) override;
};

// Cards in one column, or in several on wide screens. Flexible cards fill the rest of their column.
class CardColumns final : public LayoutGroup {
public:
    float Spacing = 20, MinWidth = 640;
    float Room = 0; // available height: further columns are used only if one isn't enough
    REFLECT_DERIVED(CardColumns, LayoutGroup, Spacing, MinWidth, Room)

protected:
    SizeWish Measure(int axis, std::span<RectTransform* const> children) override;
    void Place(int axis, float size, std::span<Slot> slots) override;

private:
    float HeightIn(int columns, std::span<RectTransform* const> cards) const;
    int ColumnsFor(std::span<RectTransform* const> cards) const;
};

// Cell of a list or grid, arranged horizontally if wide and vertically if high. The children's names tell their
// purpose.
class PlainCell final : public LayoutGroup {
public:
    Vector2 Size{1000, 160}; // requested size
    REFLECT_DERIVED(PlainCell, LayoutGroup, Size)

protected:
    SizeWish Measure(int axis, std::span<RectTransform* const> children) override;
    void Place(int axis, float size, std::span<Slot> slots) override;
};

} // namespace Engine
