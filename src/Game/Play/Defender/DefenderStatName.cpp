/*
 * Turns the numbers of an ability level into named stats by walking one table of fields.
 * GetAllStats gives the starting values and GetAbilityStats the values of one level. Both must
 * build names alike, which also requires each key of the blueprint to equal the Id of its ability.
 */
#include "Game/Play/Defender/DefenderStatName.h"

namespace Game::DefenderStatName {

namespace {
struct FloatField {
    std::string_view Name;
    float DefenderAbilityLevelRecord::*Value;
};
using Level = DefenderAbilityLevelRecord;
// Both functions loop over this table, so a new float field needs just one more row to get its
// stat and its starting value.
constexpr FloatField floatFields[] = {{"StatMagnitude", &Level::StatMagnitude},
                                      {"AtkSpeedBonus", &Level::AtkSpeedBonus},
                                      {"AoeBonus", &Level::AoeBonus},
                                      {"RangeBonus", &Level::RangeBonus},
                                      {"DamageBonus", &Level::DamageBonus},
                                      {"CritChanceBonus", &Level::CritChanceBonus},
                                      {"CritDmgBonus", &Level::CritDmgBonus},
                                      {"HealAmount", &Level::HealAmount},
                                      {"Chance", &Level::Chance},
                                      {"Duration", &Level::Duration},
                                      {"Cooldown", &Level::Cooldown},
                                      {"Range", &Level::Range},
                                      {"Damage", &Level::Damage},
                                      {"HpThreshold", &Level::HpThreshold}};
constexpr char Multiplier[] = "StatMagnitudeMul";
} // namespace

Stats GetAbilityStats(const AbilityDefenderRecord& idea, const DefenderAbilityLevelRecord& level) {
    // Abilities of type Stats share names, so their zero fields are left out. With IsMultiple, a
    // DamageBonus of 0.2 becomes 1.2 under "DefenderDamageBonus"; otherwise it stays 0.2.
    const bool isShared = idea.Type == DefenderAbilityType::Stats;
    Stats stats;
    for (const FloatField& field : floatFields) {
        const float value = level.*field.Value;
        if (!isShared)
            stats.emplace_back(Format("{0}{1}", idea.Id, field.Name), value);
        else if (value != 0)
            stats.emplace_back(Format("{0}{1}", GlobalPrefix, field.Name), level.IsMultiple ? 1 + value : value);
    }
    // Gives the magnitude as a factor too: 0.5 becomes 1.5.
    if (!isShared) stats.emplace_back(Format("{0}{1}", idea.Id, Multiplier), 1 + level.StatMagnitude);
    return stats;
}

Stats GetAllStats(const AbilityDefenderBlueprint& ideas) {
    Stats stats;
    bool hasShared = false; // shared stats take their initial value from the first such ability
    for (const auto& [id, idea] : ideas) {
        const bool isShared = idea.Type == DefenderAbilityType::Stats;
        // exchange returns the old flag, so the first shared ability passes and later ones are
        // skipped. For other types it isn't evaluated.
        if (isShared && std::exchange(hasShared, true)) continue;
        // The first rarity entry decides; without any, the stats count as added. The neutral value
        // is 1 for a factor and 0 for a sum.
        const bool multiplies =
            isShared && !idea.LevelByRarity.empty() && idea.LevelByRarity.begin()->second.IsMultiple;
        for (const FloatField& field : floatFields)
            stats.emplace_back(Format("{0}{1}", isShared ? GlobalPrefix : id, field.Name), multiplies ? 1.f : 0.f);
        if (!isShared) stats.emplace_back(Format("{0}{1}", id, Multiplier), 1);
    }
    return stats;
}

} // namespace Game::DefenderStatName
