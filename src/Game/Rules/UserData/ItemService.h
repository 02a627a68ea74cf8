#pragma once
// Computes stats, random modifiers, power, upgrade costs and salvage value of an item, and changes only that item;
// `ModifierQuickReroll` also takes the payment.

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
    void GenerateStat(Item& item, bool isRollModifier); // all stats of a new item
    void GenerateCommonStat(Item& item) { GenerateStat(item, false); }
    void GenerateMainStats(Item& item);
    void GenerateSubStats(Item& item);
    void ReCalculateSubStat(Item& item); // from the saved rolls
    void EnsureSubStatsForCurrentRarity(Item& item);
    void ApplyRarityUpgrade(Item& item, Rarity targetRarity);
    float CalculateStatValue(const Item& item, float baseValue, std::string_view stat) const;
    float GetRarityMainStatModifier(Rarity rarity) const;
    float GetRaritySubStatModifier(Rarity rarity) const;
    int GetSubStatCount(Rarity rarity) const;
    // A random stat that is not excluded, with its value. None if the pool has no other.
    std::optional<std::pair<std::string, float>> RandomEquipmentStat(const std::string& poolId,
                                                                     const std::vector<std::string>& exclusiveStats);

    // ---- Modifiers
    // Keeps the modifiers at locked positions. The first roll depends on the item's rarity; later rolls keep the tiers.
    void ModifierRoll(Item& item, const std::vector<int>& lockModlist, bool isInit);
    void PremiumModifierRoll(Item& item); // raises one modifier by a tier
    // Pays and rolls until a modifier of that tier is drawn. False when the player can't pay any more.
    Task<bool> ModifierQuickReroll(std::shared_ptr<Item> item, std::vector<int> lockModifierId, int targetPoolLevel,
                                   std::vector<CostRecord> costPerReroll);
    BonusStatRecord GenerateItemModifier(const Item& item, int poolLevel);
    std::string RandomModifier(int poolLevel, Blueprints::ItemType type); // empty: the pool has none
    int GetTotalModifierCount(const Item& item) const;
    std::vector<const ItemModifierRecord*> GetPossibleModifierPool(const Item& item);

    // ---- Power and costs
    int CalculatePower(Item& item); // also sets the unrounded CurrentPower
    float GetBonusMultiplyPower(const Item& item) const;
    // `tag` is the item's counter type.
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
