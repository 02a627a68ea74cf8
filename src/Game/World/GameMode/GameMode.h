#pragma once
// Which game is being played: the open world, or one of the runs that take the hero away from it. A change is asked for
// and comes into the world in its next playing frame; screens and services, which must act at once, read the mode that
// was asked for last:
//
//     GameModeManager::RequestModeChange(Commands<EndSimulation>(), modeState, travel, EGameMode::Dungeon, "gameMode");
//     GameModeManager::CurrentGameMode;                           // Dungeon from here on
//     world.GetSingle<GameModeStateData>().Current;               // Dungeon from the next frame on

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Entities/CommandBuffer.h"
#include "Engine/Entities/System.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// Its names are keys of the tables "GameMode" and "ModeLevel".
enum class EGameMode : int32_t { Normal, Dungeon, Expedition, Tower, Defender };
REFLECT_ENUM(EGameMode, Normal, Dungeon, Expedition, Tower, Defender)

struct GameModeStateData {
    EGameMode Current = EGameMode::Normal, Previous = EGameMode::Normal;
    REFLECT(GameModeStateData, Current, Previous)
};

// The run that the hero is on; all empty in the open world.
struct TravelStateData {
    Name ModeId; // what is played: a dungeon, a floor
    Name ThemeId;
    Vector3 DestinationPosition; // where the hero comes back to
    Name SceneId;
    Name SpawnerId; // the gate through which he entered; empty when he came from a screen
    Name RewardPoolId;
    float GoldBonusPercent = 0, XpBonusPercent = 0, ExpDeductionPercent = 0; // 0.15 is 15 % more
    bool DisableEnemyDrop = false;
    REFLECT(TravelStateData, ModeId, ThemeId, DestinationPosition, SceneId, SpawnerId, RewardPoolId, GoldBonusPercent,
            XpBonusPercent, ExpDeductionPercent, DisableEnemyDrop)
};

struct GameModeTransitionRequest {
    using Kind = BufferElement;
    EGameMode TargetMode = EGameMode::Normal;
    Name Reason; // for people who look at the world
    REFLECT(GameModeTransitionRequest, TargetMode, Reason)
};

// How this run changes its enemies.
struct EnterModeEnemyModifier {
    using Kind = BufferElement;
    Name StatName;
    bool IsMultiply = false; // the stat times 1 + Value, or plus Value
    float Value = 0;
    REFLECT(EnterModeEnemyModifier, StatName, IsMultiply, Value)
};

struct ChangeGameModeSignal {
    EGameMode CurrentMode = EGameMode::Normal, PreviousMode = EGameMode::Normal;
};

class GameModeManager {
public:
    // Asked for last, and perhaps not yet in the world.
    static inline EGameMode CurrentGameMode = EGameMode::Normal;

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

} // namespace Game
