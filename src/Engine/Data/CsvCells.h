#pragma once
// For CsvRecords.cpp: the way of reading cells is looked up once for each column.

#include "Engine/Data/CsvRecords.h"

namespace Engine {

using CellReader = bool (*)(const TypeInfo& type, void* value, std::string_view cell);

CellReader CellReaderOf(const TypeInfo& type);
bool HasCellConverter(TypeKey type);

} // namespace Engine
