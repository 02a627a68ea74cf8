#pragma once
// Internal header of CsvRecords.cpp: finds the parser of a column's type once instead of for each cell.

#include "Engine/Data/CsvRecords.h"

namespace Engine {

using CellReader = bool (*)(const TypeInfo& type, void* value, std::string_view cell);

CellReader CellReaderOf(const TypeInfo& type);
bool HasCellConverter(TypeKey type);

} // namespace Engine
