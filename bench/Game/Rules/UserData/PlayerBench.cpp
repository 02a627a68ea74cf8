// Loading the player's inventory, and changing an item in it.
#include "../../../../tests/Game/Rules/UserData/Player.h"

#include "Engine/Base/Log.h"
#include "Game/Rules/UserData/BackpackShapes.h"
#include "Ratio.h"

namespace Game {
namespace {

// Forty items of one cell with three modifiers each; half of them are weapons.
std::shared_ptr<Player> FullBackpack() {
    auto player = std::make_shared<Player>();
    player->Load();
    player->EnterWorld();
    for (int i = 0; i < 40; ++i) {
        std::string id = "item_" + std::to_string(i);
        auto item = std::make_shared<Item>();
        // Even numbers become mittens and odd ones swords, which splits the 40 items evenly.
        item->Id = id, item->BlueprintId = i % 2 ? "W_Sword" : "E_Mittens", item->IsEquipped = true;
        // The item points at the record instead of owning it, so the record has to outlive the
        // item. GenerateStat is called once blueprint, record and rarity are filled in.
        item->StaticData = &player->inventory().GetItemRecord(item->BlueprintId);
        item->Rarity = Rarity::Legendary;
        player->services.Resolve<ItemService>().GenerateStat(*item, true);
        // The item goes into storage before the backpack, which is told only its id, rotation,
        // cell and blueprint. The loop index is the cell, so no two items share one.
        player->inventory().AddItemToStorage(item, "", true);
        player->user().AddItemToBackpack(id, ItemRotation::Up, i, item->BlueprintId);
    }
    return player;
}

RATIO("The numbers of a hero with 40 items, against walking their modifiers", 3, [] {
    auto player = FullBackpack();
    return Ratio{[=] {
                     for (int i = 0; i < 200; ++i) player->user().ReapplyCurrentBonusState(true);
                 },
                 [=] {
                     auto& modifiers = player->services.Resolve<ItemModifierBlueprint>();
                     for (int i = 0; i < 200; ++i) {
                         float sum = 0;
                         // The preset holds ids and placements, so each item is looked up in the
                         // inventory before its modifiers are summed.
                         for (auto& [id, placement] : player->user().GetCurrentPreset()) {
                             for (auto& bonus : player->inventory().GetSpecificItem(id)->Modifiers)
                                 sum += modifiers.GetDataById(bonus.Id).GetLevelValue(bonus.Level);
                         }
                         // Handing the sum on keeps the compiler from dropping the loop as unused
                         // work.
                         Bench::Use(sum);
                     }
                 }};
});

// One preset per 60 items. Each overlaps another one, so all items are checked twice and many are removed.
std::function<void()> RepairOf(int items) {
    auto player = std::make_shared<Player>();
    player->Load();
    auto backpack = std::make_shared<Backpack>();
    backpack->BackpackMaxSize = {9, 8};
    for (int i = 0; i < items; ++i) {
        std::string id = "item_" + std::to_string(i);
        player->inventory().AddItemToStorage(id, "E_Mittens", 1, 1, Rarity::Common, "", true, false);
        // Index 0 opens the first preset, so back() is valid from the start. 500 items fill 9
        // presets and 2,000 fill 34, the last one holding 20 items in both cases.
        if (i % 60 == 0) backpack->AllPresets.emplace_back();
        // Halving the index puts neighbours on one cell: items 6 and 7 both get cell 3, and a full
        // preset uses cells 0 to 29.
        backpack->AllPresets.back().Items[id] = {id, "E_Mittens", ItemRotation::Up, i % 60 / 2, {}, {}};
    }
    return [=] {
        Log::Capture quiet;
        // The repair changes the backpack it is given. Without a fresh copy the second run would
        // start from presets that are already repaired.
        Backpack copy = *backpack;
        RepairBackpackPresetItems("Arthur", copy, player->inventory());
    };
}
// Four times the items should cost about four times as much if the work grows linearly; quadratic
// growth would give about 16.
RATIO("Repairing the backpacks of 2,000 items, against 500", 5, [] { return Ratio{RepairOf(2000), RepairOf(500)}; });

} // namespace
} // namespace Game
