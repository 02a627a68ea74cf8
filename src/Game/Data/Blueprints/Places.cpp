/*
 * Applies BLUEPRINT_READER to the tables of regions, dungeons, rooms, spawners and points of
 * interest.
 */
#include "Game/Data/Blueprints/Places.h"

namespace Game {

BLUEPRINT_READER(RegionBlueprint)
BLUEPRINT_READER(DungeonBlueprint)
BLUEPRINT_READER(DungeonRoomBlueprint)
BLUEPRINT_READER(POISpawnerBlueprint)
BLUEPRINT_READER(WaveSpawnerBlueprint)
BLUEPRINT_READER(MapEventPoiBlueprint)

} // namespace Game
