/*
 * Measures and places children in rows, columns, grids and flows. RunPasses calls Arrange on the
 * controllers, all widths before all heights, because the height of a grid or flow depends on its
 * width. Groups answer Wish from a cache tied to the shared pass counter. Their Arrange hands the
 * children as slots to the subclass's Place and writes the result to the rectangles if its hash
 * has changed. The counter and the working lists are static, so layout has to stay on one thread.
 */
#include "Engine/UI/LayoutGroup.h"

namespace Engine {

namespace {

// Controllers enter in OnAdded and leave in their destructor, so disabled ones are in the list too
// and callers have to filter.
std::vector<LayoutController*>& AllControllers() {
    static std::vector<LayoutController*> list;
    return list;
}

// Starts at 1 so that the 0 in a new group's measuredIn doesn't pass for a cached size.
uint32_t pass = 1; // measured sizes are cached for one layout pass
bool rebuilding = false;

float& Along(Vector2& v, int axis) { return axis == 0 ? v.x : v.y; }
float Along(const Vector2& v, int axis) { return axis == 0 ? v.x : v.y; }

void RunPasses(std::vector<std::pair<int, LayoutController*>>& controllers) {
    // Remembers the outer state, so that a Rebuild called during a running layout doesn't end
    // caching for it.
    bool outer = std::exchange(rebuilding, true);
    std::sort(controllers.begin(), controllers.end(), [](auto& a, auto& b) { return a.first < b.first; });
    for (int axis : {0, 1}) {
        // A new pass for the second axis drops what was measured before the widths were set.
        ++pass;
        // Deepest first: a fitter that encloses another one then measures its finished size.
        // Groups go the other way below, since a nested group needs the size its parent gives it
        // before it can place its own children.
        for (size_t i = controllers.size(); i-- > 0;) {
            if (controllers[i].second->SizesItself()) controllers[i].second->Arrange(axis);
        }
        for (auto& [depth, controller] : controllers) {
            if (!controller->SizesItself()) controller->Arrange(axis);
        }
    }
    // Sizes cached during the last axis may be outdated by now; an outer layout that goes on after
    // this call has to measure again.
    ++pass;
    rebuilding = outer;
}

int DepthOf(const Object& object) {
    int depth = 0;
    for (Object* at = object.Parent(); at; at = at->Parent()) ++depth;
    return depth;
}

} // namespace

// Minimum, preferred and flexible size are chosen separately, each from the control with the
// highest priority that specifies it. If one control asks for a preferred 200 at priority 0 and
// another for 120 at priority 1, the result is 120; if the second leaves its minimum negative, the
// minimum of the first still counts. Equal priorities take the larger value.
SizeWish WishOf(const RectTransform& rect, int axis) {
    SizeWish wish;
    int priorities[3] = {INT32_MIN, INT32_MIN, INT32_MIN};
    for (Control* control : rect.Controls()) {
        if (!control->IsEnabled() || !control->IsAlive()) continue;
        SizeWish one = control->Wish(axis);
        int priority = control->WishPriority();
        auto take = [&](float& all, float value, int& highest) {
            if (value < 0 || priority < highest) return;
            all = priority > highest ? value : std::max(all, value);
            highest = priority;
        };
        take(wish.Min, one.Min, priorities[0]);
        take(wish.Preferred, one.Preferred, priorities[1]);
        take(wish.Flexible, one.Flexible, priorities[2]);
    }
    // The minimum is settled first because the preferred size is raised to it.
    wish.Min = std::max(wish.Min, 0.f);
    wish.Preferred = std::max(wish.Preferred, wish.Min);
    wish.Flexible = std::max(wish.Flexible, 0.f);
    return wish;
}

void LayoutController::OnAdded() {
    Control::OnAdded();
    AllControllers().push_back(this);
}
LayoutController::~LayoutController() { std::erase(AllControllers(), this); }

void LayoutRebuilder::Update() {
    static std::vector<std::pair<int, LayoutController*>> active;
    active.clear();
    for (LayoutController* controller : AllControllers()) {
        if (controller->IsActiveAndEnabled()) active.emplace_back(DepthOf(controller->Owner()), controller);
    }
    if (!active.empty()) RunPasses(active);
}

void LayoutRebuilder::Rebuild(RectTransform& rect) {
    // A list of its own, not the static one of Update, which may be in use when this is called.
    std::vector<std::pair<int, LayoutController*>> below;
    for (LayoutController* controller : rect.Owner().GetAllInChildren<LayoutController>()) {
        if (!controller->IsEnabled()) continue;
        // Without this, an unchanged hash would keep a group from moving children back that were
        // moved in between.
        controller->Forget();
        below.emplace_back(DepthOf(controller->Owner()), controller);
    }
    RunPasses(below);
}

SizeWish LayoutElement::Wish(int axis) { return {Along(Min, axis), Along(Preferred, axis), Along(Flexible, axis)}; }

void ContentSizeFitter::Arrange(int axis) {
    EFit fit = axis == 0 ? Horizontal : Vertical;
    if (fit == EFit::None) return;
    // Includes the wish of a layout group on the same object, which is how a fitter wraps itself
    // around the group's children.
    SizeWish wish = WishOf(Transform(), axis);
    float size = fit == EFit::Min ? wish.Min : wish.Preferred;
    if (axis == 0)
        Transform().SetWidth(size);
    else
        Transform().SetHeight(size);
}

// ---- LayoutGroup

void LayoutGroup::CollectChildren(std::vector<RectTransform*>& children) const {
    children.clear();
    for (Object* child : Owner().Children()) {
        if (!child->IsAlive() || !child->IsSetActive()) continue;
        auto* rect = child->Get<RectTransform>();
        if (!rect) continue;
        // A disabled control doesn't take its object out of the layout, even if it asks for that.
        auto ignores = [](Control* control) { return control->IgnoresLayout() && control->IsEnabled(); };
        if (std::none_of(rect->Controls().begin(), rect->Controls().end(), ignores)) children.push_back(rect);
    }
}

SizeWish LayoutGroup::Wish(int axis) {
    // Outside a layout run sizes may change at any moment, so the cache counts only while one is
    // running.
    if (!rebuilding || measuredIn[axis] != pass) {
        // Groups measure nested groups, so each depth has a list of its own; they are reused.
        static std::vector<std::unique_ptr<std::vector<RectTransform*>>> lists;
        static size_t depth = 0;
        // The lists are held by pointer so that a nested group can add one here without moving the
        // list its parent is still reading.
        if (depth == lists.size()) lists.push_back(std::make_unique<std::vector<RectTransform*>>());
        auto& children = *lists[depth++];
        CollectChildren(children);
        measured[axis] = Measure(axis, children);
        // Padding is a length, so it isn't added to the flexible size, which is a weight.
        measured[axis].Min += PaddingOf(axis);
        measured[axis].Preferred += PaddingOf(axis);
        measuredIn[axis] = pass;
        --depth;
    }
    return measured[axis];
}

void LayoutGroup::Arrange(int axis) {
    // Shared by all groups, so nothing called from Place may arrange another group. Measuring
    // nested groups is fine, as Wish uses other lists.
    static std::vector<RectTransform*> children;
    static std::vector<Slot> slots;
    CollectChildren(children);
    slots.clear();
    // A size of -1 keeps the child's own unless Place sets one.
    for (RectTransform* child : children) slots.push_back({child, 0, -1});
    Place(axis, Along(Transform().Size(), axis), slots);

    uint64_t now = 1469598103934665603ull;
    auto mix = [&](uint64_t value) { now = (now ^ value) * 1099511628211ull; };
    for (const Slot& slot : slots) {
        mix(reinterpret_cast<uintptr_t>(slot.Rect));
        const float size = slot.Size >= 0 ? slot.Size : Along(slot.Rect->Size(), axis); // changes the pivot, too
        // Position and size fill separate halves of the value, so swapping the two gives a
        // different input to the hash.
        mix(std::bit_cast<uint32_t>(slot.Position) | uint64_t(std::bit_cast<uint32_t>(size)) << 32);
    }
    if (now == applied[axis]) return;
    applied[axis] = now;
    for (const Slot& slot : slots) {
        RectTransform& rect = *slot.Rect;
        // Children are anchored to the left or top edge, and y points up. At position 10 with size
        // 100 and pivot 0.5, x becomes 60 and y becomes -60. With both anchors equal, SizeDelta is
        // the size itself.
        float edge = axis == 0 ? 0 : 1, pivot = Along(rect.Pivot, axis);
        float size = slot.Size >= 0 ? slot.Size : Along(rect.Size(), axis);
        Along(rect.AnchorMin, axis) = Along(rect.AnchorMax, axis) = edge;
        Along(rect.SizeDelta, axis) = size;
        Along(rect.AnchoredPosition, axis) =
            axis == 0 ? slot.Position + size * pivot : -slot.Position - size * (1 - pivot);
    }
}

// ---- Rows and columns

SizeWish LineLayoutGroup::ChildWish(const RectTransform& child, int axis) const {
    SizeWish wish;
    if (axis == 0 ? ControlWidth : ControlHeight) {
        wish = WishOf(child, axis);
    } else {
        // An uncontrolled child asks for exactly its current size, so the line neither shrinks it
        // nor plans with another size.
        float size = Along(child.Size(), axis);
        wish = {size, size, 0};
    }
    if (axis == 0 ? ExpandWidth : ExpandHeight) wish.Flexible = std::max(wish.Flexible, 1.f);
    return wish;
}

SizeWish LineLayoutGroup::Measure(int axis, std::span<RectTransform* const> children) {
    SizeWish all{0, 0, 0};
    for (RectTransform* child : children) {
        SizeWish one = ChildWish(*child, axis);
        if (axis == mainAxis) {
            all = {all.Min + one.Min, all.Preferred + one.Preferred, all.Flexible + one.Flexible};
        } else {
            all = {std::max(all.Min, one.Min), std::max(all.Preferred, one.Preferred),
                   std::max(all.Flexible, one.Flexible)};
        }
    }
    // Gaps lie between children, so three children of 100 with a Spacing of 10 need 320. The empty
    // case is left out because the unsigned count minus 1 would wrap around.
    if (axis == mainAxis && !children.empty()) {
        all.Min += Spacing * (children.size() - 1);
        all.Preferred += Spacing * (children.size() - 1);
    }
    return all;
}

void LineLayoutGroup::Place(int axis, float size, std::span<Slot> slots) {
    if (slots.empty()) return;
    bool controls = axis == 0 ? ControlWidth : ControlHeight;
    float room = size - PaddingOf(axis), start = PaddingBefore(axis);
    if (axis != mainAxis) {
        for (Slot& slot : slots) {
            SizeWish wish = ChildWish(*slot.Rect, axis);
            // Across the line, a flexible child fills the room and others get their preferred size
            // up to the room, but not less than their minimum. In a room of 200, a preferred 120
            // stays 120 and, centred, starts 40 in.
            float own = std::max(wish.Min, wish.Flexible > 0 ? room : std::min(wish.Preferred, room));
            if (controls)
                slot.Size = own;
            else
                own = wish.Preferred;
            slot.Position = start + (room - own) * AlignOf(axis);
        }
        return;
    }
    // Measures the group itself; Wish() would include other controls on this object.
    SizeWish all{0, 0, 0};
    for (const Slot& slot : slots) {
        SizeWish one = ChildWish(*slot.Rect, axis);
        all = {all.Min + one.Min, all.Preferred + one.Preferred, all.Flexible + one.Flexible};
    }
    room -= Spacing * (slots.size() - 1);
    // How far children grow from minimum to preferred size. With sums of 100 and 300 and a room of
    // 200 it is 0.5, so a child between 40 and 100 gets 70. Below the minimum sum it is 0 and the
    // line overflows. Equal sums give 1, which avoids dividing by zero.
    float share = all.Preferred > all.Min ? Clamp01((room - all.Min) / (all.Preferred - all.Min)) : 1;
    float surplus = std::max(room - all.Preferred, 0.f);
    float pen = start + (all.Flexible > 0 ? 0 : surplus * AlignOf(axis));
    for (size_t i = 0; i < slots.size(); ++i) {
        Slot& slot = slots[Reverse ? slots.size() - 1 - i : i];
        SizeWish wish = ChildWish(*slot.Rect, axis);
        float own = Lerp(wish.Min, wish.Preferred, share);
        // Divides the surplus by weight: 90 shared by weights 1 and 2 gives 30 and 60. The line as
        // a whole is then not shifted by the alignment, as nothing is left over.
        if (all.Flexible > 0) own += surplus * wish.Flexible / all.Flexible;
        slot.Position = pen;
        if (controls) {
            slot.Size = own;
        } else {
            // The child keeps its size and is aligned within the stretch it was given; the pen
            // still advances by the full stretch.
            slot.Position += (own - wish.Preferred) * AlignOf(axis);
        }
        pen += own + Spacing;
    }
}

// ---- Grids

int GridLayoutGroup::ColumnsIn(float width) const {
    if (Columns > 0) return Columns;
    // A row of n cells has n - 1 gaps, so one gap is added before dividing: 320 wide with cells of
    // 100 and gaps of 10 gives 330 / 110 = 3. The 0.01 absorbs rounding errors.
    return std::max(
        1, static_cast<int>((width - PaddingOf(0) + Spacing.x + 0.01f) / std::max(CellSize.x + Spacing.x, 1.f)));
}

SizeWish GridLayoutGroup::Measure(int axis, std::span<RectTransform* const> children) {
    int count = static_cast<int>(children.size());
    if (axis == 0) {
        // Without fixed columns the preferred shape is about square: 7 children ask for 3 columns.
        int columns = Columns > 0 ? Columns : std::max(1, static_cast<int>(std::ceil(std::sqrt(count))));
        float wide = columns * (CellSize.x + Spacing.x) - Spacing.x;
        return {Columns > 0 ? wide : CellSize.x, wide, -1};
    }
    // Uses the width already set in the first axis. Rows are rounded up: 7 children in 3 columns
    // take 3. No children give 0 rows, and the negative height that follows is raised to 0.
    int columns = ColumnsIn(Transform().Size().x), rows = (count + columns - 1) / columns;
    float high = std::max(rows * (CellSize.y + Spacing.y) - Spacing.y, 0.f);
    return {high, high, -1};
}

void GridLayoutGroup::Place(int axis, float size, std::span<Slot> slots) {
    int count = static_cast<int>(slots.size()), columns = ColumnsIn(Transform().Size().x);
    // A single row with fewer children than columns counts just its children, so that it is
    // aligned as a block.
    int rows = (count + columns - 1) / columns, lines = axis == 0 ? std::min(columns, std::max(count, 1)) : rows;
    float cell = Along(CellSize, axis), gap = Along(Spacing, axis), room = size - PaddingOf(axis);
    if (axis == 0 && StretchCells) {
        lines = columns;
        // The gaps stay as they are: a room of 350 with 3 columns and gaps of 10 gives cells of
        // 110.
        cell = (room + gap) / columns - gap;
    }
    float start = PaddingBefore(axis) + (room - lines * (cell + gap) + gap) * AlignOf(axis);
    for (int i = 0; i < count; ++i) {
        slots[i].Position = start + (axis == 0 ? i % columns : i / columns) * (cell + gap);
        slots[i].Size = cell;
    }
}

// ---- Flows

Vector2 FlowLayoutGroup::SizeOfChild(const RectTransform& child) const {
    if (!ControlSize) return child.Size();
    return {WishOf(child, 0).Preferred, WishOf(child, 1).Preferred};
}

SizeWish FlowLayoutGroup::Measure(int axis, std::span<RectTransform* const> children) {
    float room = Transform().Size().x - PaddingOf(0), pen = 0, row = 0, high = 0, widest = 0, all = 0;
    for (RectTransform* child : children) {
        Vector2 size = SizeOfChild(*child);
        // The first child of a row stays even if it is too wide. With a room of 250 and gaps of
        // 10, three children of 100 break before the third, as 220 + 100 exceeds 250.
        if (pen > 0 && pen + size.x > room + 0.01f) {
            high += row + Spacing.y;
            pen = row = 0;
        }
        pen += size.x + Spacing.x;
        all += size.x + Spacing.x;
        row = std::max(row, size.y);
        widest = std::max(widest, size.x);
    }
    // At least the widest child has to fit; the preferred width puts all children in one row.
    if (axis == 0) return {widest, std::max(all - Spacing.x, 0.f), -1};
    return {high + row, high + row, -1};
}

void FlowLayoutGroup::Place(int axis, float size, std::span<Slot> slots) {
    float room = Transform().Size().x - PaddingOf(0), top = PaddingBefore(1);
    if (axis == 1) {
        // The total height is needed for the vertical alignment only, since size is a width when
        // axis is 0.
        float high = Measure(1,
                             [&] {
                                 static std::vector<RectTransform*> rects;
                                 rects.clear();
                                 for (const Slot& slot : slots) rects.push_back(slot.Rect);
                                 return std::span<RectTransform* const>(rects);
                             }())
                         .Preferred;
        top += (size - PaddingOf(1) - high) * AlignOf(1);
    }
    for (size_t first = 0; first < slots.size();) {
        float wide = 0, row = 0;
        size_t last = first;
        for (; last < slots.size(); ++last) {
            Vector2 child = SizeOfChild(*slots[last].Rect);
            // Has to break rows exactly as Measure does, or the rows wouldn't match the height
            // requested for them.
            if (last > first && wide + child.x > room + 0.01f) break;
            wide += child.x + Spacing.x;
            row = std::max(row, child.y);
        }
        // The row's width includes a gap after its last child, which is added back here.
        float pen = PaddingBefore(0) + (room - wide + Spacing.x) * AlignOf(0);
        for (size_t i = first; i < last; ++i) {
            Vector2 child = SizeOfChild(*slots[i].Rect);
            // Rows are worked out again for either axis, but only the coordinate of the current
            // one is stored. A child lower than its row is aligned within it.
            slots[i].Position = axis == 0 ? pen : top + (row - child.y) * AlignOf(1);
            if (ControlSize) slots[i].Size = Along(child, axis);
            pen += child.x + Spacing.x;
        }
        top += row + Spacing.y;
        first = last;
    }
}

} // namespace Engine
