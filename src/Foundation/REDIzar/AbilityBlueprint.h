#pragma once
#include "Foundation/REDIzar/AbilityRecords.h"
#include "Kit/DataManager/BlueprintReader.h"

namespace Foundation {

// All abilities of the game by their ids.
BLUEPRINT(AbilityBlueprint, "Ability", std::string, AbilityRecord)

} // namespace Foundation
