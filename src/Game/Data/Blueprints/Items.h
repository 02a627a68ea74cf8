#pragma once
// Item tables: weapons, equipment, display of stats, look of drops.

#include "Game/Data/Blueprints/Basics.h"

namespace Game {

enum class SubCategory { Melee, Ranged, Aoe, SingleTarget, Duration, Summon, MultipleTarget, Dot };
REFLECT_ENUM(SubCategory, Melee, Ranged, Aoe, SingleTarget, Duration, Summon, MultipleTarget, Dot)

struct ItemRecord {
    std::string Id, Name, Description, Icon, ViewAssetPath;
    Blueprints::ItemType ItemType = Blueprints::ItemType::Weapon;
    std::string BonusPrefAddress; // view shown on its bonus cells
    int NumberOfSocket = 0;
    ItemRotation StarterRotation = ItemRotation::Up;
    std::vector<std::string> ClassRequirement;
    std::vector<int> Shape; // row by row, as large as Size: 1 cell of the item, 2 bonus cell, 0 empty
    Vector2 Size;           // columns and rows of Shape
    std::string UpgradeId;  // a row of "ItemLevelToAttribute"
    bool isAddressable = false;
    std::vector<std::string> InventoryAbilities; // triggered by inventory rules
    std::vector<Blueprints::AbilityRecord> Abilities;
    std::string MainStat;
    std::vector<SubCategory> SubCategories;
    std::string CounterType;
    Rarity StartItemRarity = Rarity::None;
    std::vector<std::string> Traits; // synergies that it counts for; the first is its primary one
    REFLECT(ItemRecord, Id, Name, Description, Icon, ViewAssetPath, ItemType, BonusPrefAddress, NumberOfSocket,
            StarterRotation, ClassRequirement, Shape, Size, UpgradeId, isAddressable, InventoryAbilities, Abilities,
            MainStat, SubCategories, CounterType, StartItemRarity, Traits)

    virtual ~ItemRecord() = default;
    virtual StatDictionary GetStatDictionary() const = 0;
};

enum class TargetNumType { Single, Multiple };
REFLECT_ENUM(TargetNumType, Single, Multiple)

struct WeaponAbilityRecord {
    std::string WeaponAbilityName;
    int WeaponAbilityLevel = 0;
    REFLECT(WeaponAbilityRecord, WeaponAbilityName, WeaponAbilityLevel)
};

struct WeaponRecord : ItemRecord {
    std::string WeaponViewAssetPath;
    std::vector<WeaponAbilityRecord> WeaponAbilities; // abilities that the weapon itself casts
    Game::TargetNumType TargetNumType = Game::TargetNumType::Single;
    int AbilityMultiplier = 0;
    float Force = 0, Area = 0, LifeTime = 0, Damage = 0, AttackSpeed = 0, AttackRange = 0, Range = 0;
    float CriticalStrikeChance = 0, CriticalStrikeDamage = 0, LifeSteal = 0, MovementSpeed = 0;
    float Projectile = 0, SkillDuration = 0, DamageOverTime = 0, DoubleDamageChance = 0;
    REFLECT_DERIVED(WeaponRecord, ItemRecord, WeaponViewAssetPath, WeaponAbilities, TargetNumType, AbilityMultiplier,
                    Force, Area, LifeTime, Damage, AttackSpeed, AttackRange, Range, CriticalStrikeChance,
                    CriticalStrikeDamage, LifeSteal, MovementSpeed, Projectile, SkillDuration, DamageOverTime,
                    DoubleDamageChance)

    StatDictionary GetStatDictionary() const override { return StatsOf(*this); }
};
BLUEPRINT(WeaponBlueprint, "Weapon", std::string, WeaponRecord)

struct EquipmentRecord : ItemRecord {
    float Value = 0; // of the main stat
    REFLECT_DERIVED(EquipmentRecord, ItemRecord, Value)

    StatDictionary GetStatDictionary() const override { return {{MainStat, Value}}; }
};
BLUEPRINT(EquipmentBlueprint, "Equipment", std::string, EquipmentRecord)

// How a stat is displayed, and its weight in power scores.
struct StatRecord {
    std::string Id;
    int Priority = 0;
    std::string Name, ShortName, Icon, Description, Color;
    bool IsPercentageStatWeapon = false, IsPercentageStatCharacter = false;
    float BasePowerMultiplier = 0, ImportantValue = 0; // both multiply the value
    bool IsHidden = false;
    REFLECT(StatRecord, Id, Priority, Name, ShortName, Icon, Description, Color, IsPercentageStatWeapon,
            IsPercentageStatCharacter, BasePowerMultiplier, ImportantValue, IsHidden)
};
BLUEPRINT(StatBlueprint, "Stats", std::string, StatRecord)

// Appearance of a drop on the ground. Everything that can drop needs a row.
struct ItemDropRecord {
    std::string Id, SpriteAddress;
    float SpriteScale = 0;
    std::string ViewAddress;
    int TeamId = 0;
    std::string AssetType;
    REFLECT(ItemDropRecord, Id, SpriteAddress, SpriteScale, ViewAddress, TeamId, AssetType)
};
BLUEPRINT(ItemDropBlueprint, "ItemDrop", std::string, ItemDropRecord)

// Shards that upgrade items of a counter type.
struct ItemCounterTypeToShardRecord {
    std::string Type, Shard;
    REFLECT(ItemCounterTypeToShardRecord, Type, Shard)
};
BLUEPRINT(ItemCounterTypeToShardBlueprint, "ItemCounterTypeToShard", std::string, ItemCounterTypeToShardRecord)

} // namespace Game
