#include "Foundation/REDIzar/Converters.h"

#include "Engine/Data/JsonObjects.h"
#include "Foundation/REDIzar/AbilityRecords.h"

namespace Foundation {

ConverterList EntityConverter::ConvertJsonToComponentsData(std::string_view cell) {
    return cell.empty() ? ConverterList() : ReadJson<ConverterList>(cell);
}

std::vector<EntityData> EntityConverter::ConvertJsonToEntitiesData(std::string_view cell) {
    return cell.empty() ? std::vector<EntityData>() : ReadJson<std::vector<EntityData>>(cell);
}

const AbilityLevelRecord& AbilityRecord::GetLevelRecord(int level) const {
    if (level < 1 || level > static_cast<int>(LevelRecords.size())) throw Error("Ability {0} has no level {1}", Id, level);
    return LevelRecords[level - 1];
}

} // namespace Foundation
