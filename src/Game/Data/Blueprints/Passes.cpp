/*
 * Applies BLUEPRINT_READER to the season, elite pass and newbie event tables.
 */
#include "Game/Data/Blueprints/Passes.h"

namespace Game {

BLUEPRINT_READER(BattlePassMileStoneBlueprint)
BLUEPRINT_READER(ElitePassBlueprint)
BLUEPRINT_READER(NewbieEventBlueprint)

} // namespace Game
