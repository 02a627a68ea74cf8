/*
 * Chooses the popup for a building slot and registers the town's screens by group.
 * OpenBuildingPopup decides in two steps: the state of the slot comes first, and the type of the
 * building counts only if the slot is neither open nor under construction. The class it returns is
 * that of the popup it has asked the screen manager to open.
 */
#include "Game/Screens/TownScreens/TownScreens.h"

#include "Engine/UI/EventSystem.h"
#include "Game/Screens/TownScreens/BookPopups.h"
#include "Game/Screens/TownScreens/BuildPopups.h"
#include "Game/Screens/TownScreens/GeneratorPopup.h"
#include "Game/Screens/TownScreens/HallPopups.h"
#include "Game/Screens/TownScreens/SalvagePopups.h"
#include "Game/Screens/TownScreens/WorkerOverview.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

const ScreenClass& OpenBuildingPopup(ScreenManager& screens, TownManager& towns, const BuildingPlotModel& plot) {
    EventSystem::Current().IgnoreDoubleTap(); // a button that takes gems can lie where the building's sign was tapped
    // The type_identity argument only carries the presenter's type into the lambda. The opening
    // task is not awaited, so the class is returned without waiting for the popup to finish
    // opening.
    auto open = [&]<class P>(std::type_identity<P>) -> const ScreenClass& {
        screens.OpenScreen<P>(plot).Forget();
        return ScreenClassOf<P>();
    };
    const BuildingSlot* slot = towns.GetBuildingSlotFromTown(plot.townId, plot.buildingSlotIndex);
    // A plot without a slot is treated like an open one. The null test must stay ahead of both
    // reads of SlotState.
    if (!slot || slot->SlotState == SlotState::OpenSlot) return open(std::type_identity<BuildScreenPresenter>());
    if (slot->SlotState == SlotState::Building) return open(std::type_identity<InBuildPresenter>());
    // Types without a case of their own end up in the central command popup.
    switch (towns.GetResourceBuildingType(plot.townId, plot.buildingSlotIndex)) {
    case ResourceBuildingType::Mining:
    case ResourceBuildingType::Smelting:
        return open(std::type_identity<ManualResourceGeneratorAndWorkerBuildingPresenter>());
    case ResourceBuildingType::Salvage: return open(std::type_identity<ItemSalvageBuildingPresenter>());
    case ResourceBuildingType::ItemCollection: return open(std::type_identity<ItemCollectionBuildingPresenter>());
    case ResourceBuildingType::Bastion: return open(std::type_identity<BastionBuildingPresenter>());
    case ResourceBuildingType::Achievement: return open(std::type_identity<AchievementBuildingPresenter>());
    default: return open(std::type_identity<CentralCommandPresenter>());
    }
}

void InstallTownScreens(Container&) {
    RegisterBaseBuilding();
    RegisterBookPopups();
    RegisterBuildPopups();
    RegisterExcavationCells();
    RegisterGeneratorPopup();
    RegisterHallPopups();
    RegisterSalvagePopups();
    RegisterWorkerOverview();
    RegisterWorkerPanels();
}

} // namespace Game
