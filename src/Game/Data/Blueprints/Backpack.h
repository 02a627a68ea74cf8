#pragma once
// The backpack and the storage around it: what more room costs, what neighbours and sets do for each other.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

struct UpgradeSlotRecord {
    int Level = 0; // the how-manieth slot beyond those at the start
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

// What an item in the backpack does to others by where it lies.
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

// What a collection of many kinds of items is good for. Rows go from the largest collection to the smallest.
struct HomeCollectionRecord {
    std::string Id;
    int Level = 0;
    int OwnerItem = 0; // kinds of items
    OrderedMap<std::string, int> BonusIds;
    REFLECT(HomeCollectionRecord, Id, Level, OwnerItem, BonusIds)
};
BLUEPRINT(HomeCollectionBlueprint, "HomeCollection", std::string, HomeCollectionRecord)

enum class SyneryModifierType { AllStat, SpecificStat };
REFLECT_ENUM(SyneryModifierType, AllStat, SpecificStat)

// How far a synergy has come: what is counted, divided by the value.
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

    // The level after this one; the last when there is none.
    const SynergyLevel& GetNextOrMaxLevel(int level) const;
    std::vector<int> GetRequirementValueLevels() const;
    std::vector<float> GetBonusValueLevels() const; // in percent
};
BLUEPRINT(SynergyBlueprint, "Synergy", std::string, SynergyRecord)

} // namespace Game
