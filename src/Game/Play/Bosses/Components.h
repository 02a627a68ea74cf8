#pragma once
// Components of boss fights: state of the fight, and the arena's gate.

#include "Engine/Base/Math.h"
#include "Engine/Base/Reflect.h"

namespace Game {

// Singleton.
struct BossStateTag {
    bool IsInBossState = false; // from the first step of the introduction until the fight has ended
    bool IsSettingUp = false;   // the introduction is playing
    REFLECT(BossStateTag, IsInBossState, IsSettingUp)
};

struct BossAreaComponent {};        // on the arena's gate and on its walls
struct BossEntryPositionComponent { // on the gate: where the hero is led, relative to it
    Vector3 position;
    REFLECT(BossEntryPositionComponent, position)
};

struct InitedBossScreenTag {}; // on a dungeon's boss whose introduction has begun
struct MainStoryPlayerTag {};  // the hero of the opening story

} // namespace Game
