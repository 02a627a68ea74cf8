#pragma once
// The challenges beyond the open world: defending an object, climbing towers, expeditions with a map.

#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// ---- Defence

struct DefenderStageSpawnerRecord {
    std::string WaveSpawnerId;
    float WaveDelaySec = 0;
    REFLECT(DefenderStageSpawnerRecord, WaveSpawnerId, WaveDelaySec)
};
struct DefenderStageRecord {
    int Stage = 0;
    std::string StageRewardPoolId;
    float StartDelaySec = 0, HealthBonusPercent = 0, AbilityDamageBonusPercent = 0;
    OrderedMap<std::string, DefenderStageSpawnerRecord> Spawners;
    REFLECT(DefenderStageRecord, Stage, StageRewardPoolId, StartDelaySec, HealthBonusPercent, AbilityDamageBonusPercent,
            Spawners)
};
struct DefenderRecord {
    std::string DefenderId, DungeonSceneId, DungeonRoomBlueprintId;
    float RangeSpawnOverride = 0, ExclusionRange = 0;
    float DefendObjectHealth = 0;
    std::string DefendObjectView; // empty: there is none, and the hero fights with its own stats
    float DefendObjectRadius = 0, DefendRange = 0;
    Vector2 DefendRangeOffset;
    OrderedMap<std::string, DefenderStageRecord> Stages; // by the text of their numbers
    REFLECT(DefenderRecord, DefenderId, DungeonSceneId, DungeonRoomBlueprintId, RangeSpawnOverride, ExclusionRange,
            DefendObjectHealth, DefendObjectView, DefendObjectRadius, DefendRange, DefendRangeOffset, Stages)
};
BLUEPRINT(DefenderBlueprint, "Defender", std::string, DefenderRecord)

enum class DefenderAbilityTarget { AllWeapon, Character, ProjectileWeapon, FullMap };
REFLECT_ENUM(DefenderAbilityTarget, AllWeapon, Character, ProjectileWeapon, FullMap)
enum class DefenderAbilityType { Stats, Chance, Effect, ActiveSkill };
REFLECT_ENUM(DefenderAbilityType, Stats, Chance, Effect, ActiveSkill)

// Who gets an ability that is chosen during a defence.
enum class DefenderAbilityApplyTarget { Hero, DefendObject };
constexpr DefenderAbilityApplyTarget ToApplyTarget(DefenderAbilityTarget target) {
    bool object = target == DefenderAbilityTarget::Character || target == DefenderAbilityTarget::FullMap;
    return object ? DefenderAbilityApplyTarget::DefendObject : DefenderAbilityApplyTarget::Hero;
}

struct DefenderAbilityLevelRecord {
    Game::Rarity Rarity = Game::Rarity::None;
    int Level = 0;
    bool IsMultiple = false; // the magnitude multiplies
    float StatMagnitude = 0;
    float AtkSpeedBonus = 0, AoeBonus = 0, RangeBonus = 0, DamageBonus = 0, CritChanceBonus = 0, CritDmgBonus = 0;
    float HealAmount = 0, Chance = 0, Duration = 0, Cooldown = 0, Range = 0, Damage = 0;
    float HpThreshold = 0; // acts below this health
    REFLECT(DefenderAbilityLevelRecord, Rarity, Level, IsMultiple, StatMagnitude, AtkSpeedBonus, AoeBonus, RangeBonus,
            DamageBonus, CritChanceBonus, CritDmgBonus, HealAmount, Chance, Duration, Cooldown, Range, Damage,
            HpThreshold)
};
struct AbilityDefenderRecord {
    std::string Id; // of the ability
    DefenderAbilityTarget Target = DefenderAbilityTarget::AllWeapon;
    DefenderAbilityType Type = DefenderAbilityType::Stats;
    OrderedMap<Rarity, DefenderAbilityLevelRecord> LevelByRarity;
    REFLECT(AbilityDefenderRecord, Id, Target, Type, LevelByRarity)

    const DefenderAbilityLevelRecord* TryGetLevelRecord(Rarity rarity) const;
    // None when there is nothing rarer.
    Rarity GetNextRarity(Rarity current) const;
    Rarity GetFirstRarity() const { return GetNextRarity(Rarity::None); }
};
BLUEPRINT(AbilityDefenderBlueprint, "AbilityDefender", std::string, AbilityDefenderRecord)

// ---- Towers

struct TowerFloorRecord {
    int Floor = 0;
    std::string DungeonRoomBlueprintId, RewardPoolId;
    std::string OverridePackageId; // offered for this floor in place of the usual package
    REFLECT(TowerFloorRecord, Floor, DungeonRoomBlueprintId, RewardPoolId, OverridePackageId)
};
struct TowerRecord {
    std::string TowerId, DungeonSceneId;
    OrderedMap<std::string, TowerFloorRecord> Floors; // by the text of their numbers
    REFLECT(TowerRecord, TowerId, DungeonSceneId, Floors)
};
BLUEPRINT(TowerBlueprint, "Tower", std::string, TowerRecord)

// ---- Expeditions

struct ExpeditionContentLevelRecord {
    int Level = 0;
    std::string RewardPoolId;
    int ModifierTier = 1;
    std::string DungeonRoomBlueprintId;
    bool IsRandomGate = false;
    int MaxModifierSlots = 0;
    Rarity StartTicketRarity = Rarity::Common;
    float ExpDeductionPercent = 0; // taken at the entrance
    REFLECT(ExpeditionContentLevelRecord, Level, RewardPoolId, ModifierTier, DungeonRoomBlueprintId, IsRandomGate,
            MaxModifierSlots, StartTicketRarity, ExpDeductionPercent)
};
struct ExpeditionContentRecord {
    std::string ContentId, DungeonSceneId;
    OrderedMap<std::string, ExpeditionContentLevelRecord> ContentLevel; // by the text of their levels
    REFLECT(ExpeditionContentRecord, ContentId, DungeonSceneId, ContentLevel)
};
BLUEPRINT(ExpeditionContentBlueprint, "ExpeditionContent", std::string, ExpeditionContentRecord)

enum class TicketType { ExpeditionMap };
REFLECT_ENUM(TicketType, ExpeditionMap)

struct TicketRecord {
    std::string Id, Name, Description, Icon, ViewAssetPath;
    Game::TicketType TicketType = Game::TicketType::ExpeditionMap;
    int Size = 0;
    REFLECT(TicketRecord, Id, Name, Description, Icon, ViewAssetPath, TicketType, Size)
};
struct ExpeditionMapTicketRecord : TicketRecord {
    std::string ContentId, Thumbnail, Creature;
    REFLECT_DERIVED(ExpeditionMapTicketRecord, TicketRecord, ContentId, Thumbnail, Creature)
};
BLUEPRINT(ExpeditionMapTicketBlueprint, "ExpeditionMapTicket", std::string, ExpeditionMapTicketRecord)

// What the player takes upon himself for a richer expedition.
struct ExpeditionModifierTierRecord {
    int Tier = 0;
    float Value = 0, GoldBonusPercent = 0, XpBonusPercent = 0;
    REFLECT(ExpeditionModifierTierRecord, Tier, Value, GoldBonusPercent, XpBonusPercent)
};
struct ExpeditionModifierRecord {
    std::string Id, Name, Icon, Description, StatName;
    bool IsMultiply = false;
    OrderedMap<std::string, ExpeditionModifierTierRecord> ModifierTier; // by the text of their tiers
    REFLECT(ExpeditionModifierRecord, Id, Name, Icon, Description, StatName, IsMultiply, ModifierTier)
};
BLUEPRINT(ExpeditionModifierBlueprint, "ExpeditionModifier", std::string, ExpeditionModifierRecord)

// ---- Common to all modes

struct ModeLevelRecord {
    int Level = 0;
    float RequiredExp = 0; // of completing it
    REFLECT(ModeLevelRecord, Level, RequiredExp)
};
struct ModeLevelModeRecord {
    std::string Id;
    bool Persistent = false; // goes on in the next run
    float ExpOverride = 0;
    OrderedMap<std::string, ModeLevelRecord> Levels; // by the text of their numbers
    REFLECT(ModeLevelModeRecord, Id, Persistent, ExpOverride, Levels)
};
BLUEPRINT(ModeLevelBlueprint, "ModeLevel", std::string, ModeLevelModeRecord)

struct ModeThemeTargetRecord {
    std::string TargetId;
    REFLECT(ModeThemeTargetRecord, TargetId)
};
struct ModeThemeRecord {
    std::string Id;
    std::vector<ModeThemeTargetRecord> TargetIds;
    REFLECT(ModeThemeRecord, Id, TargetIds)

    bool ContainsTarget(std::string_view target) const; // in any case of letters
};
class ModeThemeBlueprint : public GenericBlueprintReaderByRow<std::string, ModeThemeRecord> {
public:
    BLUEPRINT_TABLE(ModeThemeBlueprint, "ModeTheme")
    const std::string* TryGetThemeId(std::string_view target) const; // null when it has none
};

} // namespace Game
