#pragma once
// Drop tables and loot pools: drop chance per rarity, weighted elements.

#include "Game/Data/Blueprints/Basics.h"

namespace Game {

enum class ModifierType { Addition, Override };
REFLECT_ENUM(ModifierType, Addition, Override)

struct DropRateTableOptionRecord {
    int Option = 0;                                            // applies from this player level (or level gap) on
    Game::ModifierType ModType = Game::ModifierType::Addition; // added to the base table, or replaces it
    bool IsOneTimeDrop = false;
    float DropRate = 0;
    int Common = 0, Rare = 0, Epic = 0, Legendary = 0, Mythic = 0; // weights
    std::vector<std::string> CommonPoolId, RarePoolId, EpicPoolId, LegendaryPoolId, MythicPoolId;
    std::vector<std::string> OnlyEnemyIds; // empty: all enemies
    REFLECT(DropRateTableOptionRecord, Option, ModType, IsOneTimeDrop, DropRate, Common, Rare, Epic, Legendary, Mythic,
            CommonPoolId, RarePoolId, EpicPoolId, LegendaryPoolId, MythicPoolId, OnlyEnemyIds)

    OrderedMap<Rarity, float> GetWeightByRarity() const;
    const std::vector<std::string>& GetPoolIdByRarity(Rarity rarity) const;
};
struct DropRateTableRecord {
    std::string Id;
    OrderedMap<int, DropRateTableOptionRecord> OptionToValue;
    REFLECT(DropRateTableRecord, Id, OptionToValue)
};
BLUEPRINT(ItemDropRateTableBlueprint, "ItemDropRateTable", std::string, DropRateTableRecord)

struct DropTableElement {
    std::string ElementId, AssetType; // type "Pool": another pool; type "None": nothing
    bool IsInteger = false;
    float MaxValue = 0, MinValue = 0;
    float Weight = 0; // below 0: always granted
    REFLECT(DropTableElement, ElementId, AssetType, IsInteger, MaxValue, MinValue, Weight)
};
struct DropPoolTables {
    std::string DropPoolId;
    int MinDropCount = 0, MaxDropCount = 0;
    bool ExcludeSelected = false; // no element is drawn twice in one sample
    std::vector<DropTableElement> DropPoolItems;
    REFLECT(DropPoolTables, DropPoolId, MinDropCount, MaxDropCount, ExcludeSelected, DropPoolItems)
};
BLUEPRINT(LootPoolTablesBlueprint, "LootPoolTables", std::string, DropPoolTables)

} // namespace Game
