#pragma once
// News of the town.

#include "Engine/Entities/Entity.h"
#include "Game/WayfarWorld/BaseBuilding/Model/Types.h"

namespace Game {

struct UpdateBuildingSlotEntitySignal { // a plot looks different now
    std::string TownId;
    int Index = 0;
};
struct BuildingVFXSignal {
    std::string Action; // "Finish" or "Destroy"
    std::string TownId;
    int Index = 0;
};
struct TownChangeSignal { // its centre has grown
    int Level = 0;
};
struct AnimateBuildingSignal { // the buildings of that kind have begun to work, or to rest
    ResourceBuildingType Type = ResourceBuildingType::Unknown;
};

} // namespace Game
