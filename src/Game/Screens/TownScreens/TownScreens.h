#pragma once
// All that can be done in the town. Whatever stands on a plot knows its own popup:
//
//     OpenBuildingPopup(screens, towns, {"1", 2});

#include "Game/Screens/BaseBuilding/BuildingFrame.h"

namespace Game {

class TownManager;

// An empty plot asks what shall stand there, a site tells how long it takes. Gives the popup's class.
const ScreenClass& OpenBuildingPopup(ScreenManager& screens, TownManager& towns, const BuildingPlotModel& plot);

void InstallTownScreens(Container& project);

} // namespace Game
