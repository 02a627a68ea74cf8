#pragma once
// Reads design tables (CSV) into records, by their REFLECT lists.
//
//     OrderedMap<std::string, WeaponRecord> weapons;
//     std::vector<std::string> errors = ReadRecords(text, "Weapon", weapons);
//
// The header row names the members, in any order. A row with a key begins a record. That row, and the following rows
// with an empty key cell, are then passed to the record's nested tables (lists and maps of records), each with a key
// column of its own, to any depth. A record inside a record is read from the same row. The key column is the record's
// `CsvKey`, else the one named by the table, else the record's first plain member.
//
// An invalid cell is reported and leaves the member's default; the rest of the table is read.
// Formats of cells: lists "a,b"; maps "a:1,b:2"; pairs "a:b"; vectors "9,8"; colours "#RRGGBB"; enums by name; dates.
// An empty cell is 0, false, an empty text or list.

#include "Engine/Base/Reflect.h"

namespace Engine {

// Replaces the content of a list or map of records. Returns the errors, each with table, row, column and cell.
std::vector<std::string> ReadRecords(std::string_view csv, std::string_view table, const TypeInfo& container,
                                     void* into, std::string_view keyColumn = {});
template<class Container> std::vector<std::string> ReadRecords(std::string_view csv, std::string_view table,
                                                               Container& into, std::string_view keyColumn = {}) {
    return ReadRecords(csv, table, TypeOf<Container>(), &into, keyColumn);
}

// Reads a table of names and values into the members of one object. Unknown names are ignored.
std::vector<std::string> ReadNamedValues(std::string_view csv, std::string_view table, const TypeInfo& type,
                                         void* object);
template<class T> std::vector<std::string> ReadNamedValues(std::string_view csv, std::string_view table, T& object) {
    return ReadNamedValues(csv, table, TypeOf<T>(), &object);
}

// Parses one cell by type; false if the text is invalid.
bool ReadCell(const TypeInfo& type, void* value, std::string_view cell);

// Replaces the parser for cells of one type; an empty function restores the built-in one.
using CellConverter = std::function<bool(void* value, std::string_view cell)>;
void SetCellConverter(TypeKey type, CellConverter converter);
template<class T> void SetCellConverter(std::function<std::optional<T>(std::string_view cell)> read) {
    if (!read) return SetCellConverter(KeyOf<T>(), nullptr);
    SetCellConverter(KeyOf<T>(), [read = std::move(read)](void* value, std::string_view cell) {
        std::optional<T> result = read(cell);
        if (result) *static_cast<T*>(value) = std::move(*result);
        return result.has_value();
    });
}

} // namespace Engine
