#pragma once
// Part of the table check: compares the rooms, portals and spawn points named in the table "DungeonRoom" with the scenes of
// dungeons. A typo would leave the hero in an empty room, or without a way out.

#include "Engine/Base/Ordered.h"

namespace Game {

using DungeonMistake = std::function<void(int row, std::string_view column, const std::string& what)>;

// `table` is the CSV text of "DungeonRoom"; `scenes` are the addresses of all dungeon scenes.
void CheckDungeonRooms(std::string_view table, const OrderedSet<std::string>& scenes, const DungeonMistake& tell);

} // namespace Game
