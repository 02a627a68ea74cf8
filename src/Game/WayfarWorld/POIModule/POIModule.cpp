/*
 * Wires up the POI module for the whole project: it declares the encounter signal, makes the view
 * components known and adds five groups of systems to the shared list.
 */
#include "Game/WayfarWorld/POIModule/POIModule.h"

#include "Engine/Inject/SignalBus.h"
#include "Game/WayfarWorld/POIModule/PoiViews.h"
#include "Game/WayfarWorld/POIModule/Signals.h"

namespace Game {

// Declared here and not in an included header, so a change of parameters at the definition only
// shows when linking.
void RegisterPoiCleanUp(SystemList& systems);
void RegisterPoiGoals(SystemList& systems);
void RegisterPoiOutcome(SystemList& systems);
void RegisterPoiTracking(SystemList& systems);
void RegisterPoiTrigger(SystemList& systems);

void InstallPOIModule(Container& project) {
    project.Resolve<SignalBus>().Declare<PoiEncounterSignal>();
    RegisterComponents<BasePoiVisualController, IndicatorObjectView, PlateVisualController, Poi4Controller,
                       PoiDestroyController, Poi_7_Npc_Destroy>();
    SystemList& systems = project.Resolve<SystemList>();
    RegisterPoiCleanUp(systems);
    RegisterPoiGoals(systems);
    RegisterPoiOutcome(systems);
    RegisterPoiTracking(systems);
    RegisterPoiTrigger(systems);
}

} // namespace Game
