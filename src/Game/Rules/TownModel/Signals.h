#pragma once
// News of the town.

#include "Engine/Entities/Entity.h"
#include "Game/Rules/TownModel/Types.h"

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
struct SetMinerCoolDownSignal { // ore has been mined, and begins to grow again
    std::string MinerId;        // the place's id
};
struct WorkersPaidSignal { // they went on by themselves while he was away, and have spent and brought this
    std::vector<CostRecord> Costs;
    std::vector<PayoutRecord> Payouts;
};
struct AnimateBuildingSignal { // the buildings of that kind have begun to work, or to rest
    ResourceBuildingType Type = ResourceBuildingType::Unknown;
};

} // namespace Game
