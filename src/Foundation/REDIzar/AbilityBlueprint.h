#pragma once
#include "Foundation/REDIzar/AbilityRecords.h"
#include "Kit/DataManager/BlueprintReader.h"

namespace Foundation {

// All abilities by id.
BLUEPRINT(AbilityBlueprint, "Ability", std::string, AbilityRecord)

} // namespace Foundation
