#pragma once
// Installs the town's screens, and opens the popup that fits the state of a building slot:
//
//     OpenBuildingPopup(screens, towns, {"1", 2});

#include "Game/Screens/BaseBuilding/BuildingFrame.h"

namespace Game {

class TownManager;

// Empty slots open the choice of building, construction sites the remaining time. Returns the popup's class.
const ScreenClass& OpenBuildingPopup(ScreenManager& screens, TownManager& towns, const BuildingPlotModel& plot);

void InstallTownScreens(Container& project);

} // namespace Game
