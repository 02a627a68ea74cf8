#pragma once
// How screens without a file are arranged: a title and the ways out on top, content in the middle that scrolls when it
// is long, and what the player does most within reach of the thumb. It fits portrait and landscape screens alike.

#include "Engine/UI/LayoutGroup.h"

namespace Engine {

struct ComponentClass;

// Fills a view's object with a plain layout of the widgets its class declares. Templates without a file use it.
void LayoutPlainly(Object& root, const ComponentClass& type);

// The frame of a screen, or of a popup, which is as high as its content.
class PlainFrame final : public LayoutController {
public:
    bool Popup = false;
    Ref<RectTransform> Header, Body, Content, Footer;
    REFLECT(PlainFrame, Popup, Header, Body, Content, Footer)

    void Arrange(int axis) override;
};

// Cards below each other, in several columns where the screen is wide. Flexible ones take what is left of their column.
class CardColumns final : public LayoutGroup {
public:
    float Spacing = 20, MinWidth = 640;
    float Room = 0; // the height that is there: more columns only when one is not enough
    REFLECT_DERIVED(CardColumns, LayoutGroup, Spacing, MinWidth, Room)

protected:
    SizeWish Measure(int axis, std::span<RectTransform* const> children) override;
    void Place(int axis, float size, std::span<Slot> slots) override;

private:
    float HeightIn(int columns, std::span<RectTransform* const> cards) const;
    int ColumnsFor(std::span<RectTransform* const> cards) const;
};

// A cell of a list or grid: lying in a wide one, standing in a high one. The children's names say what they are.
class PlainCell final : public LayoutGroup {
public:
    Vector2 Size{1000, 160}; // what it wishes for
    REFLECT_DERIVED(PlainCell, LayoutGroup, Size)

protected:
    SizeWish Measure(int axis, std::span<RectTransform* const> children) override;
    void Place(int axis, float size, std::span<Slot> slots) override;
};

} // namespace Engine
