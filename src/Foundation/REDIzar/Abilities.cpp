/*
 * Sets up the ability system in a SystemList. RegisterAbilityKit adds the system groups first and
 * then calls the registration function of each part, from casters and main flow to spawning and
 * views. InstallAbilityKit does the same with the list that it resolves from a container.
 */
#include "Foundation/REDIzar/Abilities.h"

#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"
#include "Foundation/REDIzar/TimelineSystems/Components.h"
#include "Foundation/REDIzar/ViewSystems/Views.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"

namespace Foundation {

void RegisterAbilityEffects(SystemList& systems);
void RegisterAbilityCleanup(SystemList& systems);

void RegisterAbilityGroups(SystemList& systems) {
    // Systems name their group in Order, as ValidateRequestActiveAbilitySystem does with
    // GameAbilityInitializeSystemGroup, so a new group for abilities has to be added here too.
    systems.Add<GameAbilityInitializeSystemGroup, AbilityCleanupSystemGroup, AbilityMainFlowGroup,
                GameAbilityBeginSimulationSystemGroup, GameAbilityFixedUpdateSystemGroup,
                GameAbilityLateSimulationSystemGroup, AbilityTimelineGroup, AbilityCommonSystemGroup,
                AbilityLogicEffectGroup, AbilityVisualEffectGroup>();
}

void RegisterAbilityKit(SystemList& systems) {
    RegisterAbilityGroups(systems);
    RegisterDeferredDestroy(systems);
    RegisterCasters(systems);
    // Besides its systems, this call registers the converters for activation conditions by name.
    RegisterAbilityMainFlow(systems);
    RegisterAbilityTimeline(systems);
    RegisterAbilityEffects(systems);
    RegisterAbilityCleanup(systems);
    RegisterStats(systems);
    RegisterLogicEffects(systems);
    RegisterTargetDetection(systems);
    RegisterSpawning(systems);
    RegisterMovers(systems);
    RegisterBodies();
    RegisterAbilityViews(systems);
}

// The container must already be able to resolve a SystemList.
void InstallAbilityKit(Container& project) { RegisterAbilityKit(project.Resolve<SystemList>()); }

} // namespace Foundation
