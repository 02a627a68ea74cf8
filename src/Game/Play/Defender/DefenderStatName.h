#pragma once
// The numbers of an idea reach the world as stats of whoever gets it, where the abilities read them: "MillSacksCooldown".
// Those of plain bonuses are shared by all ideas: "DefenderDamageBonus".

#include "Game/Data/Blueprints/Modes.h"

namespace Game::DefenderStatName {

inline constexpr char GlobalPrefix[] = "Defender";
using Stats = std::vector<std::pair<Name, float>>;

// What one level of an idea says.
Stats GetAbilityStats(const AbilityDefenderRecord& idea, const DefenderAbilityLevelRecord& level);
// All that any idea may ever say, with the values that change nothing.
Stats GetAllStats(const AbilityDefenderBlueprint& ideas);

} // namespace Game::DefenderStatName
