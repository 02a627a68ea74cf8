#pragma once
// Mode level: a level that the hero has only within a game mode, raised by kills. In Defender mode each new level
// offers abilities. The table "ModeLevel" has the modes with levels.

#include "Engine/Base/Name.h"
#include "Engine/Entities/System.h"

namespace Game {

struct ModeLevelData {
    int Level = 1;
    float CurrentExp = 0;    // within this level
    bool Persistent = false; // kept for the next run
    float ExpOverride = 0;   // for each enemy; 0: the enemy's own ExpDrop
    Name ModeId;
    REFLECT(ModeLevelData, Level, CurrentExp, Persistent, ExpOverride, ModeId)
};
struct ModeLevelThresholdElement { // on the same entity, sorted by level
    using Kind = BufferElement;
    int Level = 0;
    float RequiredExp = 0; // for the next level; 0: this is the last
    REFLECT(ModeLevelThresholdElement, Level, RequiredExp)
};
float RequiredExpOf(const Buffer<ModeLevelThresholdElement>& levels, int level); // 0 for an unknown level

struct ModeExpChangedSignal {
    int Level = 0;
    float CurrentExp = 0, RequiredExp = 0; // RequiredExp 0: this level is the last
};
struct ModeLevelUpSignal {
    int NewLevel = 0;
};

void RegisterModeLevel(SystemList& systems);

} // namespace Game
