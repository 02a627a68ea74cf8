#pragma once
// Design tables as records, by their field lists.
//
//     OrderedMap<std::string, WeaponRecord> weapons;
//     std::vector<std::string> errors = ReadRecords(text, "Weapon", weapons);
//
// The header row names members; columns come in any order. A row whose key cell is filled begins a record. That row,
// and the rows below it with an empty key cell, are then offered to the record's sub-tables (lists and maps of
// records), each with a key column of its own, to any depth. A record inside a record is read from the same row. The
// key column is the record's `CsvKey`, else the one that the table names, else the record's first plain member.
//
// A bad cell names itself and keeps the member's empty value; the rest of the table is read.
// Cells: lists "a,b"; maps "a:1,b:2"; pairs "a:b"; vectors "9,8"; colours "#RRGGBB"; enums by name; dates. An empty
// cell is 0, false, no text, no elements.

#include "Engine/Base/Reflect.h"

namespace Engine {

// Fills a list or a map of records; what was in it is dropped. Gives the errors, each with table, row, column and cell.
std::vector<std::string> ReadRecords(std::string_view csv, std::string_view table, const TypeInfo& container,
                                     void* into, std::string_view keyColumn = {});
template<class Container> std::vector<std::string> ReadRecords(std::string_view csv, std::string_view table,
                                                               Container& into, std::string_view keyColumn = {}) {
    return ReadRecords(csv, table, TypeOf<Container>(), &into, keyColumn);
}

// A table of names and values sets the members of one object. Rows that name no member are ignored.
std::vector<std::string> ReadNamedValues(std::string_view csv, std::string_view table, const TypeInfo& type,
                                         void* object);
template<class T> std::vector<std::string> ReadNamedValues(std::string_view csv, std::string_view table, T& object) {
    return ReadNamedValues(csv, table, TypeOf<T>(), &object);
}

// One cell by the type of its member; false when the text does not fit.
bool ReadCell(const TypeInfo& type, void* value, std::string_view cell);

// Replaces the way in which cells of one type are read; an empty function brings the built-in way back.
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
