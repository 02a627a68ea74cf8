/*
 * Shows a long list with few cells: those that scroll out of the window are bound to the items
 * that scroll in. Items form rows of `perRow` across the scroll direction, and Measure computes
 * the offsets of the rows and the length of the content. Refresh finds the rows in the window,
 * then reuses or creates, places and binds cells. This needs `perRow` and the measured window, so
 * Initialize has to run first, on the first Update or in a scroll requested before it.
 */
#include "Engine/UI/RecycledList.h"

#include "Engine/Animation/Tween.h"
#include "Engine/UI/LayoutGroup.h"

namespace Engine {

RecycledList::~RecycledList() = default;

void RecycledList::OnDestroy() { Tweens::Kill(this); }

// Falls back from ItemSize to the template's size and then to 100, so the result is above zero.
float RecycledList::DefaultItemSize() const {
    if (ItemSize > 0) return ItemSize;
    auto* rect = Template ? Template->Get<RectTransform>() : nullptr;
    float size = rect ? (IsHorizontal() ? rect->Width() : rect->Height()) : 0;
    return size > 0 ? size : 100;
}

float RecycledList::WidthOfCells() const {
    // With CellsPerRow set, the result may be 0, which makes PlaceCell divide the row evenly.
    if (CellWidth > 0 || CellsPerRow > 0) return CellWidth;
    auto* rect = Template ? Template->Get<RectTransform>() : nullptr;
    float width = rect ? (IsHorizontal() ? rect->Height() : rect->Width()) : 0;
    return width > 0 ? width : 200;
}

int RecycledList::PerRow() const {
    if (CellsPerRow > 0) return CellsPerRow;
    Vector2 window = WindowSize();
    float room = IsHorizontal() ? window.y - Padding.y - Padding.w : window.x - Padding.x - Padding.z;
    // A row has one gap less than cells, so a gap is added to the room: 5 cells of 192 with gaps
    // of 10 fill 1000, and 1010 / 202 = 5. The 0.01 keeps rounding from losing the last cell.
    return std::max(1, static_cast<int>((room + CellSpacing + 0.01f) / (WidthOfCells() + CellSpacing)));
}

float RecycledList::SizeOfRow(int row) const {
    auto own = ownSizes.find(row);
    return own == ownSizes.end() ? DefaultItemSize() : own->second;
}
float RecycledList::SizeOfItem(int index) const { return SizeOfRow(index / perRow); }

float RecycledList::OffsetOfRow(int row) const {
    float start = IsHorizontal() ? Padding.x : Padding.y;
    if (ends.empty()) return start + row * (DefaultItemSize() + Spacing);
    return row == 0 ? start : start + ends[std::min<size_t>(row, ends.size()) - 1] + Spacing;
}

int RecycledList::RowAt(float position) const {
    position -= IsHorizontal() ? Padding.x : Padding.y;
    // With own sizes, this finds the first row that ends at or after the position.
    int row = ends.empty() ? static_cast<int>(position / std::max(DefaultItemSize() + Spacing, 1.f))
                           : static_cast<int>(std::lower_bound(ends.begin(), ends.end(), position) - ends.begin());
    // Positions outside the content give the first or the last row, and an empty list gives 0.
    return std::clamp(row, 0, std::max(Rows() - 1, 0));
}

void RecycledList::Measure() {
    perRow = PerRow();
    measuredWindow = WindowSize();
    ends.clear();
    // Without own sizes `ends` stays empty, and OffsetOfRow multiplies instead. With rows of 100,
    // gaps of 10 and an own size of 200 for row 1, `ends` becomes 100, 310, 420.
    if (!ownSizes.empty()) {
        ends.resize(Rows());
        float pen = 0, usual = DefaultItemSize();
        auto own = ownSizes.begin();
        for (int row = 0; row < Rows(); ++row) {
            bool special = own != ownSizes.end() && own->first == row;
            pen += special ? own->second : usual;
            if (special) ++own;
            ends[row] = pen;
            pen += Spacing;
        }
    }
    int rows = Rows();
    float length = rows > 0 ? OffsetOfRow(rows - 1) + SizeOfRow(rows - 1) : IsHorizontal() ? Padding.x : Padding.y;
    if (!Content) return;
    if (IsHorizontal())
        Content->SetWidth(length + Padding.z);
    else
        Content->SetHeight(length + Padding.w);
}

void RecycledList::SetCount(int newCount, bool keepPosition, std::span<const float> lengths) {
    int before = std::exchange(count, std::max(newCount, 0));
    if (!keepPosition) Tweens::Kill(this);
    ownSizes.clear();
    // The lengths belong to rows, not to items. The keys ascend, so each goes in at the end.
    for (float length : lengths) ownSizes.emplace_hint(ownSizes.end(), static_cast<int>(ownSizes.size()), length);
    for (ListCell* cell : visible) cell->Index = -1; // forces a new binding, since the data may have changed
    if (initialized) {
        Measure();
        SetPosition(keepPosition ? Position() : Vector2{});
    }
    if (before != count) OnCountChanged.Invoke(before, count);
}

void RecycledList::Show(int newCount, std::function<void(ListCell&)> bind) {
    OnBind.Replace(std::move(bind));
    SetCount(newCount);
}

Object& RecycledList::MakeRoot(const Object& original) {
    Object& root = original.Copy(Content ? &Content->Owner() : &Owner());
    root.SetActive(true);
    return root;
}

std::unique_ptr<ListCell> RecycledList::CreateCell(int) {
    auto cell = std::make_unique<ListCell>();
    if (!Template) throw Error("The list {0} has no template for its cells", Owner().Path());
    cell->Root = MakeRoot(*Template);
    return cell;
}

void RecycledList::PlaceCell(ListCell& cell) {
    auto* rect = cell.Root->Get<RectTransform>();
    if (!rect || !Content) return;
    int row = cell.Index / perRow, column = cell.Index % perRow;
    bool horizontal = IsHorizontal();
    Vector2 room = Content->Size();
    float before = horizontal ? Padding.y : Padding.x, after = horizontal ? Padding.w : Padding.z;
    float across = (horizontal ? room.y : room.x) - before - after;
    const float fixed = WidthOfCells();
    // Without a fixed width the cells share the row. With one, 4 cells of 200 and gaps of 10 in a
    // room of 1000 leave 170, so 85 stay free on either side.
    float width = fixed > 0 ? fixed : (across - CellSpacing * (perRow - 1)) / perRow;
    // Centres cells of a fixed width in their row.
    float slack = fixed > 0 ? std::max((across - perRow * (width + CellSpacing) + CellSpacing) / 2, 0.f) : 0;
    Vector2 place{before + slack + column * (width + CellSpacing), OffsetOfRow(row)}, size{width, SizeOfRow(row)};
    if (horizontal) std::swap(place.x, place.y), std::swap(size.x, size.y);
    rect->AnchorMin = rect->AnchorMax = {0, 1};
    rect->SizeDelta = size;
    // The anchor is the top left corner and y points up, so offsets downwards are negative. A cell
    // of 200 × 100 at (0, 110) with its pivot in the middle gets (100, -160).
    rect->AnchoredPosition = {place.x + size.x * rect->Pivot.x, -place.y - size.y * (1 - rect->Pivot.y)};
    rect->Sync();
}

void RecycledList::Refresh() {
    if (!initialized) return;
    if (updating) {
        again = true; // binding a cell has changed the list
        return;
    }
    struct Updating { // resets the flag even if binding throws
        bool& flag;
        ~Updating() { flag = false; }
    } guard{updating};
    updating = true;
    // A Refresh requested during a binding is done here in a further round instead of recursively.
    // The limit of eight rounds keeps a binding that changes the list every time from looping
    // forever.
    for (int round = 0; round == 0 || (again && round < 8); ++round) {
        again = false;
        int first = 0, last = -1;
        if (count > 0) {
            float position = IsHorizontal() ? Position().x : Position().y,
                  window = IsHorizontal() ? measuredWindow.x : measuredWindow.y;
            // Rows are shown whole: with 3 cells per row and 10 items, rows 1 to 3 give the items
            // 3 to 9.
            first = RowAt(position) * perRow;
            last = std::min((RowAt(position + window) + 1) * perRow, count) - 1;
        }
        // Cells that left the window are reused for new items, without being deactivated in between.
        size_t kept = 0;
        for (ListCell* cell : visible) {
            bool stays = cell->Index >= first && cell->Index <= last && cell->Root;
            if (stays)
                visible[kept++] = cell;
            else
                spare.push_back(cell);
        }
        visible.resize(kept);
        size_t next = 0;                                                   // index in the kept cells, which are sorted
        for (int index = first; index <= last && index < count; ++index) { // binding may change `count`
            if (next < kept && visible[next]->Index == index) {
                ++next;
                continue;
            }
            // Searches from the back, so the fitting cell released last is reused first. Cells
            // whose object is gone are passed over.
            auto found = std::find_if(spare.rbegin(), spare.rend(),
                                      [&](ListCell* cell) { return cell->Root && IsRecyclable(*cell, index); });
            ListCell* cell;
            if (found != spare.rend()) {
                cell = *found;
                // The base of a reverse iterator is one element further on, hence std::next.
                spare.erase(std::next(found).base());
            } else {
                cells.push_back(CreateCell(index));
                cell = cells.back().get();
            }
            // The cell has its index and is in `visible` before it is bound, so CellAt finds it
            // during UpdateCell.
            cell->Index = index;
            visible.push_back(cell);
            PlaceCell(*cell);
            cell->Root->SetActive(true);
            UpdateCell(*cell);
        }
        std::sort(visible.begin(), visible.end(), [](ListCell* a, ListCell* b) { return a->Index < b->Index; });
        for (ListCell* cell : spare) {
            cell->Index = -1;
            if (cell->Root) cell->Root->SetActive(false);
        }
    }
}

void RecycledList::Rebind(int index) {
    if (ListCell* cell = CellAt(index)) UpdateCell(*cell);
}

void RecycledList::RebindVisible() {
    if (updating) throw Error("{0}: a forced update is not allowed while cells are made or bound", Owner().Path());
    // VisibleCells returns a copy, so the loop survives changes to `visible` during a binding.
    for (ListCell* cell : VisibleCells()) UpdateCell(*cell);
}

ListCell* RecycledList::CellAt(int index) const {
    for (ListCell* cell : visible) {
        if (cell->Index == index && index >= 0) return cell;
    }
    return nullptr;
}

std::vector<ListCell*> RecycledList::VisibleCells() const { return visible; }

void RecycledList::SetItemSize(int index, float size, bool keepEndEdge) {
    if (index < 0 || index >= count) return;
    // SizeOfItem divides by `perRow`, which Measure hasn't set yet.
    if (!initialized) perRow = PerRow();
    float before = SizeOfItem(index);
    if (before == size) return;
    // The size applies to the whole row, so to the other items in it too.
    ownSizes[index / perRow] = size;
    if (!initialized) return;
    Measure();
    // If an item grows from 100 to 160, the position moves on by 60, and what follows the item
    // stays in place on the screen.
    if (keepEndEdge) MoveAlong((IsHorizontal() ? Position().x : Position().y) + size - before);
    for (ListCell* cell : visible) PlaceCell(*cell);
    Refresh();
}

float RecycledList::PositionFor(int index, float place, float pivot) const {
    int row = std::clamp(index, 0, std::max(count - 1, 0)) / perRow;
    float window = IsHorizontal() ? measuredWindow.x : measuredWindow.y;
    // `place` is a share of the window and `pivot` a share of the row. With both at 0.5, a row of
    // 100 at offset 500 in a window of 400 gives 500 + 50 - 200 = 350.
    float position = OffsetOfRow(row) + SizeOfRow(row) * pivot - window * place;
    return std::clamp(position, 0.f, IsHorizontal() ? MaxPosition().x : MaxPosition().y);
}

void RecycledList::MoveAlong(float position) {
    SetPosition(IsHorizontal() ? Vector2{position, 0} : Vector2{0, position});
}

void RecycledList::ScrollTo(int index, float place, float pivot) {
    Tweens::Kill(this);
    if (!initialized) Initialize();
    MoveAlong(PositionFor(index, place, pivot));
}

void RecycledList::SmoothScrollTo(int index, float seconds, float place, float pivot, std::function<void()> done) {
    Tweens::Kill(this);
    if (!initialized) Initialize();
    Stop();
    float from = IsHorizontal() ? Position().x : Position().y;
    // The destination is computed once, at the start. SetTarget lets Tweens::Kill(this) find the
    // animation, which ends it on another scroll request, on a SetCount that doesn't keep the
    // position, and in OnDestroy.
    Tween::Float(from, PositionFor(index, place, pivot), std::max(seconds, 0.f),
                 [this](float position) { MoveAlong(position); })
        .SetEase(Ease::OutQuad)
        .SetUnscaled()
        .SetTarget(this)
        .SetOwner(Ref<RecycledList>(this))
        .OnComplete(std::move(done));
}

void RecycledList::SetNormalizedScroll(float value) {
    SetNormalizedPosition(IsHorizontal() ? Vector2{value, 0} : Vector2{0, value});
}

int RecycledList::NearestToMiddle() const {
    if (count == 0) return -1;
    float middle = IsHorizontal() ? Position().x + measuredWindow.x / 2 : Position().y + measuredWindow.y / 2;
    int row = RowAt(middle);
    // From the middle of the gap on, the next row is nearer. The result is the first item of the
    // row.
    if (row + 1 < Rows() && middle > OffsetOfRow(row) + SizeOfRow(row) + Spacing / 2) ++row;
    return row * perRow;
}

void RecycledList::Initialize() {
    initialized = true;
    // A new screen has no layout yet, but the window's size is needed now.
    RectTransform* top = &Transform();
    while (top->Parent()) top = top->Parent();
    LayoutRebuilder::Rebuild(*top);
    // A template inside the list itself is hidden; only the cells made from it are visible.
    if (Template && Template->IsInside(Owner()) && Template->IsSetActive()) Template->SetActive(false);
    Measure();
    SetPosition(Position());
}

void RecycledList::Update() {
    if (!initialized) {
        Initialize();
    } else if (measuredWindow != WindowSize()) {
        // A new window size may change the number of cells per row. The visible cells are placed
        // again here, because Refresh doesn't move those it keeps.
        Measure();
        for (ListCell* cell : visible) PlaceCell(*cell);
        Refresh();
    }
    ScrollView::Update();
    if (Snapping) SnapWhenSlow();
}

void RecycledList::SnapWhenSlow() {
    float speed = IsHorizontal() ? std::abs(Velocity.x) : std::abs(Velocity.y);
    if (IsDragged() || speed > 200) {
        // `resting` lets the list snap once after a movement. A drag or a speed above 200 makes it
        // ready for the next time.
        resting = false;
    } else if (!resting) {
        resting = true;
        int index = NearestToMiddle();
        if (index >= 0) SmoothScrollTo(index, 0.25f, 0.5f, 0.5f, [this, index] { OnSnapped.Invoke(index); });
    }
}

} // namespace Engine
