#pragma once
// Signals of the town.

#include "Engine/Entities/Entity.h"
#include "Game/Rules/TownModel/Types.h"

namespace Game {

struct UpdateBuildingSlotEntitySignal { // a building slot has to be displayed anew
    std::string TownId;
    int Index = 0;
};
struct BuildingVFXSignal {
    std::string Action; // "Finish" or "Destroy"
    std::string TownId;
    int Index = 0;
};
struct TownChangeSignal { // the town centre was upgraded
    int Level = 0;
};
struct SetMinerCoolDownSignal { // ore was mined; its cooldown starts
    std::string MinerId;        // id of the POI
};
struct WorkersPaidSignal { // offline production of workers: what it cost and yielded
    std::vector<CostRecord> Costs;
    std::vector<PayoutRecord> Payouts;
};
struct AnimateBuildingSignal { // the buildings of a type have started or stopped working
    ResourceBuildingType Type = ResourceBuildingType::Unknown;
};

} // namespace Game
