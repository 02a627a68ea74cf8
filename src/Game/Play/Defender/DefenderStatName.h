#pragma once
// Names of the stats through which a Defender ability passes its values to its target: "MillSacksCooldown". Plain bonuses
// share theirs: "DefenderDamageBonus".

#include "Game/Data/Blueprints/Modes.h"

namespace Game::DefenderStatName {

inline constexpr char GlobalPrefix[] = "Defender";
using Stats = std::vector<std::pair<Name, float>>;

// Stats that one level of an ability sets.
Stats GetAbilityStats(const AbilityDefenderRecord& idea, const DefenderAbilityLevelRecord& level);
// The stats of all abilities, with neutral values.
Stats GetAllStats(const AbilityDefenderBlueprint& ideas);

} // namespace Game::DefenderStatName
