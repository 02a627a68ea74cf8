#pragma once
// Where the town stands. A region's scene says it:
//
//     1 position=0,0,10  TownAuthoring Region=1 Radius=11      # its name is a row of the table "Town"
//     plot_0 position=0,0,16.7  BuildingSlotAuthoring townId=1 index=0
//
// What stands on a plot and what can be done there follows from the saved town.

#include "Engine/Base/Math.h"
#include "Engine/Inject/Container.h"
#include "Engine/Scene/Component.h"
#include "Game/World/View/CameraController.h"

namespace Game {

struct TownAuthoring : Component {
    int Region = 0;
    float Radius = 11; // metres; inside the hero is in town
    REFLECT(TownAuthoring, Region, Radius)
};
struct BuildingSlotAuthoring : Component {
    std::string townId;
    int index = 0;
    // What the camera does when its sign is touched
    std::string state = StaticValue::CameraController::StateBuilding;
    float zoomValue = 7;
    Vector3 offSet{0, 0, -3.2f}; // the house stands above the popup
    REFLECT(BuildingSlotAuthoring, townId, index, state, zoomValue, offSet)
};

void InstallTown(Container& project);

} // namespace Game
