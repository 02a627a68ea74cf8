#pragma once
// How the numbers of stats are written on the screens of heroes, items and buildings.

#include "Engine/Base/Name.h"

namespace Game::FormatStatService {

// Two digits behind the point, halves to the even one. Shares become percent when a sign for it is wanted.
float Normalization(float value, bool isPercentage, bool withPercentSymbol);
std::string NormalizationString(float value, bool isPercentage, bool withPercentSymbol);

// Which stats are shares.
bool WeaponStatIsPercentage(Name stat);
bool CharacterStatIsPercentage(Name stat);
bool IsBuildingBonusPercentage(std::string_view bonus);

} // namespace Game::FormatStatService
