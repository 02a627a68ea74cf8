#pragma once
// By which the world knows that a boss fight is on, and where one can happen.

#include "Engine/Base/Math.h"
#include "Engine/Base/Reflect.h"

namespace Game {

// One for the world.
struct BossStateTag {
    bool IsInBossState = false; // from the first step of the introduction until the fight has ended
    bool IsSettingUp = false;   // the introduction
    REFLECT(BossStateTag, IsInBossState, IsSettingUp)
};

struct BossAreaComponent {};        // on the arena's gate, which the hero walks through, and on its walls
struct BossEntryPositionComponent { // on the gate: where he is led, seen from there
    Vector3 position;
    REFLECT(BossEntryPositionComponent, position)
};

struct InitedBossScreenTag {}; // and has begun
struct MainStoryPlayerTag {};  // the hero of the opening story

} // namespace Game
