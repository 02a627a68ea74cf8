/*
 * Sets up the readers of the item, stat, drop and shard tables.
 */
#include "Game/Data/Blueprints/Items.h"

namespace Game {

BLUEPRINT_READER(WeaponBlueprint)
BLUEPRINT_READER(EquipmentBlueprint)
BLUEPRINT_READER(StatBlueprint)
BLUEPRINT_READER(ItemDropBlueprint)
BLUEPRINT_READER(ItemCounterTypeToShardBlueprint)

} // namespace Game
