#pragma once
// Tables of the game modes: Defender, Tower, Expedition, and the levels and themes that they share.

#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// ---- Defender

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
    std::string DefendObjectView; // empty: nothing to defend, and the hero keeps its own stats
    float DefendObjectRadius = 0, DefendRange = 0;
    Vector2 DefendRangeOffset;
    OrderedMap<std::string, DefenderStageRecord> Stages; // by stage number, as text
    REFLECT(DefenderRecord, DefenderId, DungeonSceneId, DungeonRoomBlueprintId, RangeSpawnOverride, ExclusionRange,
            DefendObjectHealth, DefendObjectView, DefendObjectRadius, DefendRange, DefendRangeOffset, Stages)
};
BLUEPRINT(DefenderBlueprint, "Defender", std::string, DefenderRecord)

enum class DefenderAbilityTarget { AllWeapon, Character, ProjectileWeapon, FullMap };
REFLECT_ENUM(DefenderAbilityTarget, AllWeapon, Character, ProjectileWeapon, FullMap)
enum class DefenderAbilityType { Stats, Chance, Effect, ActiveSkill };
REFLECT_ENUM(DefenderAbilityType, Stats, Chance, Effect, ActiveSkill)

// Who gets an ability that is chosen in a Defender run.
enum class DefenderAbilityApplyTarget { Hero, DefendObject };
constexpr DefenderAbilityApplyTarget ToApplyTarget(DefenderAbilityTarget target) {
    bool object = target == DefenderAbilityTarget::Character || target == DefenderAbilityTarget::FullMap;
    return object ? DefenderAbilityApplyTarget::DefendObject : DefenderAbilityApplyTarget::Hero;
}

struct DefenderAbilityLevelRecord {
    Game::Rarity Rarity = Game::Rarity::None;
    int Level = 0;
    bool IsMultiple = false; // StatMagnitude is a factor, not an amount
    float StatMagnitude = 0;
    float AtkSpeedBonus = 0, AoeBonus = 0, RangeBonus = 0, DamageBonus = 0, CritChanceBonus = 0, CritDmgBonus = 0;
    float HealAmount = 0, Chance = 0, Duration = 0, Cooldown = 0, Range = 0, Damage = 0;
    float HpThreshold = 0; // active below this health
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
    // `Rarity::None` when there is no higher one.
    Rarity GetNextRarity(Rarity current) const;
    Rarity GetFirstRarity() const { return GetNextRarity(Rarity::None); }
};
BLUEPRINT(AbilityDefenderBlueprint, "AbilityDefender", std::string, AbilityDefenderRecord)

// ---- Tower

struct TowerFloorRecord {
    int Floor = 0;
    std::string DungeonRoomBlueprintId, RewardPoolId;
    std::string OverridePackageId; // offered for this floor in place of the usual package
    REFLECT(TowerFloorRecord, Floor, DungeonRoomBlueprintId, RewardPoolId, OverridePackageId)
};
struct TowerRecord {
    std::string TowerId, DungeonSceneId;
    OrderedMap<std::string, TowerFloorRecord> Floors; // by floor number, as text
    REFLECT(TowerRecord, TowerId, DungeonSceneId, Floors)
};
BLUEPRINT(TowerBlueprint, "Tower", std::string, TowerRecord)

// ---- Expedition

struct ExpeditionContentLevelRecord {
    int Level = 0;
    std::string RewardPoolId;
    int ModifierTier = 1;
    std::string DungeonRoomBlueprintId;
    bool IsRandomGate = false;
    int MaxModifierSlots = 0;
    Rarity StartTicketRarity = Rarity::Common;
    float ExpDeductionPercent = 0; // reduction of the experience from enemies
    REFLECT(ExpeditionContentLevelRecord, Level, RewardPoolId, ModifierTier, DungeonRoomBlueprintId, IsRandomGate,
            MaxModifierSlots, StartTicketRarity, ExpDeductionPercent)
};
struct ExpeditionContentRecord {
    std::string ContentId, DungeonSceneId;
    OrderedMap<std::string, ExpeditionContentLevelRecord> ContentLevel; // by level, as text

    int ClampLevel(int level) const { // to the levels of the table
        int highest = 1;
        for (const auto& [name, row] : ContentLevel) highest = std::max(highest, row.Level);
        return std::clamp(level, 1, highest);
    }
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

// Modifiers that the player accepts: harder enemies, more gold and experience.
struct ExpeditionModifierTierRecord {
    int Tier = 0;
    float Value = 0, GoldBonusPercent = 0, XpBonusPercent = 0;
    REFLECT(ExpeditionModifierTierRecord, Tier, Value, GoldBonusPercent, XpBonusPercent)
};
struct ExpeditionModifierRecord {
    std::string Id, Name, Icon, Description, StatName;
    bool IsMultiply = false;
    OrderedMap<std::string, ExpeditionModifierTierRecord> ModifierTier; // by tier, as text
    REFLECT(ExpeditionModifierRecord, Id, Name, Icon, Description, StatName, IsMultiply, ModifierTier)
};
BLUEPRINT(ExpeditionModifierBlueprint, "ExpeditionModifier", std::string, ExpeditionModifierRecord)

// ---- Levels and themes, for all modes

struct ModeLevelRecord {
    int Level = 0;
    float RequiredExp = 0; // experience that completes this level
    REFLECT(ModeLevelRecord, Level, RequiredExp)
};
struct ModeLevelModeRecord {
    std::string Id;
    bool Persistent = false; // kept for the next run
    float ExpOverride = 0;
    OrderedMap<std::string, ModeLevelRecord> Levels; // by level, as text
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

    bool ContainsTarget(std::string_view target) const; // ignores case
};
class ModeThemeBlueprint : public GenericBlueprintReaderByRow<std::string, ModeThemeRecord> {
public:
    BLUEPRINT_TABLE(ModeThemeBlueprint, "ModeTheme")
    const std::string* TryGetThemeId(std::string_view target) const; // null when it has none
};

} // namespace Game
