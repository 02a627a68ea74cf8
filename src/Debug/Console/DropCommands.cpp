// Console command that draws from drop tables many times, and prints the distribution.
#include "Debug/Console/Commands.h"
#include "Game/Rules/Services/DropTableService.h"

namespace Debug {

namespace {

// Counts entries, not their amounts: an asset that one roll returns twice counts as two.
void DrawLoot(const std::string& poolId, int iterations) {
    OrderedMap<std::string, int> counts;
    int total = 0, empty = 0;
    for (int i = 0; i < iterations; ++i) {
        const AssetList drawn = Get<PoolSampler>().Sample(poolId);
        empty += drawn.empty();
        total += static_cast<int>(drawn.size());
        for (const auto& asset : drawn) ++counts[Format("{0} ({1})", asset->AssetId, asset->AssetType)];
    }
    Log::Info("<color=cyan>[LootDrop Test] Pool: {0} | Iterations: {1}</color>", poolId, iterations);
    Log::Info("<color=cyan>  Total drops: {0} | Empty rolls: {1}</color>", total, empty);
    std::vector<std::pair<std::string, int>> lines(counts.begin(), counts.end());
    // Largest count first; equal counts keep the order they had in the map.
    std::ranges::stable_sort(lines, std::greater(), &std::pair<std::string, int>::second);
    // The share is per roll, not per item. 30 entries in 100 rolls are 30.0%, and a pool that
    // gives several assets at once can add up to more than 100%.
    for (const auto& [what, count] : lines) Log::Info("  {0}: {1} ({2:F1}%)", what, count, 100.0 * count / iterations);
}

// Takes the place by value because an empty one is replaced below.
void DrawDrops(int playerLevel, int enemyLevel, std::string poiId, const std::string& enemyId, int iterations,
               float playerLuck) {
    if (poiId.empty()) poiId = "[ISO]Enemy_R1_Z3_04";
    std::map<Rarity, int> counts;
    int total = 0, empty = 0;
    for (int i = 0; i < iterations; ++i) {
        const auto drops = Get<DropTableService>().RollEnemyDrop(playerLevel, enemyLevel, poiId, enemyId, playerLuck);
        empty += drops.empty();
        total += static_cast<int>(drops.size());
        for (const RarityDrop& drop : drops) ++counts[drop.Rarity];
    }
    Log::Info("<color=yellow>[DropRate Test] POI: {0} | PlayerLvl: {1} | EnemyLvl: {2} | Luck: {3} | Iterations: "
              "{4}</color>",
              poiId, playerLevel, enemyLevel, playerLuck, iterations);
    // Zero iterations would divide by zero here. The loops over the counts need no such guard,
    // since they have nothing to print then.
    Log::Info("<color=yellow>  Total items: {0} | Empty drops: {1}/{2} ({3:F1}%)</color>", total, empty, iterations,
              iterations > 0 ? 100.0 * empty / iterations : 0);
    // Unlike in DrawLoot, the share is of all items drawn: 10 of 40 items are 25.0%, whatever the
    // number of rolls.
    for (const auto& [rarity, count] : counts)
        Log::Info("  {0}: {1} ({2:F1}%)", EnumText(rarity), count, 100.0 * count / total);
}

// A single roll, which also shows the amounts that DrawLoot leaves out.
void DrawOnce(const std::string& poolId) {
    const AssetList drawn = Get<PoolSampler>().Sample(poolId);
    if (drawn.empty()) return Log::Info("<color=red>[DropPool] Pool '{0}' returned no items.</color>", poolId);
    Log::Info("<color=green>[DropPool] Pool '{0}' dropped {1} item(s):</color>", poolId, drawn.size());
    for (const auto& asset : drawn) Log::Info("  {0} ({1}) x{2}", asset->AssetId, asset->AssetType, asset->Amount);
}

} // namespace

// Words of a signature belong to the function's parameters by position; their names may differ, as
// playerLvl and playerLevel do. "poiId=" makes the argument optional with an empty default.
Commands DropCommands() {
    return {
        {"TestLootDrop", "poolId:LootPoolTables iterations:0..100000=100", DrawLoot},
        {"TestDropRate", "playerLvl=10 enemyLvl=10 poiId= enemyId= iterations:0..100000=100 playerLuck=-1", DrawDrops},
        {"TestDropPool", "poolId:LootPoolTables", DrawOnce},
    };
}

} // namespace Debug
