#pragma once
// Signals of the Defender mode.

#include "Engine/Entities/Entity.h"
#include "Game/Data/Blueprints/Modes.h"

namespace Game {

// ---- Stages and waves

struct DefenderWaveChangedSignal { // a stage begins (wave 0), or a wave is sent
    int Stage = 0, CurrentWave = 0, TotalWaves = 0;
};
struct DefenderBossWaveSignal {
    std::vector<std::string> BossEnemyIds;
};
struct DefenderStageClearedSignal {
    int ClearedStageIndex = 0; // within the run
};

// ---- Defended object

struct DefendObjectSpawnedSignal {
    Engine::Entity Entity;
    float Health = 0, MaxHealth = 0;
};
struct DefendObjectDeathSignal {
    bool IsDead = false; // false once the player has answered the revive popup
};

// ---- Defender abilities: the choices at a new mode level

struct DefenderAbilityChoice {
    Game::Rarity Rarity = Game::Rarity::None;
    const AbilityDefenderRecord* Record = nullptr;
    int Level = 0;
    std::string Name, Description, Icon;
    std::string LevelDescription; // "+20%"; may be empty
};
struct DefenderAbilityChoicesSignal {
    int NewLevel = 0;
    std::vector<DefenderAbilityChoice> Choices;
};
struct DefenderAbilityPickedSignal {
    DefenderAbilityChoice Choice;
};

} // namespace Game
