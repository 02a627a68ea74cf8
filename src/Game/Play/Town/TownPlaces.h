#pragma once
// Position of the town and its building slots, defined in a region's scene:
//
//     1 position=0,0,10  TownAuthoring Region=1 Radius=11      # its name is a row of the table "Town"
//     plot_0 position=0,0,16.7  BuildingSlotAuthoring townId=1 index=0
//
// The building on a slot, and its sign, follow from the saved town.

#include "Engine/Base/Math.h"
#include "Engine/Inject/Container.h"
#include "Engine/Scene/Component.h"
#include "Game/World/View/CameraController.h"

namespace Game {

struct TownAuthoring : Component {
    int Region = 0;
    float Radius = 11; // metres: within it the hero is in town
    REFLECT(TownAuthoring, Region, Radius)
};
struct BuildingSlotAuthoring : Component {
    std::string townId;
    int index = 0;
    // Camera while the slot's popup is open
    std::string state = StaticValue::CameraController::StateBuilding;
    float zoomValue = 7;
    Vector3 offSet{0, 0, -3.2f}; // the building is visible above the popup
    REFLECT(BuildingSlotAuthoring, townId, index, state, zoomValue, offSet)
};

void InstallTown(Container& project);

} // namespace Game
