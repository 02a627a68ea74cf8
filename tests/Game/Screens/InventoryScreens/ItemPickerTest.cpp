// The item picker lists items of the backpack separately, and a long press selects nothing.

#include "Game/Screens/InventoryScreens/ItemPicker.h"

#include "Engine/UI/Canvas.h"

#include "Game/Screens/InventoryScreens/InventoryScreens.h"
#include "Game/Screens/InventoryScreens/ItemDetail.h"

namespace Game {
namespace {

// Hosts the grid on a canvas of its own, without a presenter; the field chosen plays the part of
// the selection.
struct ItemPickerTest : InventoryScreenTest {
    Object& canvas = Object::Create("Canvas");
    ItemSalvageArrangeGridAdapter* picker = nullptr;
    std::string chosen;

    ItemPickerTest() {
        // Keeps the grid beneath canvases of a higher order, such as 0.
        canvas.Add<Canvas>().SortingOrder = -1;
        Object& grid = Object::Create("picker", &canvas);
        grid.Require<RectTransform>().SetSize({900, 1200});
        picker = &grid.Add<ItemSalvageArrangeGridAdapter>();
        picker->CellsPerRow = 4;
        picker->CellWidth = 196;
        picker->ItemSize = 212;
        Object& content = Object::Create("content", &grid);
        picker->Content = &content.Require<RectTransform>();
    }
    // The canvas is not a member by value, so it has to be destroyed by hand, and the grid below
    // it goes too.
    ~ItemPickerTest() override { canvas.Destroy(); }
    void Fill() {
        ItemSalvageArrangeGridAdapter::Items items;
        for (auto& [id, item] : Inventory().GetStorageItems()) items.push_back(item);
        // The first callback tells the grid what is selected. The second toggles: tapping the
        // chosen item again empties the choice.
        picker->ShowSections(items, {[this](const Item& item) { return item.Id == chosen; },
                                     [this](const auto& item) { chosen = item->Id == chosen ? "" : item->Id; }});
        Frames(3);
    }
    Object& Card(int index) { return *picker->CellAt(index)->Root; }
};

} // namespace

TEST_F(ItemPickerTest, ThePackHasATitleOfItsOwn) {
    Add("W_Axe");
    Fill(); // the first sword and an axe
    const auto& models = picker->Models();
    // With four cells per row, titles and unfinished rows are padded: title at 0, sword at 4,
    // title at 8, axe at 12. The last row is not padded, hence 13 and not 16.
    ASSERT_EQ(models.size(), 13u); // a title, the sword, a title, the axe
    EXPECT_EQ(models[0].SectionTitle, "txt_Equipped");
    EXPECT_TRUE(models[4].Item->IsEquipped);
    EXPECT_EQ(models[8].SectionTitle, "txt_UnequippedItems");
    EXPECT_EQ(models[12].Item->BlueprintId, "W_Axe");
    EXPECT_EQ(picker->SizeOfItem(0), 44);
    EXPECT_EQ(picker->SizeOfItem(4), 212);
    EXPECT_EQ(TextOf("sectionLabel"), "In the pack");
}

TEST_F(ItemPickerTest, ATapChoosesAndALongerOneShows) {
    const std::string axe = Add("W_Axe");
    Fill();
    Object& card = Card(12);
    // Finger lets a frame pass itself, so tap(2) holds for three frames and tap(15) for sixteen.
    const auto tap = [&](int frames) {
        Finger(PointerInput::Down, PlaceOf(card));
        Frames(frames);
        Finger(PointerInput::Up, PlaceOf(card));
        Frames(3);
    };
    tap(2);
    EXPECT_EQ(chosen, axe);
    EXPECT_TRUE(card.FindBelow("cover")->IsActive());
    tap(15);
    Frames(30);
    EXPECT_EQ(chosen, axe) << "he only looked";
    EXPECT_TRUE(IsShown("InventoryItemDetailView"));
    Press("InventoryItemDetailView/btnBackToInventory");
    Frames(30);
    // The axe is still chosen after the long press, so a short tap has to clear it. Were this tap
    // swallowed as well, the choice would remain.
    tap(2);
    EXPECT_EQ(chosen, "") << "the next tap counts again";
    EXPECT_FALSE(card.FindBelow("cover")->IsActive());
}

} // namespace Game
