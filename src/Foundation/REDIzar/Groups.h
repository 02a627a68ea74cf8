#pragma once
// System groups of the ability system: order in a frame, and game states in which they run. Single systems that others
// name in `Before` or `After` are declared by their modules.

#include "Foundation/EntityCore/GameState.h"

namespace Foundation {

struct AbilityCleanupSystemGroup;

// Grants, removals, requests and activations. Also runs while the game loads or is paused.
struct GameAbilityInitializeSystemGroup : StateSystemGroup {
    static constexpr auto Order =
        In<InitializationGroup>.First().Before<AbilityCleanupSystemGroup, BeginInitialization>();
    GameAbilityInitializeSystemGroup() : StateSystemGroup({"Loading", "InBattle", "Pause"}) {}
};
struct AbilityCleanupSystemGroup : StateSystemGroup {
    static constexpr auto Order = In<InitializationGroup>.First().Before<BeginInitialization>();
    AbilityCleanupSystemGroup() : StateSystemGroup({"InBattle"}) {}
};
// Counts conditions, completes triggers, creates effects.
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
// Conditions on time and hits, and target search.
struct AbilityTimelineGroup : Group {
    static constexpr auto Order = In<GameAbilityLateSimulationSystemGroup>;
};
// Spawns entities of abilities.
struct AbilityCommonSystemGroup : Group {
    static constexpr auto Order = In<GameAbilityLateSimulationSystemGroup>.After<AbilityTimelineGroup>();
};
// Stats, modifiers and damage.
struct AbilityLogicEffectGroup : Group {
    static constexpr auto Order = In<GameAbilityLateSimulationSystemGroup>.After<AbilityCommonSystemGroup>();
};
struct AbilityVisualEffectGroup : StateSystemGroup {
    static constexpr auto Order = In<PresentationGroup>.First().Before<BeginPresentation>();
    AbilityVisualEffectGroup() : StateSystemGroup({"InBattle"}) {}
};

void RegisterAbilityGroups(SystemList& systems);

} // namespace Foundation
