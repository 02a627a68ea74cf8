#pragma once
// The Old Mill is defended stage after stage. The hero comes into its yard, the mill is put there, waves come from all
// sides and turn on it, and the stage is won when nobody is left:
//
//     a room is ready → DefenderRunContext, the mill, and those around it whom enemies attack in its place (StageSetup,
//     DefendObject) → waves (StageDirector) → the result, or the mill falls

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Entities/Entity.h"

namespace Game {

struct DefenderRecord;
struct DefenderStageRecord;

// ---- The run

enum class DefenderRunPhase : uint8_t { WaitingStage, StageRunning, Done };

struct DefenderStageSpawner {
    Engine::Entity Entity;
    float StartOffsetSec = 0;
    bool Activated = false;
    int LastSeenWaveIndex = -1;   // waves that it had sent when somebody last looked
    bool HeldForLockstep = false; // waits for the others' waves
};

// On an entity of its own, which is there as long as the run.
struct DefenderRunContext {
    const DefenderRecord* Defender = nullptr;
    std::vector<const DefenderStageRecord*> Stages; // of this run, in their order
    int CurrentStageIndex = 0;
    DefenderRunPhase Phase = DefenderRunPhase::WaitingStage;
    float DelayTimer = 0, StageTimer = 0; // until the stage begins, and since then
    Vector3 Position;                     // of the mill, and of the spawners
    float DefendRange = 0;                // that the hero keeps to
    Name OwnerRoomId;
    bool HasBoss = false; // the room has
    std::vector<DefenderStageSpawner> StageSpawners;
    int LastToldWave = 0, TotalWavesThisStage = 0;

    const DefenderStageRecord* Stage() const { // none when all are done
        return CurrentStageIndex < static_cast<int>(Stages.size()) ? Stages[CurrentStageIndex] : nullptr;
    }
};

// ---- What is defended

struct DefendObjectTag {};
struct DefendObjectProxyTag {}; // stands at its wall; enemies turn on it
// The hero stays within this ellipse around the middle: so far up and down, half as far again to the sides.
struct DefenderOutOfRangeData {
    Vector3 Center;
    float Range = 0;
};

} // namespace Game
