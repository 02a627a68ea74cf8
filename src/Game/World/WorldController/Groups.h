#pragma once
// System groups: the order of systems in a frame, and the game states in which they run. A system without one of these
// groups runs in every state.
//
//     struct CheckToSaveSeenPoint final : System {
//         static constexpr auto Order = In<WayfarFixedUpdateGroup>;
//         void OnUpdate() override { … }
//     };
//
// The groups exist only in the world "WayfarWorld".

#include "Foundation/EntityCore/GameState.h"

namespace Game {

inline constexpr std::string_view WayfarWorldName = "WayfarWorld";

// Runs behind the loading screen.
struct WayfarLoadingGroup final : StateSystemGroup {
    static constexpr auto OnlyIn = WayfarWorldName;
    static constexpr auto Order = In<InitializationGroup>;
    WayfarLoadingGroup() : StateSystemGroup({"Loading"}) {}
};
// Player input.
struct WayfarInputGroup final : StateSystemGroup {
    static constexpr auto OnlyIn = WayfarWorldName;
    static constexpr auto Order = In<InitializationGroup>.After<WayfarLoadingGroup>();
    WayfarInputGroup() : StateSystemGroup({"InBattle"}) {}
};
struct WayfarInitializationGroup final : StateSystemGroup {
    static constexpr auto OnlyIn = WayfarWorldName;
    static constexpr auto Order = In<InitializationGroup>.Last().Before<EndInitialization>();
    WayfarInitializationGroup() : StateSystemGroup({"InBattle"}) {}
};

struct InPauseAndInGameWayfarStateGroup final : StateSystemGroup {
    static constexpr auto OnlyIn = WayfarWorldName;
    static constexpr auto Order = In<SimulationGroup>;
    InPauseAndInGameWayfarStateGroup() : StateSystemGroup({"Pause", "InBattle"}) {}
};
struct InPauseWayfarStateGroup final : StateSystemGroup {
    static constexpr auto OnlyIn = WayfarWorldName;
    static constexpr auto Order = In<SimulationGroup>;
    InPauseWayfarStateGroup() : StateSystemGroup({"Pause"}) {}
};
// Most systems of the game.
struct WayfarSimulationGroup final : StateSystemGroup {
    static constexpr auto OnlyIn = WayfarWorldName;
    static constexpr auto Order = In<SimulationGroup>.After<InPauseAndInGameWayfarStateGroup>();
    WayfarSimulationGroup() : StateSystemGroup({"InBattle"}) {}
};

// Once a frame, after physics has updated the trigger events.
struct WayfarFixedUpdateGroup final : StateSystemGroup {
    static constexpr auto OnlyIn = WayfarWorldName;
    static constexpr auto Order = In<FixedStepGroup>;
    WayfarFixedUpdateGroup() : StateSystemGroup({"InBattle"}) {}
};
struct InPauseAndInGameFixedUpdateWayfarStateGroup final : StateSystemGroup {
    static constexpr auto OnlyIn = WayfarWorldName;
    static constexpr auto Order = In<FixedStepGroup>;
    InPauseAndInGameFixedUpdateWayfarStateGroup() : StateSystemGroup({"Pause", "InBattle"}) {}
};

// Views, sounds and cameras.
struct WayfarPresentGroup final : StateSystemGroup {
    static constexpr auto OnlyIn = WayfarWorldName;
    static constexpr auto Order = In<PresentationGroup>;
    WayfarPresentGroup() : StateSystemGroup({"InBattle"}) {}
};

} // namespace Game
