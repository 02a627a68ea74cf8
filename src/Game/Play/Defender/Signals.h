#pragma once
// News of a defence.

#include "Engine/Entities/Entity.h"
#include "Game/Data/Blueprints/Modes.h"

namespace Game {

// ---- Stages and waves

struct DefenderWaveChangedSignal { // a stage begins, with wave 0, or a wave comes
    int Stage = 0, CurrentWave = 0, TotalWaves = 0;
};
struct DefenderBossWaveSignal {
    std::vector<std::string> BossEnemyIds;
};
struct DefenderStageClearedSignal {
    int ClearedStageIndex = 0; // within the run
};

// ---- What is defended

struct DefendObjectSpawnedSignal {
    Engine::Entity Entity;
    float Health = 0, MaxHealth = 0;
};
struct DefendObjectDeathSignal {
    bool IsDead = false; // no longer, when the player has answered
};

// ---- Ideas: what the player may choose at each new level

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
