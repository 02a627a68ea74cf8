#pragma once
// Virtualised list and grid: only cells near the window exist. A cell that leaves it is reused for another item, and
// bound anew.
//
//     list->Show(items.size(), [&](ListCell& cell) { cell.Get<ItemView>()->Bind(items[cell.Index]); });
//     list->ScrollTo(40);
//
// Lists with several kinds of cells override CreateCell and IsRecyclable; cells may be of a class derived from
// ListCell.

#include "Engine/UI/ScrollView.h"

namespace Engine {

struct ListCell {
    int Index = -1; // of the item it shows
    Ref<Object> Root;

    virtual ~ListCell() = default;
    template<class T> T* Get() const { return Root ? Root->GetInChildren<T>(true) : nullptr; }
};

class RecycledList : public ScrollView {
public:
    Ref<Object> Template;  // the cells are copies of it; may be inactive, and is hidden if it lies in the list itself
    float ItemSize = 0;    // along the scroll direction; 0: the template's size
    float Spacing = 0;     // between rows
    int CellsPerRow = 1;   // 0: as many as fit
    float CellWidth = 0;   // 0: an equal share of the row, or the template's width if CellsPerRow is 0
    float CellSpacing = 0; // within a row
    Vector4 Padding;       // left, top, right, bottom
    bool Snapping = false; // stops with an item in the middle
    REFLECT_DERIVED(RecycledList, ScrollView, Template, ItemSize, Spacing, CellsPerRow, CellWidth, CellSpacing, Padding,
                    Snapping)

    // Sets the number of items and binds all visible cells. keepPosition keeps the scroll position if possible.
    // `lengths` are the sizes of the items, if they differ.
    void SetCount(int count, bool keepPosition = false, std::span<const float> lengths = {});
    int Count() const { return count; }
    void Show(int newCount, std::function<void(ListCell&)> bind);
    void Rebind(int index); // does nothing for invisible items
    void RebindVisible();

    // True from the first frame after Start; earlier settings take effect then.
    bool IsInitialized() const { return initialized; }

    ListCell* CellAt(int index) const; // null while the item is invisible
    std::vector<ListCell*> VisibleCells() const;
    int CellsMade() const { return static_cast<int>(cells.size()); }

    // Sets the size of one item. Moves the items behind it, or those before it with keepEndEdge.
    void SetItemSize(int index, float size, bool keepEndEdge = false);
    float SizeOfItem(int index) const;

    // Scrolls until the item's `pivot` is at `place` in the window, both from 0 (start) to 1: (0.5, 0.5) centres it.
    void ScrollTo(int index, float place = 0, float pivot = 0);
    void SmoothScrollTo(int index, float seconds, float place = 0, float pivot = 0, std::function<void()> done = {});
    float NormalizedScroll() const { return IsHorizontal() ? NormalizedPosition().x : NormalizedPosition().y; }
    void SetNormalizedScroll(float value);
    int NearestToMiddle() const; // -1 if the list is empty

    Listeners<int> OnSnapped;           // the item in the middle
    Listeners<int, int> OnCountChanged; // old and new count
    Listeners<ListCell&> OnBind;

    void Update() override;
    void OnEndDrag(PointerEvent& event) override {
        ScrollView::OnEndDrag(event);
        resting = false;
    }
    void OnDestroy() override;
    ~RecycledList() override;

    // View class of the cells, for which a list without a template file generates a template.
    virtual std::string_view CellView() const { return {}; }

protected:
    // ---- Life cycle of cells, to override for lists with several kinds of cells
    virtual std::unique_ptr<ListCell> CreateCell(int index);
    virtual void UpdateCell(ListCell& cell) { OnBind.Invoke(cell); }
    virtual bool IsRecyclable(const ListCell&, int /*index*/) const { return true; }
    virtual float DefaultItemSize() const;
    Object& MakeRoot(const Object& original); // an active copy within the content

    void OnPositionChanged() override { Refresh(); }

private:
    bool IsHorizontal() const { return Horizontal && !Vertical; }
    int PerRow() const;
    float WidthOfCells() const;
    float OffsetOfRow(int row) const; // start of the row
    float SizeOfRow(int row) const;
    int RowAt(float position) const;
    int Rows() const { return (count + perRow - 1) / perRow; }
    void Initialize();
    void Measure(); // updates the positions of rows and the length of the content
    void Refresh(); // binds the cells that entered the window
    void PlaceCell(ListCell& cell);
    float PositionFor(int index, float place, float pivot) const;
    void MoveAlong(float position);
    void SnapWhenSlow();

    int count = 0, perRow = 1;
    std::vector<std::unique_ptr<ListCell>> cells;
    std::vector<ListCell*> visible, spare; // `visible` is sorted by item
    std::map<int, float> ownSizes;         // rows with an individual size
    std::vector<float> ends;               // end of each row; empty if all rows have the same size
    Vector2 measuredWindow;
    bool initialized = false, updating = false, again = false, resting = true;
};

} // namespace Engine
