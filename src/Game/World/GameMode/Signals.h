#pragma once
// News of game modes and of the run that the hero is on.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/World/GameMode/Components.h"

namespace Game {

// ---- Modes

struct ChangeGameModeSignal {
    EGameMode CurrentMode = EGameMode::Normal, PreviousMode = EGameMode::Normal;
};
struct OpenGameModeSignal { // the player wants to see a mode's screen
    EGameMode GameMode = EGameMode::Normal;
    std::function<void()> OnJoinGameMode; // when he really plays it
};
struct ChallengeGameModeSignal { // he begins a run, or goes on with it
    EGameMode GameMode = EGameMode::Normal;
    std::string DungeonSceneId, DungeonRoomBlueprintId, RewardPoolId;
    bool CanRandom = true;
    bool IsRoomSwap = false; // goes on: the next floor, the next stage
};
struct TriggerExpeditionBuildingSignal {}; // as if the town's expedition house had been tapped

// ---- What is to be seen during a run. Each mode has its own.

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

struct DungeonEnterRoomSignal { // the hero is in another room now
    std::string DungeonId, LayoutId, RoomId;
};
struct DungeonMapLayoutChange {}; // and is seen there
struct DungeonEnemyCountChangedSignal {
    std::string RoomId;
};
struct OnCompleteDungeonSignal {}; // it is won
struct BeginUnloadDungeonSignal {};
// The hero leaves, or goes on into the next part, behind the covered screen; nothing of the old one lives on.
struct SetDisableActivePOIDungeonSignal {};
struct DungeonUnloadCompletedSignal { // he is back in the open world
    std::string DungeonId;            // of the run
};

} // namespace Game
