#pragma once
// News of a boss fight, for screens of play.

#include "Engine/Entities/Entity.h"

namespace Game {

struct BossPhaseStartedSignal { // only in game modes whose own screen stays in front
    std::vector<Entity> BossEntities;
};
struct BossPhaseReadySignal {}; // the introduction is over
struct BossHpBarReadySignal {};
struct BossDefeatedSignal {}; // all of them

} // namespace Game
