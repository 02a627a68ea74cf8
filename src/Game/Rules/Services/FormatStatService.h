#pragma once
// Formats stat values for the screens of heroes, items and buildings.

#include "Engine/Base/Name.h"

namespace Game::FormatStatService {

// Rounds to two decimals, halves to even. Shares become percentages with `withPercentSymbol`.
float Normalization(float value, bool isPercentage, bool withPercentSymbol);
std::string NormalizationString(float value, bool isPercentage, bool withPercentSymbol);

// Whether the stat is a share.
bool WeaponStatIsPercentage(Name stat);
bool CharacterStatIsPercentage(Name stat);
bool IsBuildingBonusPercentage(std::string_view bonus);

} // namespace Game::FormatStatService
