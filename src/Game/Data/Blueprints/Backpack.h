#pragma once
// Tables of the backpack: slot prices, inventory rules, collection bonuses, synergies.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

struct UpgradeSlotRecord {
    int Level = 0; // 1 for the first slot bought beyond the starting ones, 2 for the next …
    std::vector<CostRecord> Cost;
    REFLECT(UpgradeSlotRecord, Level, Cost)
};
BLUEPRINT(UpgradeBackpackBlueprint, "UpgradeBackpack", std::string, UpgradeSlotRecord)

struct ExpandSlotRecord {
    int Level = 0;
    int SlotCount = 0;
    std::vector<CostRecord> Cost;
    REFLECT(ExpandSlotRecord, Level, SlotCount, Cost)
};
BLUEPRINT(ExpandInventoryBlueprint, "ExpandInventory", int, ExpandSlotRecord)

// Abilities that an inventory rule grants while its condition holds.
struct InventoryRuleEffectRecord {
    std::string Effect;
    OrderedMap<std::string, int> AbilityIds; // with their levels
    REFLECT(InventoryRuleEffectRecord, Effect, AbilityIds)
};
struct InventoryRuleRecord {
    std::string Id, Description;
    std::string EffectTarget; // "self", "other" or both
    std::string TargetItemType;
    std::string Condition; // "filled_slot", "count_item" or "multi_position"
    std::string SubCondition, SubConditionNumber;
    OrderedMap<std::string, InventoryRuleEffectRecord> Effects;
    REFLECT(InventoryRuleRecord, Id, Description, EffectTarget, TargetItemType, Condition, SubCondition,
            SubConditionNumber, Effects)
};
BLUEPRINT(InventoryRuleBlueprint, "InventoryRule", std::string, InventoryRuleRecord)

// Bonuses for the number of item kinds in the collection. Rows are in descending order.
struct HomeCollectionRecord {
    std::string Id;
    int Level = 0;
    int OwnerItem = 0; // item kinds that this level requires
    OrderedMap<std::string, int> BonusIds;
    REFLECT(HomeCollectionRecord, Id, Level, OwnerItem, BonusIds)
};
BLUEPRINT(HomeCollectionBlueprint, "HomeCollection", std::string, HomeCollectionRecord)

enum class SyneryModifierType { AllStat, SpecificStat };
REFLECT_ENUM(SyneryModifierType, AllStat, SpecificStat)

// How many times a synergy's bonus is paid: the counted amount divided by `CalculateValue`.
struct SynergyCalculate {
    std::string CalculateType, CalculateId;
    int CalculateValue = 0;
    REFLECT(SynergyCalculate, CalculateType, CalculateId, CalculateValue)
};
struct SynergyAsset {
    SyneryModifierType ModifierType = SyneryModifierType::AllStat;
    std::string ModifierId;
    float ModifierValue = 0; // 0.1 is 10 %
    Blueprints::TargetType TargetType = Blueprints::TargetType::Character;
    std::string TargetId;
    REFLECT(SynergyAsset, ModifierType, ModifierId, ModifierValue, TargetType, TargetId)
};
struct SynergyLevel {
    int Level = 0;
    Rarity LevelRarity = Rarity::None;
    Game::SynergyCalculate SynergyCalculate;
    RequirementsRecord Requirement;
    SynergyAsset BonusSynergy;
    REFLECT(SynergyLevel, Level, LevelRarity, SynergyCalculate, Requirement, BonusSynergy)
};
struct SynergyRecord {
    std::string Id, Name, Description, Icon;
    int Priority = 0;
    std::vector<SynergyLevel> SynergyLevels;
    REFLECT(SynergyRecord, Id, Name, Description, Icon, Priority, SynergyLevels)

    // The level after this one, or the last one.
    const SynergyLevel& GetNextOrMaxLevel(int level) const;
    std::vector<int> GetRequirementValueLevels() const;
    std::vector<float> GetBonusValueLevels() const; // in percent
};
BLUEPRINT(SynergyBlueprint, "Synergy", std::string, SynergyRecord)

} // namespace Game
