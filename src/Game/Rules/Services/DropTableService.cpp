/*
 * Rolls what enemies and gachas give. For an enemy, rows of several drop tables are merged into
 * one table, which decides whether anything falls, then the rarity, then the pools to sample. A
 * place can have a table of its own that adds to the common one or replaces it, and its one-time
 * rows are marked once they have given something. Gacha pulls skip all this and draw a row
 * directly by weight.
 */
#include "Game/Rules/Services/DropTableService.h"

#include "Engine/Base/Log.h"

namespace Game {

namespace {

// The option with the highest number not above `value`, or the first one.
const DropRateTableOptionRecord& OptionFor(const ItemDropRateTableBlueprint& tables, const std::string& id, int value) {
    const DropRateTableOptionRecord *lowest = nullptr, *best = nullptr;
    // With options 1, 5 and 10, a value of 7 finds 5, and 0 falls back to 1. The map key and the
    // row's Option must agree, as they are compared with each other.
    for (const auto& [number, option] : tables.GetDataById(id).OptionToValue) {
        if (!lowest || number < lowest->Option) lowest = &option;
        if (number <= value && (!best || number > best->Option)) best = &option;
    }
    if (!lowest) throw Error("The drop table {0} has no options", id);
    return best ? *best : *lowest;
}

} // namespace

// The factor scales the weights only; drop rate and pools are added in full.
void DropTable::Merge(const DropRateTableOptionRecord& option, float weightFactor) {
    DropRate += option.DropRate;
    for (const auto& [rarity, weight] : option.GetWeightByRarity()) {
        // Rarities are numbered from 1 and slots from 0.
        Share& share = Rarities[static_cast<int>(rarity) - 1];
        share.Weight += weight * weightFactor;
        const auto& poolIds = option.GetPoolIdByRarity(rarity);
        // A pool named by two merged rows is listed twice, and so is sampled twice.
        share.PoolIds.insert(share.PoolIds.end(), poolIds.begin(), poolIds.end());
    }
}

// Luck with diminishing returns, below `MaxEffectiveDropLuck`.
float DropTableService::EffectiveLuck(float luck) const {
    // Written this way round, the test also turns NaN into 0.
    if (!(luck > 0)) return 0;
    // A negative maximum switches the limit off.
    if (params.MaxEffectiveDropLuck < 0) return luck;
    // With a maximum of 100 and a half saturation of 50, luck 50 gives 50 and luck 150 gives 75.
    return luck * params.MaxEffectiveDropLuck / (luck + params.DropLuckHalfSaturation);
}

DropTable DropTableService::BuildBaseTable(int playerLevel, int enemyLevel, float playerLuck) const {
    DropTable table = OptionFor(tables, StaticValue::DropRateTableId::DefaultTableId, playerLevel);
    // The gap is negative against a stronger enemy: level 10 against 12 looks up -2.
    if (playerLevel != enemyLevel)
        table.Merge(OptionFor(tables, StaticValue::DropRateTableId::LevelGapTableId, playerLevel - enemyLevel));
    table.Merge(OptionFor(tables, StaticValue::DropRateTableId::LuckTableId, playerLevel), EffectiveLuck(playerLuck));
    return table;
}

Rarity DropTableService::PickRarity(const DropTable& table) {
    auto* drawn = DrawOne(random, table.Rarities, [](const DropTable::Share& share) { return share.Weight; });
    // The position in the array gives the rarity back: slot 2 is rarity 3.
    return drawn ? static_cast<Rarity>(drawn - table.Rarities.data() + 1) : Rarity::Common;
}

Rarity DropTableService::RollRarity(int playerLevel, int enemyLevel, float playerLuck) {
    return PickRarity(BuildBaseTable(playerLevel, enemyLevel, playerLuck));
}

std::vector<RarityDrop> DropTableService::RollFromTable(const DropTable& table) {
    std::vector<RarityDrop> drops;
    // The roll is at least 0, so a rate of 0 drops nothing.
    if (random.Range(0.f, 1.f) >= table.DropRate) return drops;
    Rarity rarity = PickRarity(table);
    for (const std::string& poolId : table.Rarities[static_cast<int>(rarity) - 1].PoolIds) {
        for (auto& asset : pools.Sample(poolId)) {
            // The first asset keeps the rarity whose pools were opened. Each later one rolls its
            // own, though it comes from the same pools.
            drops.push_back({drops.empty() ? rarity : PickRarity(table), std::move(asset)});
        }
    }
    return drops;
}

std::vector<RarityDrop> DropTableService::RollEnemyDrop(int playerLevel, int enemyLevel, const std::string& poiId,
                                                        const std::string& enemyId, float playerLuck,
                                                        bool (*mayFall)(const Asset&)) {
    const DropRateTableOptionRecord* option = nullptr;
    std::string usedId;
    if (const DropRateTableRecord* own = tables.TryGetValue(poiId)) {
        if (!own->OptionToValue.contains(0)) {
            Log::Warning("DropTableService: per-POI table '{0}' has no Option=0 row; using base table.", poiId);
        } else {
            for (const auto& [number, candidate] : own->OptionToValue) {
                // The lowest number still available wins. If row 0 is a one-time drop, row 1 takes
                // over once it is used; with every row used up, the base table applies alone.
                if (option && option->Option < number) continue;
                // Marks are looked up by this id, so a change to its form would make used rows
                // available again.
                std::string id = number == 0 ? poiId : Format("{0}#Option{1}", poiId, number);
                if (candidate.IsOneTimeDrop && used.IsDropTableUsed(id)) continue;
                option = &candidate;
                usedId = candidate.IsOneTimeDrop ? id : "";
            }
        }
    }
    // An enemy that is not on the row's list drops nothing at all, not even from the base table.
    if (option && !option->OnlyEnemyIds.empty() &&
        std::find(option->OnlyEnemyIds.begin(), option->OnlyEnemyIds.end(), enemyId) == option->OnlyEnemyIds.end()) {
        return {};
    }
    DropTable table;
    // Any other type starts from an empty table, so the row replaces the base.
    if (!option || option->ModType == ModifierType::Addition) {
        table = BuildBaseTable(playerLevel, enemyLevel, playerLuck);
    }
    if (option) table.Merge(*option);
    auto drops = RollFromTable(table);
    if (mayFall) std::erase_if(drops, [&](const RarityDrop& drop) { return !mayFall(*drop.Asset); });
    // Comes after the filter: a row whose roll failed or whose assets were all refused stays
    // available for another try.
    if (!drops.empty() && !usedId.empty()) {
        used.MarkDropTableUsed(usedId);
        for (RarityDrop& drop : drops) drop.IsOneTime = true;
    }
    return drops;
}

std::vector<GachaDrop>
DropTableService::RollGacha(const std::vector<GachaRarityRecord>& rows, int pullCount,
                            const std::function<GachaRarityRecord(const GachaRarityRecord&)>& resolve) {
    std::vector<GachaDrop> drops;
    for (; pullCount > 0; --pullCount) {
        auto* drawn = DrawOne(random, rows, [](const GachaRarityRecord& row) {
            // A row without a pool has nothing to give and gets no weight.
            return row.DropPoolId.empty() ? 0.f : static_cast<float>(row.Weight);
        });
        // The rows are the same for every pull, so further pulls would find nothing either.
        if (!drawn) break;
        // Runs after the draw, so it leaves the odds alone but decides which pool is opened and
        // which row the drops carry.
        GachaRarityRecord row = resolve ? resolve(*drawn) : *drawn;
        for (auto& asset : pools.Sample(row.DropPoolId)) drops.push_back({row, std::move(asset)});
    }
    return drops;
}

void InstallRandomRewards(Container& container) {
    container.Bind<IRandomSource>().To<GlobalRandomSource>();
    container.Bind<PoolSampler>();
    container.Bind<DropTableService>();
}

} // namespace Game
