#pragma once
// A level that the hero has only within a mode. It rises with the enemies that fall during a run, and each new one may
// bring something: the mill offers an idea. The table "ModeLevel" says which modes have levels.

#include "Engine/Base/Name.h"
#include "Engine/Entities/System.h"

namespace Game {

struct ModeLevelData {
    int Level = 1;
    float CurrentExp = 0;    // within this level
    bool Persistent = false; // the next run goes on from there
    float ExpOverride = 0;   // for each enemy; 0: as much as it is worth in the open world
    Name ModeId;
    REFLECT(ModeLevelData, Level, CurrentExp, Persistent, ExpOverride, ModeId)
};
struct ModeLevelThresholdElement { // on the same entity, by level
    using Kind = BufferElement;
    int Level = 0;
    float RequiredExp = 0; // for the next one; 0: this is the last
    REFLECT(ModeLevelThresholdElement, Level, RequiredExp)
};
float RequiredExpOf(const Buffer<ModeLevelThresholdElement>& levels, int level); // 0 for one that is not there

struct ModeExpChangedSignal {
    int Level = 0;
    float CurrentExp = 0, RequiredExp = 0; // 0: this level is the last
};
struct ModeLevelUpSignal {
    int NewLevel = 0;
};

void RegisterModeLevel(SystemList& systems);

} // namespace Game
