#pragma once
// The numbers of an item: what its level, stars and rarity make of its stats, its random modifiers, its power, and what
// it costs and is worth. It knows the tables only; the item that it is given is what it changes.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Rules/UserData/Collectibles.h"

namespace Game {

class ItemCounterTypeToShardBlueprint;
class PayServices;
class PoolSampler;

class ItemService {
public:
    ItemService(const ItemLevelToAttributeBlueprint& levels, const RarityToAttributeBlueprint& rarities,
                const ItemTypeToPoolsBlueprint& pools, const ItemModifierBlueprint& modifiers,
                const StatBlueprint& stats, const ItemCounterTypeToShardBlueprint& shards,
                const RerollModifierCostBlueprint& rerollCosts, const ItemSalvagePayoutBlueprint& salvage,
                PoolSampler& sampler, PayServices& pay)
        : levels(levels), rarities(rarities), pools(pools), modifiers(modifiers), stats(stats), shards(shards),
          rerollCosts(rerollCosts), salvage(salvage), sampler(sampler), pay(pay) {}

    // ---- Stats
    void GenerateStat(Item& item, bool isRollModifier); // all of a new item
    void GenerateCommonStat(Item& item) { GenerateStat(item, false); }
    void GenerateMainStats(Item& item);
    void GenerateSubStats(Item& item);
    void ReCalculateSubStat(Item& item); // from the values that were once rolled
    void EnsureSubStatsForCurrentRarity(Item& item);
    void ApplyRarityUpgrade(Item& item, Rarity targetRarity);
    float CalculateStatValue(const Item& item, float baseValue, std::string_view stat) const;
    float GetRarityMainStatModifier(Rarity rarity) const;
    float GetRaritySubStatModifier(Rarity rarity) const;
    int GetSubStatCount(Rarity rarity) const;
    // The name of a stat that is not excluded, and its value; none when the pool has nothing.
    std::optional<std::pair<std::string, float>> RandomEquipmentStat(const std::string& poolId,
                                                                     const std::vector<std::string>& exclusiveStats);

    // ---- Modifiers
    // Those at the locked places stay. The first roll follows the item's rarity, later ones keep the tiers it has.
    void ModifierRoll(Item& item, const std::vector<int>& lockModlist, bool isInit);
    void PremiumModifierRoll(Item& item); // one of them a tier better
    // Pays and rolls until a modifier of the tier has come; false when the player cannot pay any more.
    Task<bool> ModifierQuickReroll(std::shared_ptr<Item> item, std::vector<int> lockModifierId, int targetPoolLevel,
                                   std::vector<CostRecord> costPerReroll);
    BonusStatRecord GenerateItemModifier(const Item& item, int poolLevel);
    std::string RandomModifier(int poolLevel, Blueprints::ItemType type); // empty when there is none
    int GetTotalModifierCount(const Item& item) const;
    std::vector<const ItemModifierRecord*> GetPossibleModifierPool(const Item& item);

    // ---- Worth
    int CalculatePower(Item& item); // also writes the unrounded CurrentPower
    float GetBonusMultiplyPower(const Item& item) const;
    // `tag` is the counter type of the item.
    std::vector<CostRecord> GetUpgradeCost(const std::string& tag, int level, const std::string& upgradeId) const;
    bool CheckCanUpgrade(const std::string& tag, int level, const std::string& upgradeId) const;
    std::vector<CostRecord> GetRerollCost(const std::string& tag, const std::string& rrType, int modifierLockNum) const;
    std::vector<PayoutRecord> GetSalvagePayout(const Item& item, float scrapMultiply) const;

private:
    const std::string& Resolve(const std::string& assetId, const std::string& counterType) const;

    const ItemLevelToAttributeBlueprint& levels;
    const RarityToAttributeBlueprint& rarities;
    const ItemTypeToPoolsBlueprint& pools;
    const ItemModifierBlueprint& modifiers;
    const StatBlueprint& stats;
    const ItemCounterTypeToShardBlueprint& shards;
    const RerollModifierCostBlueprint& rerollCosts;
    const ItemSalvagePayoutBlueprint& salvage;
    PoolSampler& sampler;
    PayServices& pay;
};

} // namespace Game
