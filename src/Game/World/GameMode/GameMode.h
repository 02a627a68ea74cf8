#pragma once
// Current game mode: the open world, or a run in a dungeon, expedition, tower or the mill. A requested change reaches
// the world in the next frame in which it plays; `CurrentGameMode` returns the requested mode at once, for screens and
// services:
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
    // The mode that was requested last; the world may be one frame behind.
    static inline EGameMode CurrentGameMode = EGameMode::Normal;
    // True when no run is active in this world. Only then do zones, the town and direction arrows work, is loot added
    // at once, and does death cost gold and experience.
    static bool IsOpenWorld(World& world);

    static void RequestModeChange(CommandBuffer& commands, Entity state, EGameMode target, Name reason);
    static void RequestModeChange(CommandBuffer& commands, Entity state, const TravelStateData& travel,
                                  EGameMode target, Name reason);
    static void RequestModeChange(CommandBuffer& commands, Entity state, const TravelStateData& travel,
                                  const Buffer<EnterModeEnemyModifier>& modifiers, EGameMode target, Name reason);
    static void UpdateTravel(CommandBuffer& commands, Entity state, const TravelStateData& travel);
    static void ResetTravel(CommandBuffer& commands, Entity state);
};

// Stores the applied mode on the entity "GameModeState" and fires ChangeGameModeSignal.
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
