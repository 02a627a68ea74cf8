/*
 * Wires the POI module into the project's container: it declares the POI signal, registers the
 * components used by views and adds the systems of each part to the shared list.
 */
#include "Game/World/POIModule/POIModule.h"

#include "Engine/Inject/SignalBus.h"
#include "Game/World/POIModule/PoiViews.h"
#include "Game/World/POIModule/Signals.h"

namespace Game {

// Declared here to keep them out of the module's header. A signature that differs from its
// definition shows up only when linking.
void RegisterFoesOfPlaces(SystemList& systems);
void RegisterIdleControl(SystemList& systems);
void RegisterPeopleOfPlaces(SystemList& systems);
void RegisterPoiCleanUp(SystemList& systems);
void RegisterPoiGoals(SystemList& systems);
void RegisterPoiOutcome(SystemList& systems);
void RegisterPoiTracking(SystemList& systems);
void RegisterPoiTrigger(SystemList& systems);
void RegisterPowersOfPlaces(SystemList& systems);
void RegisterSceneryOfPlaces(SystemList& systems);

void InstallPOIModule(Container& project) {
    project.Resolve<SignalBus>().Declare<PoiEncounterSignal>();
    RegisterComponents<ActivePoiHandler, BasePoiVisualController, EventPoi4Mono, IndicatorObjectView,
                       PlateVisualController, Poi4Controller, PoiDestroyController, Poi_7_Npc_Destroy, SetupPoiSkinMono,
                       UIChatBoxDecor>();
    SystemList& systems = project.Resolve<SystemList>();
    // These calls are in alphabetical order. When a system runs is stated by its own `Order`, as
    // in PoiCompletedPhaseSystem.
    RegisterFoesOfPlaces(systems);
    RegisterIdleControl(systems);
    RegisterPeopleOfPlaces(systems);
    RegisterPoiCleanUp(systems);
    RegisterPoiGoals(systems);
    RegisterPoiOutcome(systems);
    RegisterPoiTracking(systems);
    RegisterPoiTrigger(systems);
    RegisterPowersOfPlaces(systems);
    RegisterSceneryOfPlaces(systems);
}

} // namespace Game
