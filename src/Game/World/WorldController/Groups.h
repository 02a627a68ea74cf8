#pragma once
// Where the game's systems stand in a frame, and in which states of the game they run. A system names one of these as
// its group; one that names none runs in every state.
//
//     struct CheckToSaveSeenPoint final : System {
//         static constexpr auto Order = In<WayfarFixedUpdateGroup>;
//         void OnUpdate() override { … }
//     };
//
// They belong to the world "WayfarWorld" alone.

#include "Foundation/EntityCore/GameState.h"

namespace Game {

inline constexpr std::string_view WayfarWorldName = "WayfarWorld";

// While the world is made ready, behind the loading screen.
struct WayfarLoadingGroup final : StateSystemGroup {
    static constexpr auto OnlyIn = WayfarWorldName;
    static constexpr auto Order = In<InitializationGroup>;
    WayfarLoadingGroup() : StateSystemGroup({"Loading"}) {}
};
// What the player wants of his hero.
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
// Most of the game.
struct WayfarSimulationGroup final : StateSystemGroup {
    static constexpr auto OnlyIn = WayfarWorldName;
    static constexpr auto Order = In<SimulationGroup>.After<InPauseAndInGameWayfarStateGroup>();
    WayfarSimulationGroup() : StateSystemGroup({"InBattle"}) {}
};

// Once a frame, after physics has told who touches whom.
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

// What the player sees of it.
struct WayfarPresentGroup final : StateSystemGroup {
    static constexpr auto OnlyIn = WayfarWorldName;
    static constexpr auto Order = In<PresentationGroup>;
    WayfarPresentGroup() : StateSystemGroup({"InBattle"}) {}
};

} // namespace Game
