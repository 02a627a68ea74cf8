/*
 * Describes the rows of the item upgrade tables and binds the row types to their table names and
 * keys. Code looks up a row by key, such as a rarity, a star or an upgrade id, and reads costs,
 * chances or modifier counts from it. ItemModifierRecord also turns a level into a value,
 * RarityToAttributeRecord lists its modifier counts by tier, and ItemStarUpgradeBlueprint adds
 * lookups of its own. BonusStatRecord is not a table row: it holds the state of one modifier on
 * its owner.
 */
#pragma once
// Tables of item upgrades (level, star, rarity), random modifiers and their rerolls, and salvage.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

struct ItemModifierRecord {
    // Both ends are valid levels, so there are six values, Level0 to Level5. A higher MaxLevel
    // needs another field and another entry in GetLevelValue, or the index runs past the array.
    static constexpr int MinLevel = 0, MaxLevel = 5;

    std::string Id, Name, Icon, Description, StatName;
    // The type is qualified because the member has the same name and hides it in this struct.
    Blueprints::TargetType TargetType = Blueprints::TargetType::Character;
    std::string TargetId;
    bool IsMultiply = false; // a percentage, not an amount
    bool IsAscendBonus = false;
    float PowerMultiply = 0;
    float Level0 = 0, Level1 = 0, Level2 = 0, Level3 = 0, Level4 = 0, Level5 = 0;
    REFLECT(ItemModifierRecord, Id, Name, Icon, Description, StatName, TargetType, TargetId, IsMultiply, IsAscendBonus,
            PowerMultiply, Level0, Level1, Level2, Level3, Level4, Level5)

    static int ClampLevel(int level) { return std::clamp(level, MinLevel, MaxLevel); }
    // Levels out of range take the nearest end: -1 gives Level0 and 7 gives Level5. The values are
    // read as stored, with nothing computed between levels.
    float GetLevelValue(int level) const {
        return std::array{Level0, Level1, Level2, Level3, Level4, Level5}[ClampLevel(level)];
    }
};
BLUEPRINT(ItemModifierBlueprint, "ItemModifier", std::string, ItemModifierRecord)

// Modifier of a hero or an item. Saved with its owner.
struct BonusStatRecord {
    std::string Id;
    int Level = 0;
    int PoolLevel = 0; // tier of the pool it was drawn from
    Blueprints::TargetType TargetType = Blueprints::TargetType::Character;
    std::string TargetId;
    // Created at run time by a synergy; has no row in the table "ItemModifier".
    bool IsDynamicBonus = false;
    // These take the place of a table row when IsDynamicBonus is set: the stat, its value and
    // whether that is a percentage.
    std::string DynamicStatId;
    float DynamicValue = 0;
    bool IsDynamicPercent = false;
    REFLECT(BonusStatRecord, Id, Level, PoolLevel, TargetType, TargetId, IsDynamicBonus, DynamicStatId, DynamicValue,
            IsDynamicPercent)
};

struct RarityToAttributeRecord {
    Game::Rarity Rarity = Game::Rarity::None;
    std::string Name, Color, HexColorCode;
    float MainStatsModifier = 0, SubStatsModifier = 0;
    int AdditionalStatsCount = 0;                                   // sub-stats of an item of this rarity
    int Mod1Count = 0, Mod2Count = 0, Mod3Count = 0, Mod4Count = 0; // random modifiers of each tier
    float PowerModifier = 0;
    std::string AssetItemBgPath, GachaAssetItemBgPath;
    REFLECT(RarityToAttributeRecord, Rarity, Name, Color, HexColorCode, MainStatsModifier, SubStatsModifier,
            AdditionalStatsCount, Mod1Count, Mod2Count, Mod3Count, Mod4Count, PowerModifier, AssetItemBgPath,
            GachaAssetItemBgPath)

    OrderedMap<int, int> GetModifierToValueCount() const {
        // Tiers with a count of 0 stay in the map, so callers find all four keys. Mod1Count 2 and
        // Mod3Count 1 give 1:2, 2:0, 3:1, 4:0.
        return {{1, Mod1Count}, {2, Mod2Count}, {3, Mod3Count}, {4, Mod4Count}};
    }
};
BLUEPRINT(RarityToAttributeBlueprint, "RarityToAttribute", Rarity, RarityToAttributeRecord)

struct LevelToAttributeRecord {
    int Level = 0;
    float BaseMainStatModifier = 0, BaseSubStatModifier = 0, MainStatModifier = 0, SubStatModifier = 0;
    std::vector<RequirementsRecord> requirementsRecords; // to reach this level
    REFLECT(LevelToAttributeRecord, Level, BaseMainStatModifier, BaseSubStatModifier, MainStatModifier, SubStatModifier,
            requirementsRecords)
};
struct UpgradeTypeToAttributeRecord {
    std::string Type; // the UpgradeId of items
    // Same name, other content: these are the level rows, while requirementsRecords inside each of
    // them lists what that level demands.
    OrderedMap<int, LevelToAttributeRecord> requirementsRecords;
    REFLECT(UpgradeTypeToAttributeRecord, Type, requirementsRecords)
};
BLUEPRINT(ItemLevelToAttributeBlueprint, "ItemLevelToAttribute", std::string, UpgradeTypeToAttributeRecord)

struct ItemRarityUpgradeCostRecord {
    std::string CostAssetId, PaymentType;
    float ChancePerUnit = 0, MaxChanceFromThisCost = 0;
    REFLECT(ItemRarityUpgradeCostRecord, CostAssetId, PaymentType, ChancePerUnit, MaxChanceFromThisCost)
};
struct ItemRarityUpgradeRecord {
    Rarity CurrentRarity = Rarity::None, TargetRarity = Rarity::None;
    float MaxTotalChance = 0;
    std::vector<ItemRarityUpgradeCostRecord> CostRecords;
    REFLECT(ItemRarityUpgradeRecord, CurrentRarity, TargetRarity, MaxTotalChance, CostRecords)
};
BLUEPRINT(ItemRarityUpgradeBlueprint, "ItemRarityUpgrade", Rarity, ItemRarityUpgradeRecord)

struct ItemStarUpgradeRecord {
    int TargetStar = 0;
    std::vector<CostRecord> CostRecords;
    REFLECT(ItemStarUpgradeRecord, TargetStar, CostRecords)
};
// Written out instead of using BLUEPRINT because it has methods of its own. The key is the star to
// reach, not the current one.
class ItemStarUpgradeBlueprint : public GenericBlueprintReaderByRow<int, ItemStarUpgradeRecord> {
public:
    BLUEPRINT_TABLE(ItemStarUpgradeBlueprint, "ItemStarUpgrade")
    std::vector<CostRecord> GetUpgradeCost(int star) const; // empty: this star can't be bought
    int GetUpgradeCostItemCount(int star) const;            // items that the upgrade uses up
};

struct ItemSalvagePayoutRecord {
    Game::Rarity Rarity = Game::Rarity::None;
    int SalvageTime = 0;         // seconds
    float SalvageRefundRate = 0; // share of the upgrade costs that is refunded
    std::vector<PayoutRecord> Payouts;
    REFLECT(ItemSalvagePayoutRecord, Rarity, SalvageTime, SalvageRefundRate, Payouts)
};
BLUEPRINT(ItemSalvagePayoutBlueprint, "ItemSalvagePayout", Rarity, ItemSalvagePayoutRecord)

struct ModifierPoolTable {
    int ModifierTier = 0;
    std::vector<std::string> ModifierPoolIds; // one is drawn at random
    REFLECT(ModifierPoolTable, ModifierTier, ModifierPoolIds)
};
struct ItemTypePoolRecord {
    Blueprints::ItemType ItemType = Blueprints::ItemType::Weapon;
    // Keyed by tier, like the result of GetModifierToValueCount, which says how many modifiers a
    // tier gets.
    OrderedMap<int, ModifierPoolTable> TierToModifierPools;
    std::string SubStatPoolId;
    REFLECT(ItemTypePoolRecord, ItemType, TierToModifierPools, SubStatPoolId)
};
BLUEPRINT(ItemTypeToPoolsBlueprint, "ItemTypeToPools", Blueprints::ItemType, ItemTypePoolRecord)

struct RerollCostRecord {
    int ModifierLockNum = 0; // locked modifiers, which the reroll keeps
    std::vector<CostRecord> CostRecords;
    REFLECT(RerollCostRecord, ModifierLockNum, CostRecords)
};
struct RerollTypeRecord {
    std::string Type;
    // A list, not a map: find the entry by its ModifierLockNum, as its position need not equal the
    // number of locks.
    std::vector<RerollCostRecord> CostRecords;
    REFLECT(RerollTypeRecord, Type, CostRecords)
};
namespace StaticValue::RerollType {
// Values for the Type of a reroll row. They are inline so that all files that include the header
// share one definition.
inline constexpr char Normal[] = "Normal", Premium[] = "Premium";
}
BLUEPRINT(RerollModifierCostBlueprint, "RerollCost", std::string, RerollTypeRecord)

} // namespace Game
