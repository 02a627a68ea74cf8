/*
 * Applies BLUEPRINT_READER to the level progress and feature tables.
 */
#include "Game/Data/Blueprints/Progression.h"

namespace Game {

BLUEPRINT_READER(PlayerLevelProgressionBlueprint)
BLUEPRINT_READER(FeatureBlueprint)

} // namespace Game
