#pragma once
#include "Foundation/REDIzar/AbilityRecords.h"
#include "Kit/DataManager/BlueprintReader.h"

namespace Foundation {

// All abilities of the game by their ids.
class AbilityBlueprint : public GenericBlueprintReaderByRow<std::string, AbilityRecord> {
public:
    AbilityBlueprint() : GenericBlueprintReaderByRow("Ability") {}
};

} // namespace Foundation
