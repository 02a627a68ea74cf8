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

// The hero leaves a dungeon, or goes on into its next part; nothing of the old one lives on.
struct SetDisableActivePOIDungeonSignal {};

} // namespace Game
