#pragma once
// Defender mode (the Old Mill): the hero defends an object against waves of enemies, stage by stage:
//
//     the room is loaded → DefenderRunContext, the defended object and the proxies that enemies attack (StageSetup,
//     DefendObject) → waves (StageDirector) → the result, or the object is destroyed

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Entities/Entity.h"

namespace Game {

struct DefenderRecord;
struct DefenderStageRecord;

// ---- Run

enum class DefenderRunPhase : uint8_t { WaitingStage, StageRunning, Done };

struct DefenderStageSpawner {
    Engine::Entity Entity;
    float StartOffsetSec = 0;
    bool Activated = false;
    int LastSeenWaveIndex = -1;   // number of waves sent at the last update
    bool HeldForLockstep = false; // waits until the other spawners' waves are defeated
};

// On an entity of its own that exists as long as the run.
struct DefenderRunContext {
    const DefenderRecord* Defender = nullptr;
    std::vector<const DefenderStageRecord*> Stages; // of this run, in order
    int CurrentStageIndex = 0;
    DefenderRunPhase Phase = DefenderRunPhase::WaitingStage;
    float DelayTimer = 0, StageTimer = 0; // seconds until the stage begins, and since then
    Vector3 Position;                     // of the defended object and of the spawners
    float DefendRange = 0;                // of the hero; see Boundary.h
    Name OwnerRoomId;
    bool HasBoss = false; // the room has a boss
    std::vector<DefenderStageSpawner> StageSpawners;
    int LastToldWave = 0, TotalWavesThisStage = 0;

    const DefenderStageRecord* Stage() const { // null when all are done
        return CurrentStageIndex < static_cast<int>(Stages.size()) ? Stages[CurrentStageIndex] : nullptr;
    }
};

// ---- Defended object

struct DefendObjectTag {};
struct DefendObjectProxyTag {}; // stands at the edge of the object; enemies attack it instead
// The ellipse in which the hero stays. `Range` is its semi-axis along z (Boundary.h).
struct DefenderOutOfRangeData {
    Vector3 Center;
    float Range = 0;
};

} // namespace Game
