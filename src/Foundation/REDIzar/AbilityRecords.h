#pragma once
// Records of the table "Ability": the levels of each ability, and the effects of each level.

#include "Engine/Base/Ordered.h"
#include "Engine/Base/Reflect.h"

namespace Foundation {

enum class AbilityType { Active, Passive };
REFLECT_ENUM(AbilityType, Active, Passive)

// Relation of an effect's targets to its caster.
enum class TargetType { None, Opponent, Caster, Ally };
REFLECT_ENUM(TargetType, None, Opponent, Caster, Ally)

struct AbilityEffect {
    static constexpr std::string_view CsvKey = "EffectId";

    float EffectProbability = 0; // from 0 to 1
    std::string EffectId;
    std::vector<TargetType> AffectedTarget;
    std::string EffectData;                           // JSON: the entities that make up the effect
    bool IsEffectProbabilityBaseOnCasterStat = false; // use the caster's stat of that name as the probability
    std::string StatName;
    REFLECT(AbilityEffect, EffectProbability, EffectId, AffectedTarget, EffectData, IsEffectProbabilityBaseOnCasterStat,
            StatName)
};

struct AbilityLevelRecord {
    static constexpr std::string_view CsvKey = "LevelIndex";

    int LevelIndex = 0;
    float Cooldown = 0;                  // seconds
    OrderedMap<std::string, float> Cost; // subtracted from the caster's stats
    float MaxCastRange = 0, MinCastRange = 0;
    bool IsIgnoreCleanAndBlock = false;
    std::string AbilityActivateCondition; // JSON: components of the ability itself
    std::string AbilityTimeline;          // JSON: its triggers
    std::vector<AbilityEffect> AbilityEffectPool;
    std::string LevelDescription;
    REFLECT(AbilityLevelRecord, LevelIndex, Cooldown, Cost, MaxCastRange, MinCastRange, IsIgnoreCleanAndBlock,
            AbilityActivateCondition, AbilityTimeline, AbilityEffectPool, LevelDescription)
};

struct AbilityRecord {
    static constexpr std::string_view CsvKey = "Id";

    std::string Id, Name, Description;
    AbilityType Type = AbilityType::Active;
    std::string Icon;
    std::vector<AbilityLevelRecord> LevelRecords; // level n is the n-th
    REFLECT(AbilityRecord, Id, Name, Description, Type, Icon, LevelRecords)

    // Levels count from 1. Throws an Error for a level that doesn't exist.
    const AbilityLevelRecord& GetLevelRecord(int level) const;
};

} // namespace Foundation
