#pragma once
// Looks through all design tables for what a reader of one table cannot see: ids that nobody has, effects that are
// never made, levels with gaps, units that cannot die. Runs with the tests, and at the start of development builds:
//
//     Table "Enemy", row 5, column AbilityName: "WolfKiss" is not in the table "Ability"
//
// The words of the ability cells are known when the whole game is installed. A new column that names ids of another
// table gets a line in TableCheck.cpp.

#include "Engine/Base/Ordered.h"
#include "Engine/Inject/Container.h"

namespace Game {

struct TableCheck {
    std::vector<std::string> Mistakes; // table, row, column, and what is wrong
    std::vector<std::string> Waiting;  // ids and addresses of parts of the game that do not exist yet
};

using TableTexts = OrderedMap<std::string, std::string>; // CSV by the names of the tables
TableTexts ReadTableTexts(Container& container);         // of all readers, and the texts of the screens

TableCheck CheckTables(const TableTexts& tables);

// For the start of development builds.
void LogTableCheck(Container& container);

} // namespace Game
