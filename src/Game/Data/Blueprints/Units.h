#pragma once
// Tables of heroes (`Character`) and enemies: stats, abilities, growth per level, counter multipliers.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// ---- Common

struct UnitLevelRecord {
    int Level = 0;
    std::vector<Blueprints::AbilityRecord> Abilities;
    float Damage = 0, AttackSpeed = 0, Range = 0, CriticalStrikeChance = 0, CriticalStrikeDamage = 0, LifeSteal = 0;
    REFLECT(UnitLevelRecord, Level, Abilities, Damage, AttackSpeed, Range, CriticalStrikeChance, CriticalStrikeDamage,
            LifeSteal)
};

struct InitialInventoryRecord {
    Vector2 InventorySize;           // cells
    std::vector<int> InventoryShape; // a value for each cell
    std::vector<std::string> InventoryItems;
    REFLECT(InitialInventoryRecord, InventorySize, InventoryShape, InventoryItems)
};

struct BeingLevelRecord : UnitLevelRecord {
    float Regen = 0, Armor = 0, MovementSpeed = 0, RotateSpeed = 0, Detect = 0, MaxArmor = 0, MaxHealth = 0, Shield = 0;
    InitialInventoryRecord InitialInventory;
    REFLECT_DERIVED(BeingLevelRecord, UnitLevelRecord, Regen, Armor, MovementSpeed, RotateSpeed, Detect, MaxArmor,
                    MaxHealth, Shield, InitialInventory)
};

template<class LevelRecord> struct UnitRecord {
    std::string Id, Name, Description, Avatar, ModelAssetPath;
    float AgentRadius = 0;
    std::string AgentType;
    bool IgnoreUnitCollision = false;
    std::string LevelModType; // row of the level modifiers that it uses
    bool IsUsingCustomCollider = false;
    std::vector<LevelRecord> Levels; // level n is the n-th
    REFLECT(UnitRecord, Id, Name, Description, Avatar, ModelAssetPath, AgentRadius, AgentType, IgnoreUnitCollision,
            LevelModType, IsUsingCustomCollider, Levels)

    const LevelRecord* GetLevelRecordOrNull(int level) const {
        return level >= 1 && static_cast<size_t>(level) <= Levels.size() ? &Levels[level - 1] : nullptr;
    }
    bool IsAgentAutoRepath() const { return true; }
};

// Stat modifiers of a unit's level.
struct UnitLevelModRecord {
    int Level = 0;
    float Damage = 0, MaxHealth = 0, AttackSpeed = 0, MovementSpeed = 0, CriticalStrikeChance = 0;
    float CriticalStrikeDamage = 0, Armor = 0, MaxArmor = 0, Range = 0, LifeSteal = 0, Regen = 0;
    REFLECT(UnitLevelModRecord, Level, Damage, MaxHealth, AttackSpeed, MovementSpeed, CriticalStrikeChance,
            CriticalStrikeDamage, Armor, MaxArmor, Range, LifeSteal, Regen)
};

template<class LevelModRecord> struct UnitTypeToLevelModRecord {
    std::string UnitType;
    std::vector<LevelModRecord> LevelModRecords; // level n is the n-th
    REFLECT(UnitTypeToLevelModRecord, UnitType, LevelModRecords)

    // Levels above the last row use the last row.
    const LevelModRecord& GetLevelModRecord(int level) const {
        if (LevelModRecords.empty()) throw Error("The levels of {0} have no modifiers", UnitType);
        return LevelModRecords[std::clamp<int>(level, 1, static_cast<int>(LevelModRecords.size())) - 1];
    }
};

// ---- Heroes

struct CharacterLevelRecord : BeingLevelRecord {
    bool IsDropEquippedItem = false; // equipped items can be lost at death, too; read from the first level only
    float Evasion = 0, MaxEvasion = 0, ShieldBonus = 0, ExpGain = 0, Luck = 0, ExplodeEnemyChance = 0;
    REFLECT_DERIVED(CharacterLevelRecord, BeingLevelRecord, IsDropEquippedItem, Evasion, MaxEvasion, ShieldBonus,
                    ExpGain, Luck, ExplodeEnemyChance)

    StatDictionary GetStatDictionary() const { return StatsOf(*this); }
};

struct FavoriteStatRecord {
    std::string FavoriteStat;
    REFLECT(FavoriteStatRecord, FavoriteStat)
};
struct StartingItem {
    std::string StartItemId;
    int StartItemLevel = 0;
    int StartItemIndex = 0; // cell of the backpack
    ItemRotation StartItemRotation = ItemRotation::Up;
    REFLECT(StartingItem, StartItemId, StartItemLevel, StartItemIndex, StartItemRotation)
};
struct AscendBonus {
    int AscendLevel = 0;
    std::string AscendBonusType, AscendBonusId; // "ascend_bonus_modifier" and a row of "ItemModifier"
    float AscendBonusValue = 0;                 // level of that modifier
    REFLECT(AscendBonus, AscendLevel, AscendBonusType, AscendBonusId, AscendBonusValue)
};
struct PassiveBonus {
    int PassiveAcquireLevel = 0;
    std::string PassiveAbilityName;
    int PassiveAbilityLevel = 0;
    REFLECT(PassiveBonus, PassiveAcquireLevel, PassiveAbilityName, PassiveAbilityLevel)
};

struct CharacterRecord : UnitRecord<CharacterLevelRecord> {
    bool DisplayInHeroBuilding = false;
    std::string Class;
    std::vector<FavoriteStatRecord> FavoriteStats;
    std::vector<StartingItem> StartingItems;
    std::vector<AscendBonus> AscendBonuses;
    std::vector<PassiveBonus> PassiveBonuses;
    std::string UpgradeShardId;
    bool IsUnlockedFirstLevel = false;
    std::string HeroAvatar;
    float HeroAvatarScale = 0;
    Rarity HeroRarity = Rarity::None;
    REFLECT_DERIVED(CharacterRecord, UnitRecord<CharacterLevelRecord>, DisplayInHeroBuilding, Class, FavoriteStats,
                    StartingItems, AscendBonuses, PassiveBonuses, UpgradeShardId, IsUnlockedFirstLevel, HeroAvatar,
                    HeroAvatarScale, HeroRarity)

    bool IsAgentAutoRepath() const { return false; } // the player's input moves it
    bool IsAscendLevel(int level) const;
    int AscendedCount(int level) const;                   // ascensions up to this level
    const PassiveBonus* GetPassiveBonus(int level) const; // the bonus gained at exactly this level
    bool IsPassiveAcquireLevel(int level) const { return GetPassiveBonus(level) != nullptr; }
};

class CharacterBlueprint : public GenericBlueprintReaderByRow<std::string, CharacterRecord> {
public:
    BLUEPRINT_TABLE(CharacterBlueprint, "Character")

    // Heroes in the hero building. The two functions below wrap around at its ends.
    std::vector<std::string> GetAllHeroIds() const;
    std::string GetNextHeroId(std::string_view currentHeroId) const;
    std::string GetPreviousHeroId(std::string_view currentHeroId) const;
};

struct CharacterLevelModifierRecord : UnitLevelModRecord {
    float Evasion = 0, ShieldBonus = 0, ExpGain = 0, Luck = 0;
    std::vector<RequirementsRecord> Requirements; // to reach this level; "hero_shard" is the price in shards
    REFLECT_DERIVED(CharacterLevelModifierRecord, UnitLevelModRecord, Evasion, ShieldBonus, ExpGain, Luck, Requirements)

    StatDictionary GetStatDictionary() const { return StatsOf(*this); }
};

class CharacterLevelModifierBlueprint
    : public GenericBlueprintReaderByRow<std::string, UnitTypeToLevelModRecord<CharacterLevelModifierRecord>> {
public:
    BLUEPRINT_TABLE(CharacterLevelModifierBlueprint, "CharacterLevelModifier")

    // Price in shards of the next level that costs any, counted from `level`; 0 when there is none.
    int GetNextHeroShardRequire(const std::string& levelModType, int level) const;
    int GetMaxLevel(const std::string& levelModType) const;
    bool IsReachMaxLevel(const std::string& levelModType, int level) const {
        return level == GetMaxLevel(levelModType);
    }
};

// ---- Enemies

struct EnemyLevelRecord : BeingLevelRecord {
    float OutRangeThreshold = 0;   // seconds without seeing its target until it gives up
    float RePositionThreshold = 0; // seconds of idleness until it strolls on
    float EnemyWeight = 0, ExpDrop = 0, GoldDrop = 0, Effectiveness = 0, GoldDropRate = 0;
    float SpawnScale = 0;
    REFLECT_DERIVED(EnemyLevelRecord, BeingLevelRecord, OutRangeThreshold, RePositionThreshold, EnemyWeight, ExpDrop,
                    GoldDrop, Effectiveness, GoldDropRate, SpawnScale)

    StatDictionary GetStatDictionary() const;
};

struct EnemyRecord : UnitRecord<EnemyLevelRecord> {
    bool IsBoss = false;
    bool IsUseQueueAbility = false; // picks its abilities in turn, by weight
    std::string EnemyType;          // a row of the table "EnemyType"
    std::string WeakPoint;
    bool HasWeakPoint = false;
    bool UntargetableUntilTransform = false;
    int RangeDropStarLevel = 0, MaxDropStarLevel = 0; // levels that its loot may be below its own, and the highest
    REFLECT_DERIVED(EnemyRecord, UnitRecord<EnemyLevelRecord>, IsBoss, IsUseQueueAbility, EnemyType, WeakPoint,
                    HasWeakPoint, UntargetableUntilTransform, RangeDropStarLevel, MaxDropStarLevel)
};
BLUEPRINT(EnemyBlueprint, "Enemy", std::string, EnemyRecord)

struct EnemyLevelModRecord : UnitLevelModRecord {
    float ExpDrop = 0, GoldDrop = 0;
    std::string MonsterModifierPoolId; // pool of monster modifiers for enemies of this level
    REFLECT_DERIVED(EnemyLevelModRecord, UnitLevelModRecord, ExpDrop, GoldDrop, MonsterModifierPoolId)

    StatDictionary GetStatDictionary() const { return StatsOf(*this); }
};
BLUEPRINT(EnemyLevelModifierBlueprint, "EnemyLevelModifier", std::string, UnitTypeToLevelModRecord<EnemyLevelModRecord>)

// Damage multiplier for the gap between the levels of an enemy and the hero.
struct EnemyLevelPowerRecord {
    std::string Id;
    Vector2 LevelGapRange; // enemy minus hero, both ends included
    float Multiplier = 0;
    REFLECT(EnemyLevelPowerRecord, Id, LevelGapRange, Multiplier)
};
class EnemyLevelPowerBlueprint : public GenericBlueprintReaderByRow<std::string, EnemyLevelPowerRecord> {
public:
    BLUEPRINT_TABLE(EnemyLevelPowerBlueprint, "EnemyLevelPower")
    float GetBonusMultiplier(int levelGap) const; // 0 when no row covers the gap
};

struct EnemyTypeRecord {
    std::string EnemyType, HitSoundEffect;
    REFLECT(EnemyTypeRecord, EnemyType, HitSoundEffect)
};
BLUEPRINT(EnemyTypeBlueprint, "EnemyType", std::string, EnemyTypeRecord)

// Damage multiplier of a weapon's counter type against an enemy type.
struct Counter {
    std::string EnemyType;
    float Multiplier = 0;
    REFLECT(Counter, EnemyType, Multiplier)
};
struct CounterTableRecord {
    std::string CounterType;
    std::vector<Counter> Counters;
    REFLECT(CounterTableRecord, CounterType, Counters)
};
class CounterTableBlueprint : public GenericBlueprintReaderByRow<std::string, CounterTableRecord> {
public:
    BLUEPRINT_TABLE(CounterTableBlueprint, "CounterTable")
    std::vector<std::string> GetAllCounterTypes() const;
};

// Parameters of the monster modifiers (barrier, retaliation, reflection, undying).
struct MonsterModifierAbilityStatLevelRecord {
    int Level = 0;
    float BarrierRadius = 0, BarrierDuration = 0;
    float RetaliateCooldown = 0, RetaliateDamageMultiplier = 0, RetaliateProjectileSpeed = 0;
    float RetaliateProjectileLifeTime = 0;
    CounterType ReflectCounterType = CounterType::Slash; // only damage of this type is reflected
    float ReflectDamageMultiplier = 0;
    float UndyingDuration = 0, UndyingDamageMultiplier = 0, UndyingAttackSpeedMultiplier = 0;
    float UndyingMovementSpeedMultiplier = 0;
    REFLECT(MonsterModifierAbilityStatLevelRecord, Level, BarrierRadius, BarrierDuration, RetaliateCooldown,
            RetaliateDamageMultiplier, RetaliateProjectileSpeed, RetaliateProjectileLifeTime, ReflectCounterType,
            ReflectDamageMultiplier, UndyingDuration, UndyingDamageMultiplier, UndyingAttackSpeedMultiplier,
            UndyingMovementSpeedMultiplier)

    StatDictionary GetStatDictionary() const;
};
struct MonsterModifierAbilityStatRecord {
    std::string Id;
    OrderedMap<int, MonsterModifierAbilityStatLevelRecord> Levels;
    REFLECT(MonsterModifierAbilityStatRecord, Id, Levels)

    const MonsterModifierAbilityStatLevelRecord* TryGetLevelRecord(int level) const;
};
BLUEPRINT(MonsterModifierAbilityStatBlueprint, "MonsterModifierAbilityStat", std::string,
          MonsterModifierAbilityStatRecord)

} // namespace Game
