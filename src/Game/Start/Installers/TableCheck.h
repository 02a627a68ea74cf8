#pragma once
// Consistency check of all design tables: unknown ids, ability effects that a timeline names but its level lacks, gaps
// in levels, units that cannot die, dungeon rooms that no scene has. Runs with the tests, and at the start of
// development builds:
//
//     Table "Enemy", row 5, column AbilityName: "WolfKiss" is not in the table "Ability"
//
// Ability cells can be checked only after all modules have registered their converters. A new column with ids of
// another table gets a line in TableCheck.cpp.

#include "Engine/Base/Ordered.h"
#include "Engine/Inject/Container.h"

namespace Game {

using TableTexts = OrderedMap<std::string, std::string>; // CSV by table name
TableTexts ReadTableTexts(Container& container);         // tables of all readers, and the localised texts

// One line for each mistake: table, row, column, and what is wrong.
std::vector<std::string> CheckTables(const TableTexts& tables);

// Logs all mistakes of the tables in use, published ones included, at the start of development builds.
void LogTableCheck(Container& container);

} // namespace Game
