// Virtualised lists: only visible cells exist, and each shows the right item.
#include "Engine/Animation/Tween.h"
#include "Engine/UI/RecycledList.h"
#include "Engine/UI/Screen.h"
#include "Engine/UI/Styled.h"
#include "Engine/UI/Testing.h"
#include "Engine/UI/Text.h"

using namespace Engine;

namespace {

// Scrolls lists with rows of 100 pixels in a window of 1000 and checks which cells exist. MakeList
// builds the list, Bind gives it a callback that writes a cell's index as its text, and Shown
// walks the visible cells, complains if one is out of sequence, inactive or shows another item's
// text, and returns their range. The first Frame after Bind makes the cells; later scrolling takes
// effect at once.
struct ListTest : ScreenTest {
    RecycledList& MakeList(Vector2 size = {1000, 1000}) {
        auto& rect = Box("list");
        rect.Pin({0, 1}, {0, 0}, size);
        auto& list = rect.Owner().Add<RecycledList>();
        Styled::Dress(rect.Owner(), "");
        auto& cell = Box("cell", &rect.Owner());
        // The height of the template is that of a row, unless SetItemSize gives a row its own.
        cell.Pin({0, 1}, {0, 0}, {1000, 100});
        cell.Owner().Add<Text>();
        list.Template = cell.Owner();
        return list;
    }
    void Bind(RecycledList& list, int count) {
        list.Show(count, [](ListCell& cell) { cell.Get<Text>()->Value = std::to_string(cell.Index); });
    }
    // First and last visible item; checks the position and text of all between them.
    std::pair<int, int> Shown(RecycledList& list) {
        // Negative while there is no earlier cell to compare with; an empty list therefore yields
        // -1 and -2.
        int next = -1;
        for (ListCell* cell : list.VisibleCells()) {
            EXPECT_TRUE(next < 0 || cell->Index == next);
            next = cell->Index + 1;
            EXPECT_EQ(cell->Get<Text>()->Value, std::to_string(cell->Index));
            EXPECT_TRUE(cell->Root->IsActive());
        }
        return {list.VisibleCells().empty() ? -1 : list.VisibleCells()[0]->Index, next - 1};
    }
};

// A list with two kinds of cells, which can't be recycled for each other.
struct MixedList : RecycledList {
    struct Cell : ListCell {
        bool headline = false;
    };
    // The kind is settled here for the life of the cell. IsRecyclable compares it with the kind
    // that the new index needs, and its cast relies on the cell having been made here.
    std::unique_ptr<ListCell> CreateCell(int index) override {
        auto cell = std::make_unique<Cell>();
        cell->Root = MakeRoot(*Template);
        cell->headline = index % 10 == 0;
        return cell;
    }
    bool IsRecyclable(const ListCell& cell, int index) const override {
        return static_cast<const Cell&>(cell).headline == (index % 10 == 0);
    }
};

} // namespace

TEST_F(ListTest, OnlyVisibleCellsExist) {
    auto& list = MakeList();
    Bind(list, 10000);
    EXPECT_FALSE(list.IsInitialized());
    Frame();
    EXPECT_TRUE(list.IsInitialized());
    // Ten rows fill the window, and row 10, which begins exactly at its lower edge, counts as
    // visible too.
    EXPECT_EQ(Shown(list), std::pair(0, 10));
    list.ScrollTo(5000);
    EXPECT_EQ(Shown(list), std::pair(5000, 5010));
    // Centre on centre: 5000 * 100 + 50 - 500 = 499550, the middle of row 4995.
    list.ScrollTo(5000, 0.5f, 0.5f);
    EXPECT_EQ(Shown(list), std::pair(4995, 5005));
    for (int i = 0; i < 300; ++i) {
        list.SetPosition({0, i * 77.f});
        Shown(list);
    }
    // 0 is the end of the list, not its start.
    list.SetNormalizedScroll(0);
    EXPECT_EQ(Shown(list).second, 9999);
    // Eleven rows are visible at a time, so all this scrolling may have cost one spare cell at
    // most.
    EXPECT_LE(list.CellsMade(), 12);
    EXPECT_EQ(list.CellAt(3), nullptr);
    EXPECT_EQ(list.CellAt(9999)->Index, 9999);

    // With fewer items the list scrolls back to its end; an empty one shows nothing.
    list.SetCount(15, true);
    // 15 * 100 - 1000 = 500 is the farthest position, so row 5 comes first.
    EXPECT_EQ(Shown(list), std::pair(5, 14));
    list.SetCount(0);
    EXPECT_EQ(Shown(list).first, -1);
}

TEST_F(ListTest, RowsMayHaveTheirOwnSizes) {
    auto& list = MakeList();
    Bind(list, 100);
    list.Spacing = 10;
    list.Padding = {0, 50, 0, 50};
    Frame();
    list.SetItemSize(2, 500);
    // Row 2 reaches from 270 to 770, and row 5 begins at 1000.
    EXPECT_EQ(Shown(list), std::pair(0, 5));
    list.ScrollTo(50);
    // The padding, 50 rows with their gaps, and the 400 that row 2 has more than the others.
    EXPECT_EQ(list.Position().y, 50 + 50 * 110 + 400);
    list.SetItemSize(10, 300, true); // above the window: the visible items don't move
    EXPECT_EQ(Shown(list).first, 50);
    // The last row has no gap after it. The 600 are 400 more for row 2 and 200 more for row 10.
    EXPECT_EQ(list.Content->Height(), 50 + 100 * 110 - 10 + 600 + 50);
}

TEST_F(ListTest, GridsFillTheirRows) {
    auto& list = MakeList();
    // 0 cells per row means as many as fit: 3 * 300 + 2 * 20 = 940. The remaining 60 are split
    // between both sides, so cell 4, the second in its row, begins at 30 + 320 = 350.
    list.CellsPerRow = 0, list.CellWidth = 300, list.CellSpacing = 20;
    Bind(list, 50);
    Frame();
    EXPECT_EQ(Shown(list), std::pair(0, 32));
    EXPECT_EQ(list.CellAt(4)->Root->Get<RectTransform>()->ScreenRect(), (Rect{350, 100, 300, 100}));
    EXPECT_EQ(list.Content->Height(), 1700);
    list.Transform().SetWidth(700); // after turning the device
    Frame();
    // 700 holds two cells per row, and eleven visible rows make 22.
    EXPECT_EQ(Shown(list), std::pair(0, 21));
}

TEST_F(ListTest, RowsOfDifferentKindsAreNotMixedUp) {
    auto& made = MakeList();
    Ref<Object> cell = made.Template;
    made.Owner().Remove(made);
    auto& list = made.Owner().Add<MixedList>();
    Styled::Dress(list.Owner(), "");
    list.Template = cell;
    std::map<Object*, bool> kinds;
    list.Show(1000, [&](ListCell& shown) {
        shown.Get<Text>()->Value = std::to_string(shown.Index);
        bool headline = shown.Index % 10 == 0;
        // try_emplace keeps the kind that a root was first used for, so a later use for the other
        // kind fails here.
        EXPECT_EQ(kinds.try_emplace(shown.Root, headline).first->second, headline);
    });
    Frame();
    for (int i = 0; i < 200; ++i) {
        list.SetPosition({0, i * 130.f});
        Shown(list);
    }
    EXPECT_LE(list.CellsMade(), 14);
}

TEST_F(ListTest, SmoothScrollsArriveAndSnap) {
    auto& list = MakeList();
    Bind(list, 100);
    Frame();
    bool arrived = false;
    list.SmoothScrollTo(40, 0.5f, 0, 0, [&] { arrived = true; });
    // 30 * 0.02 = 0.6 seconds, a little more than the scroll takes.
    for (int i = 0; i < 30; ++i) {
        Tweens::Update(0.02f, 0.02f);
        Frame();
    }
    EXPECT_TRUE(arrived);
    EXPECT_EQ(Shown(list).first, 40);

    int snapped = -1;
    list.Snapping = true;
    list.OnSnapped.Add([&](int index) { snapped = index; });
    Testing::Drag("list", {0, 130});
    for (int i = 0; i < 200; ++i) {
        Tweens::Update(0.02f, 0.02f);
        Frame();
    }
    // Has to stop the test: with -1 there would be no cell to look up in the next line.
    ASSERT_GT(snapped, 40);
    EXPECT_NEAR(list.CellAt(snapped)->Root->Get<RectTransform>()->ScreenRect().Center().y, 500, 1);
}
