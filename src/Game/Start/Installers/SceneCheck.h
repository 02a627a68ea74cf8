#pragma once
// Part of the table check: compares tables with the scenes that they name. A typo would leave the hero in an empty dungeon
// room or without a way out, and a spawner without anything to spawn.

#include "Engine/Base/Ordered.h"

namespace Game {

using DungeonMistake = std::function<void(int row, std::string_view column, const std::string& what)>;

// Rooms, portals and spawn points. `table` is the CSV text of "DungeonRoom"; `scenes` are the addresses of all dungeon
// scenes.
void CheckDungeonRooms(std::string_view table, const OrderedSet<std::string>& scenes, const DungeonMistake& tell);

// Names of the spawners in a region's scene that are missing in `known`, the ids of the table "POISpawner".
std::vector<std::string> FindUnknownSpawners(const std::string& scene, const OrderedSet<std::string>& known);

} // namespace Game
