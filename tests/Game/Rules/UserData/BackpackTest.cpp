// Repairs saved presets whose items no longer fit.
#include "Engine/Base/Log.h"
#include "Game/Rules/UserData/BackpackShapes.h"
#include "Game/Rules/UserData/Player.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// Writes each index followed by a blank, such as "0 1 ", so whole lists can be compared as text.
// No slots and an empty list both give an empty text.
std::string CellsOf(const std::optional<OverLaySlots>& slots) {
    std::string text;
    if (slots)
        for (auto& cell : slots->GetList) text += std::to_string(cell.Index) + " ";
    return text;
}

} // namespace

TEST(BackpackShapes, TurnToTheRight) {
    // The size is columns by rows, so the shape has the rows 1 2, 0 1 and 0 1. Turned right, each
    // old column read from the bottom up becomes a row: 0 0 1 and then 1 1 2.
    ItemShape shape = RotateShape({1, 2, 0, 1, 0, 1}, {2, 3}, ItemRotation::Right);
    EXPECT_EQ(shape.Columns, 3);
    EXPECT_EQ(shape.Cells, (std::vector<int>{0, 0, 1, 1, 1, 2}));
    // A turn to the left with the new size must bring back the first shape.
    EXPECT_EQ(RotateShape(shape.Cells, {3, 2}, ItemRotation::Left).Cells, (std::vector<int>{1, 2, 0, 1, 0, 1}));
}

TEST(BackpackShapes, ARepairKeepsWhatFits) {
    Player player;
    player.Load();
    // Marks each stored item as equipped, so the test can see which marks the repair takes away.
    auto store = [&](const char* id, const char* kind) {
        player.inventory().AddItemToStorage(id, kind, 1, 1, Rarity::Common, "", true, false);
        player.inventory().GetSpecificItem(id)->IsEquipped = true;
    };
    // The backpack is nine cells wide, so the row is the index divided by 9 and the column is the
    // remainder: 18 lies in row 2, column 0.
    auto cells = [](std::vector<int> indices) {
        OverLaySlots slots;
        for (int index : indices) slots.GetList.push_back({index, index / 9, index % 9});
        return slots;
    };
    for (auto id : {"kept", "moved", "old", "crowded", "outside", "twisted"}) store(id, "W_Sword"); // two cells wide
    Backpack backpack;
    backpack.BackpackMaxSize = {9, 8};
    backpack.AllPresets.push_back({"first",
                                   {{"kept", {"kept", "", ItemRotation::Up, 0, cells({0, 1}), cells({})}},
                                    {"moved", {"moved", "", ItemRotation::Right, 9, cells({1, 2}), cells({})}},
                                    {"old", {"", "W_Bow", ItemRotation::Up, 3, {}, {}}},
                                    {"crowded", {"crowded", "", ItemRotation::Up, 4, {}, {}}},
                                    {"outside", {"outside", "", ItemRotation::Up, 8, {}, {}}},
                                    {"twisted", {"twisted", "", ItemRotation(7), 20, {}, {}}},
                                    {"sold", {"sold", "W_Sword", ItemRotation::Up, 30, {}, {}}}}});
    // Here "crowded" lies alone on cell 4 and fits, unlike in the first preset.
    backpack.AllPresets.push_back({"second", {{"crowded", {"crowded", "", ItemRotation::Up, 4, {}, {}}}}});
    Log::Capture log;
    RepairBackpackPresetItems("Arthur", backpack, player.inventory());

    PresetItems& items = backpack.AllPresets[0].Items;
    // Only "kept", "moved" and "old" remain. The others are dropped one by one, without giving up
    // the preset.
    EXPECT_EQ(items.size(), 3u);
    EXPECT_EQ(CellsOf(items.at("kept").OverLayItemSlots), "0 1 ");
    // Saved cells are not trusted: they are rebuilt from the anchor 9 and the turn to the right,
    // which puts the second cell one row lower, at 18.
    EXPECT_EQ(CellsOf(items.at("moved").OverLayItemSlots), "9 18 ");
    // Listed before "crowded", this item takes cells 3 and 4, so the later one overlaps it at 4.
    EXPECT_EQ(CellsOf(items.at("old").OverLayItemSlots), "3 4 ");
    // The blueprint is taken from the stored item, found under the entry's key, and not from the
    // preset.
    EXPECT_EQ(items.at("old").BlueprintId, "W_Sword");
    // "outside" starts in the last column, so its second cell would be column 9 of row 0.
    for (auto reason : {"item crowded from character Arthur, preset 0. Reason: Rebuilt item overlay overlaps",
                        "Rebuilt overlay cell (0, 9) is outside backpack bounds.", "Invalid item rotation 7.",
                        "Storage item sold is missing."})
        EXPECT_TRUE(log.Contains(reason)) << reason;
    EXPECT_TRUE(player.inventory().GetSpecificItem("crowded")->IsEquipped) << "it still lies in the second preset";
    // No preset holds it any more, so its mark has to go; otherwise it would count as equipped
    // without lying anywhere.
    EXPECT_FALSE(player.inventory().GetSpecificItem("outside")->IsEquipped);
}

} // namespace Game
