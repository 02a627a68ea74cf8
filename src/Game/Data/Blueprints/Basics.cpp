/*
 * Turns the float columns of a reflected table row into stats keyed by column name; columns of
 * other types are left out.
 */
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

StatDictionary StatsOf(const TypeInfo& type, const void* row) {
    StatDictionary stats;
    for (const FieldInfo& field : type.Fields) {
        const TypeInfo& column = field.Type();
        if (column.Shape != Shape::Float) continue;
        float value = static_cast<float>(column.GetFloat(field.In(row)));
        if (field.Name == "MaxHealth") stats["Health"] = value;
        stats[field.Name] = value;
    }
    return stats;
}

} // namespace Game
