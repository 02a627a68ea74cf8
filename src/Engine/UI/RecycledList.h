#pragma once
// Lists and grids of any length: only the cells near the window exist, and a cell that leaves it comes back as another
// item. What a cell shows is bound anew each time.
//
//     list->Show(items.size(), [&](ListCell& cell) { cell.Get<ItemView>()->Bind(items[cell.Index]); });
//     list->ScrollTo(40);
//
// Lists whose items look different override CreateCell and IsRecyclable; the cells themselves may be of a derived
// class.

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
    Ref<Object> Template;  // of the cells; may be inactive, and hidden if it lies in the list itself
    float ItemSize = 0;    // along the scrolling; 0 takes the template's
    float Spacing = 0;     // between rows
    int CellsPerRow = 1;   // 0: as many as fit
    float CellWidth = 0;   // across; 0 divides the row evenly, or is the template's when as many as fit stand in it
    float CellSpacing = 0; // within a row
    Vector4 Padding;       // left, top, right, bottom
    bool Snapping = false; // comes to rest with an item in the middle
    REFLECT_DERIVED(RecycledList, ScrollView, Template, ItemSize, Spacing, CellsPerRow, CellWidth, CellSpacing, Padding,
                    Snapping)

    // Binds every visible cell anew. With keepPosition the list stays where it was, if it is still long enough.
    // Each item may have a length of its own.
    void SetCount(int count, bool keepPosition = false, std::span<const float> lengths = {});
    int Count() const { return count; }
    void Show(int newCount, std::function<void(ListCell&)> bind);
    void Rebind(int index); // if it is visible
    void RebindVisible();

    // From the first frame after its start; what is set before is shown then.
    bool IsInitialized() const { return initialized; }

    ListCell* CellAt(int index) const; // none while it is not visible
    std::vector<ListCell*> VisibleCells() const;
    int CellsMade() const { return static_cast<int>(cells.size()); }

    // One item's own length. The items after it move, or, with a fixed end edge, those before it.
    void SetItemSize(int index, float size, bool keepEndEdge = false);
    float SizeOfItem(int index) const;

    // The item's `pivot` comes to `place`, both shares from the start: (0.5, 0.5) shows it in the middle.
    void ScrollTo(int index, float place = 0, float pivot = 0);
    void SmoothScrollTo(int index, float seconds, float place = 0, float pivot = 0, std::function<void()> done = {});
    float NormalizedScroll() const { return IsHorizontal() ? NormalizedPosition().x : NormalizedPosition().y; }
    void SetNormalizedScroll(float value);
    int NearestToMiddle() const; // -1 in an empty list

    Listeners<int> OnSnapped;           // the item in the middle
    Listeners<int, int> OnCountChanged; // before, now
    Listeners<ListCell&> OnBind;

    void Update() override;
    void OnEndDrag(PointerEvent& event) override {
        ScrollView::OnEndDrag(event);
        resting = false;
    }
    void OnDestroy() override;
    ~RecycledList() override;

    // The class of the view that its cells show: lists without a file make their template from it.
    virtual std::string_view CellView() const { return {}; }

protected:
    // The steps of a cell's life, for lists with a mind of their own.
    virtual std::unique_ptr<ListCell> CreateCell(int index);
    virtual void UpdateCell(ListCell& cell) { OnBind.Invoke(cell); }
    virtual bool IsRecyclable(const ListCell&, int /*index*/) const { return true; }
    virtual float DefaultItemSize() const;
    Object& MakeRoot(const Object& original); // a copy among the cells, active

    void OnPositionChanged() override { Refresh(); }

private:
    bool IsHorizontal() const { return Horizontal && !Vertical; }
    int PerRow() const;
    float WidthOfCells() const;
    float OffsetOfRow(int row) const; // where it begins
    float SizeOfRow(int row) const;
    int RowAt(float position) const;
    int Rows() const { return (count + perRow - 1) / perRow; }
    void Initialize();
    void Measure(); // the rows' places and the content's length
    void Refresh(); // binds what has come into the window
    void PlaceCell(ListCell& cell);
    float PositionFor(int index, float place, float pivot) const;
    void MoveAlong(float position);
    void SnapWhenSlow();

    int count = 0, perRow = 1;
    std::vector<std::unique_ptr<ListCell>> cells;
    std::vector<ListCell*> visible, spare; // visible ones in the order of their items
    std::map<int, float> ownSizes;         // rows with a length of their own
    std::vector<float> ends;               // where each row ends, only if there are such rows
    Vector2 measuredWindow;
    bool initialized = false, updating = false, again = false, resting = true;
};

} // namespace Engine
