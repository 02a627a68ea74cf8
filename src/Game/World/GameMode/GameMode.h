#pragma once
// Which game is being played: the open world, or one of the runs that take the hero away from it. A change is asked for
// and comes into the world in its next playing frame; screens and services, which must act at once, read the mode that
// was asked for last:
//
//     GameModeManager::RequestModeChange(Commands<EndSimulation>(), modeState, travel, EGameMode::Dungeon, "gameMode");
//     GameModeManager::CurrentGameMode;                           // Dungeon from here on
//     world.GetSingle<GameModeStateData>().Current;               // Dungeon from the next frame on

#include "Engine/Entities/CommandBuffer.h"
#include "Engine/Entities/System.h"
#include "Game/World/GameMode/Components.h"
#include "Game/World/GameMode/Signals.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

class GameModeManager {
public:
    // Asked for last, and perhaps not yet in the world.
    static inline EGameMode CurrentGameMode = EGameMode::Normal;
    // No run is on, as the world knows it. Only then do zones, towns and arrows to places mean anything, is what the
    // hero picks up his at once, and does his death cost him gold and experience.
    static bool IsOpenWorld(World& world);

    static void RequestModeChange(CommandBuffer& commands, Entity state, EGameMode target, Name reason);
    static void RequestModeChange(CommandBuffer& commands, Entity state, const TravelStateData& travel,
                                  EGameMode target, Name reason);
    static void RequestModeChange(CommandBuffer& commands, Entity state, const TravelStateData& travel,
                                  const Buffer<EnterModeEnemyModifier>& modifiers, EGameMode target, Name reason);
    static void UpdateTravel(CommandBuffer& commands, Entity state, const TravelStateData& travel);
    static void ResetTravel(CommandBuffer& commands, Entity state);
};

// Keeps the applied mode in the world, on the entity "GameModeState", and tells when it changes.
class GameModeStateSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    explicit GameModeStateSystem(SignalBus& signals) : signals(signals) {}
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;
    Entity StateEntity() const { return state; }

private:
    SignalBus& signals;
    Entity state;
};

void InstallGameMode(Container& project);
void InstallGameModeScene(Container& scene);

} // namespace Game
