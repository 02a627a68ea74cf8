#pragma once
// Signals of game modes and of the current run.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/World/GameMode/Components.h"

namespace Game {

// ---- Modes

struct ChangeGameModeSignal {
    EGameMode CurrentMode = EGameMode::Normal, PreviousMode = EGameMode::Normal;
};
struct OpenGameModeSignal { // the player opens a mode's screen
    EGameMode GameMode = EGameMode::Normal;
    std::function<void()> OnJoinGameMode; // called when a run begins
};
struct ChallengeGameModeSignal { // a run begins or continues
    EGameMode GameMode = EGameMode::Normal;
    std::string DungeonSceneId, DungeonRoomBlueprintId, RewardPoolId;
    bool CanRandom = true;
    bool IsRoomSwap = false; // continues: next floor, next stage
};
struct TriggerExpeditionBuildingSignal {}; // like a tap on the expedition building in town

// ---- Screens of a run. Each mode has its own (GameModeScreenConfig.h).

struct DungeonOpenScreenSignal {};
struct OpenDungeonResultPopupSignal {
    AssetList Assets;
    std::function<void()> OnClaimComplete;
};
struct OpenDungeonPauseSignal {
    AssetList Assets;
    std::function<void()> OnExit;
    bool IsKilledBoss = false;
};

// ---- The run

struct DungeonEnterRoomSignal { // the hero was moved to another room
    std::string DungeonId, LayoutId, RoomId;
};
struct DungeonMapLayoutChange {}; // the new room is visible
struct DungeonEnemyCountChangedSignal {
    std::string RoomId;
};
struct OnCompleteDungeonSignal {}; // the run is won
struct BeginUnloadDungeonSignal {};
// Fired behind the screen wipe when the hero leaves, or continues with the next part: destroy what belongs to the old
// one.
struct SetDisableActivePOIDungeonSignal {};
struct DungeonUnloadCompletedSignal { // the hero is back in the open world
    std::string DungeonId;            // of the run
};

} // namespace Game
