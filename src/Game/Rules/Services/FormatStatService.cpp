/*
 * Scales and rounds stat values for display, and keeps the lists of stats that count as shares.
 * Callers ask one of the list functions first and pass its answer on as `isPercentage`.
 */
#include "Game/Rules/Services/FormatStatService.h"

#include "Engine/Base/Math.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"

namespace Game::FormatStatService {

namespace {
bool IsOneOf(const auto& value, std::initializer_list<std::remove_cvref_t<decltype(value)>> names) {
    return std::ranges::find(names, value) != names.end();
}
} // namespace

float Normalization(float value, bool isPercentage, bool withPercentSymbol) {
    // Scaling needs both flags: 0.125 becomes 12.5 with them and 0.12 otherwise.
    const double shown = isPercentage && withPercentSymbol ? value * 100 : value;
    return static_cast<float>(RoundHalfEven(shown, 2));
}

std::string NormalizationString(float value, bool isPercentage, bool withPercentSymbol) {
    // The sign depends on the same condition as the scaling above; change both together.
    return Format(isPercentage && withPercentSymbol ? "{0}%" : "{0}",
                  Normalization(value, isPercentage, withPercentSymbol));
}

bool WeaponStatIsPercentage(Name stat) {
    return IsOneOf(stat, {StatName::CriticalStrikeChance, StatName::CriticalStrikeDamage, StatName::LifeSteal});
}

bool CharacterStatIsPercentage(Name stat) {
    // A share added to the weapon list counts for characters too.
    return WeaponStatIsPercentage(stat) ||
           IsOneOf(stat, {StatName::Damage, StatName::AttackDamage, StatName::ShieldBonus, StatName::Armor,
                          StatName::Evasion, StatName::ExpGain});
}

bool IsBuildingBonusPercentage(std::string_view bonus) {
    return IsOneOf(bonus, {"increase_scrap", "generate_resource_increase_output", "generate_resource_decrease_input"});
}

} // namespace Game::FormatStatService
