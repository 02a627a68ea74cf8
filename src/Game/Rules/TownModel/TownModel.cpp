/*
 * Sets up the town in the container: registers the concrete building types, declares the signals
 * and binds the managers. The payment, payout and requirement services follow through
 * InstallTownPayouts.
 */
#include "Game/Rules/TownModel/TownModel.h"

#include "Game/Rules/TownModel/MinerManager.h"
#include "Game/Rules/TownModel/ResourceGeneratorManager.h"
#include "Game/Rules/TownModel/Signals.h"

namespace Game {

// UserTown keeps its production through pointers to BuildingType, so a save needs a name for each
// concrete type. These strings must stay as they are when a C++ class is renamed, or existing
// saves no longer match.
void InstallTownModel(Container& project) {
    // Type names in saves
    Implementations<BuildingType>().Add<SmeltingForgeBuilding>(
        "WayfarWorld.BaseBuilding.Model.SmeltingForgeBuilding, Game.Scripts");
    Implementations<BuildingType>().Add<ExcavationHubBuilding>(
        "WayfarWorld.BaseBuilding.Model.ExcavationHubBuilding, Game.Scripts");
    Implementations<BuildingType>().Add<ItemSalvageBuilding>(
        "WayfarWorld.BaseBuilding.Model.ItemSalvageBuilding, Game.Scripts");
    project.Signals()
        .Declare<UpdateBuildingSlotEntitySignal, BuildingVFXSignal, TownChangeSignal, AnimateBuildingSignal,
                 WorkersPaidSignal>();

    project.Bind<ResourceGenerateService>();
    project.Bind<TownManager>().NonLazy();
    project.Bind<WorkerManager>().NonLazy();
    project.BindInterfacesAndSelf<MinerManager, IMinerManager>().NonLazy();
    project.Bind<ResourceGeneratorManager>().NonLazy();
    InstallTownPayouts(project);
}

} // namespace Game
