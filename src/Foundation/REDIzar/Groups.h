#pragma once
// When in a frame abilities are granted, activated, run through their timeline, applied and shown, and in which states
// of the game each of these happens. Systems that others stand before or behind are declared by their modules.

#include "Foundation/EntityCore/GameState.h"

namespace Foundation {

struct AbilityCleanupSystemGroup;

// Grants, removals, requests and activations; also while the game loads or is paused.
struct GameAbilityInitializeSystemGroup : StateSystemGroup {
    static constexpr auto Order =
        In<InitializationGroup>.First().Before<AbilityCleanupSystemGroup, BeginInitialization>();
    GameAbilityInitializeSystemGroup() : StateSystemGroup({"Loading", "InBattle", "Pause"}) {}
};
struct AbilityCleanupSystemGroup : StateSystemGroup {
    static constexpr auto Order = In<InitializationGroup>.First().Before<BeginInitialization>();
    AbilityCleanupSystemGroup() : StateSystemGroup({"InBattle"}) {}
};
// Conditions are counted, triggers complete, effects come into being.
struct AbilityMainFlowGroup : StateSystemGroup {
    static constexpr auto Order = In<InitializationGroup>;
    AbilityMainFlowGroup() : StateSystemGroup({"InBattle"}) {}
};
struct GameAbilityBeginSimulationSystemGroup : StateSystemGroup {
    static constexpr auto Order = In<SimulationGroup>.First().Before<BeginSimulation>();
    GameAbilityBeginSimulationSystemGroup() : StateSystemGroup({"InBattle"}) {}
};
struct GameAbilityFixedUpdateSystemGroup : StateSystemGroup {
    static constexpr auto Order = In<FixedStepGroup>;
    GameAbilityFixedUpdateSystemGroup() : StateSystemGroup({"InBattle", "GameOver"}) {}
};
struct GameAbilityLateSimulationSystemGroup : StateSystemGroup {
    static constexpr auto Order = In<LateSimulationGroup>;
    GameAbilityLateSimulationSystemGroup() : StateSystemGroup({"InBattle"}) {}
};
// Waits for time and hits, finds targets.
struct AbilityTimelineGroup : Group {
    static constexpr auto Order = In<GameAbilityLateSimulationSystemGroup>;
};
// Spawns what abilities put into the world.
struct AbilityCommonSystemGroup : Group {
    static constexpr auto Order = In<GameAbilityLateSimulationSystemGroup>.After<AbilityTimelineGroup>();
};
// Stats, modifiers, damage.
struct AbilityLogicEffectGroup : Group {
    static constexpr auto Order = In<GameAbilityLateSimulationSystemGroup>.After<AbilityCommonSystemGroup>();
};
struct AbilityVisualEffectGroup : StateSystemGroup {
    static constexpr auto Order = In<PresentationGroup>.First().Before<BeginPresentation>();
    AbilityVisualEffectGroup() : StateSystemGroup({"InBattle"}) {}
};

void RegisterAbilityGroups(SystemList& systems);

} // namespace Foundation
