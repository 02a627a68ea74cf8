#pragma once
// Automatic layout: rows, columns, grids and flows of children.
//
// It runs in every frame for everything visible, first the widths, then the heights: sizes that depend on content from
// the inside out, then groups from the outside in. A group moves its children only if their number or sizes have
// changed, so an animation may move a child in between.

#include "Engine/UI/Control.h"

namespace Engine {

enum class EAlign : uint8_t {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};
REFLECT_ENUM(EAlign, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter,
             LowerRight)

// The combined size request of all controls on a rectangle; unspecified values are 0.
SizeWish WishOf(const RectTransform& rect, int axis);

// Base class of components that set sizes or positions along one axis.
class LayoutController : public Control {
public:
    ~LayoutController() override;
    void OnAdded() override;
    virtual void Arrange(int axis) = 0;
    virtual bool SizesItself() const { return false; } // if true, it is updated before its parents
    virtual void Forget() {}                           // makes the next layout set everything again
};

struct LayoutRebuilder {
    static void Update(); // lays out everything visible
    // Lays out one rectangle and its children at once.
    static void Rebuild(RectTransform& rect);
};

// Explicit size request of an object, which overrides that of its text or picture. Negative: not specified.
class LayoutElement final : public Control {
public:
    Vector2 Min{-1, -1}, Preferred{-1, -1}, Flexible{-1, -1};
    bool IgnoreLayout = false; // layout groups don't move the object
    int Priority = 1;
    REFLECT(LayoutElement, Min, Preferred, Flexible, IgnoreLayout, Priority)

    SizeWish Wish(int axis) override;
    bool IgnoresLayout() const override { return IgnoreLayout; }
    int WishPriority() const override { return Priority; }
};

enum class EFit : uint8_t { None, Min, Preferred };
REFLECT_ENUM(EFit, None, Min, Preferred)

// Resizes its object to fit its content.
class ContentSizeFitter : public LayoutController {
public:
    EFit Horizontal = EFit::None, Vertical = EFit::None;
    REFLECT(ContentSizeFitter, Horizontal, Vertical)

    void Arrange(int axis) override;
    bool SizesItself() const override { return true; }
};

class LayoutGroup : public LayoutController {
public:
    Vector4 Padding; // left, top, right, bottom
    EAlign Align = EAlign::UpperLeft;
    REFLECT(LayoutGroup, Padding, Align)

    float PreferredWidth() { return WishOf(Transform(), 0).Preferred; }
    float PreferredHeight() { return WishOf(Transform(), 1).Preferred; }

    SizeWish Wish(int axis) final;
    void Arrange(int axis) final;
    void Forget() final { applied[0] = applied[1] = 0; }
    void OnChildrenChanged() override { Forget(); }

protected:
    struct Slot {
        RectTransform* Rect;
        float Position = 0, Size = 0; // from the left or top edge; a negative size keeps that of the child
    };
    virtual SizeWish Measure(int axis, std::span<RectTransform* const> children) = 0;
    virtual void Place(int axis, float size, std::span<Slot> slots) = 0;

    float PaddingBefore(int axis) const { return axis == 0 ? Padding.x : Padding.y; }
    float PaddingOf(int axis) const { return axis == 0 ? Padding.x + Padding.z : Padding.y + Padding.w; }
    float AlignOf(int axis) const {
        return static_cast<int>(axis == 0 ? Align : EAlign(static_cast<int>(Align) / 3)) % 3 * 0.5f;
    }

private:
    void CollectChildren(std::vector<RectTransform*>& children) const;

    uint64_t applied[2] = {}; // hashes of the values last set, per axis
    uint32_t measuredIn[2] = {};
    SizeWish measured[2];
};

// A row or column. Controlled sizes come from the children's requests; expanding children share the rest.
class LineLayoutGroup : public LayoutGroup {
public:
    float Spacing = 0;
    bool ControlWidth = true, ControlHeight = true, ExpandWidth = false, ExpandHeight = false, Reverse = false;
    REFLECT_DERIVED(LineLayoutGroup, LayoutGroup, Spacing, ControlWidth, ControlHeight, ExpandWidth, ExpandHeight,
                    Reverse)

protected:
    explicit LineLayoutGroup(int mainAxis) : mainAxis(mainAxis) {}
    SizeWish Measure(int axis, std::span<RectTransform* const> children) override;
    void Place(int axis, float size, std::span<Slot> slots) override;

private:
    SizeWish ChildWish(const RectTransform& child, int axis) const;
    int mainAxis;
};

class HorizontalLayoutGroup : public LineLayoutGroup {
public:
    HorizontalLayoutGroup() : LineLayoutGroup(0) {}
    REFLECT_DERIVED(HorizontalLayoutGroup, LineLayoutGroup)
};
class VerticalLayoutGroup : public LineLayoutGroup {
public:
    VerticalLayoutGroup() : LineLayoutGroup(1) {}
    REFLECT_DERIVED(VerticalLayoutGroup, LineLayoutGroup)
};

// Equal cells in rows: as many per row as fit, or Columns.
class GridLayoutGroup : public LayoutGroup {
public:
    Vector2 CellSize{100, 100}, Spacing;
    int Columns = 0;
    bool StretchCells = false; // widens the cells to fill their row
    REFLECT_DERIVED(GridLayoutGroup, LayoutGroup, CellSize, Spacing, Columns, StretchCells)

protected:
    SizeWish Measure(int axis, std::span<RectTransform* const> children) override;
    void Place(int axis, float size, std::span<Slot> slots) override;

private:
    int ColumnsIn(float width) const;
};

// Children of any size flow like words in a text, with line breaks.
class FlowLayoutGroup : public LayoutGroup {
public:
    Vector2 Spacing;
    bool ControlSize = false; // children get the size they request; otherwise they keep their own
    REFLECT_DERIVED(FlowLayoutGroup, LayoutGroup, Spacing, ControlSize)

protected:
    SizeWish Measure(int axis, std::span<RectTransform* const> children) override;
    void Place(int axis, float size, std::span<Slot> slots) override;

private:
    Vector2 SizeOfChild(const RectTransform& child) const;
};

} // namespace Engine
