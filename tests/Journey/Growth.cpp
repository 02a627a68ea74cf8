/*
 * Sets a player to a level and gives him the cells and items that a table expects there. GrowTo
 * sets the levels, starts the game, and then replaces backpack cells and storage, reading its
 * goals from At. Items are drawn first and their levels last, because these make up for the damage
 * that Packer finds missing.
 */
#include "Journey/Growth.h"

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Journey/Packer.h"

using namespace Game;

namespace {

struct Growth {
    float Level, Minutes, Cells, Damage;
};
// Rows have to be sorted by level, since At looks for the first one that is high enough.
constexpr Growth Table[] = {{1, 5, 6, 12},      {3, 9, 9, 34},      {5, 19, 12, 49},
                            {7, 35, 14, 73},    {9, 55, 17, 117},   {12, 85, 21, 208},
                            {16, 153, 27, 371}, {20, 246, 33, 603}, {24, 360, 39, 900}};

// Interpolates between two rows. Level 6 lies halfway between 5 and 7: 27 minutes, 13 cells, 61
// damage. The search leaves out the first and last rows, so `next[-1]` exists and levels above 24
// continue the last slope.
Growth At(float level) {
    const Growth* next =
        std::ranges::find_if(Table + 1, std::end(Table) - 1, [&](const Growth& row) { return row.Level >= level; });
    const Growth& last = next[-1];
    const float share = (level - last.Level) / (next->Level - last.Level);
    auto between = [&](float Growth::*of) { return last.*of + (next->*of - last.*of) * share; };
    return {level, between(&Growth::Minutes), between(&Growth::Cells), between(&Growth::Damage)};
}

} // namespace

void GrowTo(Player& player, int level) {
    player.Get<UserDataManager>().PlayerLevel() = level;
    player.Get<UserDataManager>().GetSelectedCharacter()->CurrentLevel = std::max(1, level - 6);
    player.Start(); // the hero's own numbers follow from that

    auto& user = player.Get<UserDataManager>();
    auto& inventory = player.Get<InventoryManager>();
    const Growth meant = At(static_cast<float>(level));
    auto& cells = user.GetBackpack().CurrentBackpackSize;
    cells = user.GetBackpack().FinalBackpackSize;
    // Cells are numbered in rows of nine. The sort puts those nearest to row 3.6, column 4 first:
    // cell 40 (row 4, column 4) has distance 0.4, cell 31 (row 3) 0.6. The cut below thus leaves a
    // compact block.
    std::ranges::stable_sort(cells, {}, [](int cell) { return std::abs(cell / 9 - 3.6f) + std::abs(cell % 9 - 4.f); });
    cells.resize(static_cast<size_t>(meant.Cells));

    // One item for each 2.5 minutes played, limited by the storage.
    user.ClearAllBackPack();
    inventory.RemoveAll();
    std::vector<std::string> kinds;
    for (auto type : inventory.GetAllItemTypes()) {
        for (const ItemRecord* kind : inventory.GetAllItemRecords(type)) kinds.push_back(kind->Id);
    }
    // Seeded by the level alone, which makes the items repeatable; the order of the draws below
    // matters too.
    RandomStream chance = RandomStream::FromIndex(static_cast<uint32_t>(level));
    // Level 12 has 85 minutes, so 34 items; level 24 would have 144 and gets 45.
    for (int i = 0; i < std::min(static_cast<int>(meant.Minutes / 2.5f), 45); ++i) {
        const float luck = chance.NextFloat();
        const Rarity rarity = luck < 0.7f     ? Rarity::Common
                              : luck < 0.92f  ? Rarity::Rare
                              : luck < 0.985f ? Rarity::Epic
                                              : Rarity::Legendary;
        const std::string& kind = kinds[chance.NextInt(static_cast<int>(kinds.size()))];
        inventory.AddItemToStorage(Format("found{0}", 100 + i), kind, 1, 1 + chance.NextInt(level), rarity, "dungeon",
                                   true, true);
    }
    // Item levels, each worth 8 % of damage, so that a careless pack reaches 85 % of the intended damage.
    const Packer bare(player);
    // At level 12 the goal is 0.85 * 208 = 176.8. If the careless pack deals 136, 0.3 is missing;
    // 0.3 / 0.08 rounds to 4, so all items get level 5.
    const float missing = 0.85f * meant.Damage / bare.Reckon(bare.Careless()).Damage - 1;
    for (auto& [id, item] : inventory.GetStorageItems()) {
        item->CurrentLevel = std::clamp(1 + static_cast<int>(std::lrint(missing / 0.08f)), 1, level);
        // The stats are generated again because the level has just changed.
        player.Get<ItemService>().GenerateMainStats(*item);
        player.Get<ItemService>().ReCalculateSubStat(*item);
    }
}
