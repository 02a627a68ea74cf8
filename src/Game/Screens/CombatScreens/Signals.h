#pragma once
// Signals of a boss fight, for gameplay screens.

#include "Engine/Entities/Entity.h"

namespace Game {

struct BossPhaseStartedSignal { // only in game modes that keep their own screen in front
    std::vector<Entity> BossEntities;
};
struct BossPhaseReadySignal {}; // the boss introduction has ended
struct BossHpBarReadySignal {};
struct BossDefeatedSignal {}; // all bosses are dead

} // namespace Game
