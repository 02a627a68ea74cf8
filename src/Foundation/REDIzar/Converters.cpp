/*
 * Turns JSON cells into converter and entity lists, and finds the record of an ability level. Both
 * conversions share ReadCell, which refuses nulls before it builds objects.
 */
#include "Foundation/REDIzar/Converters.h"

#include "Engine/Data/JsonObjects.h"
#include "Foundation/REDIzar/AbilityRecords.h"

namespace Foundation {

namespace {

// Rejects null entries in converter lists at any depth, so that loops need no check.
void RefuseNulls(const Json& json) {
    for (const Json& item : json.Items()) {
        if (item.IsNull()) throw Error("a list holds null");
        RefuseNulls(item);
    }
    // A member may itself be null; the error is for list entries.
    for (const JsonMember& member : json.Members()) RefuseNulls(member.Value);
}

template<class List> List ReadCell(std::string_view cell) {
    // An empty cell is valid and means an empty list.
    if (cell.empty()) return {};
    Json json = Json::Parse(cell, "JSON");
    RefuseNulls(json);
    return FromJson<List>(json, {.Strict = true, .RefuseUnknown = true});
}

} // namespace

ConverterList EntityConverter::ConvertJsonToComponentsData(std::string_view cell) {
    return ReadCell<ConverterList>(cell);
}

std::vector<EntityData> EntityConverter::ConvertJsonToEntitiesData(std::string_view cell) {
    return ReadCell<std::vector<EntityData>>(cell);
}

const AbilityLevelRecord& AbilityRecord::GetLevelRecord(int level) const {
    if (level < 1 || level > static_cast<int>(LevelRecords.size()))
        throw Error("Ability {0} has no level {1}", Id, level);
    // With three records, level 3 is at index 2; levels 0 and 4 have thrown above.
    return LevelRecords[level - 1];
}

} // namespace Foundation
