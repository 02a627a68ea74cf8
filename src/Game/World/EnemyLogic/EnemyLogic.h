#pragma once
// Enemy AI, a state machine:
//
//     Guard ⇄ Reposition      stands at its home position, and sometimes walks to another one
//       ↓ sees the hero
//     Noticing                waits for a moment
//       ↓ still sees him
//     Aggro                   chases him, and stops in attack range where it is visible
//       ↓ out of range for too long
//     ReturnGuard             walks home
//
// Disable an enemy's `EnemyAggroComponent` to suspend its AI (stun, knockback, boss introduction).

#include "Engine/Inject/Container.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

struct EnemyAggoSystem; // runs the state machine

// On enemies in attack range: their next position check (Crowd.cpp).
struct StepsAside {
    Vector3 To;
    float Rest = 0; // seconds until the next check
    bool IsWalking = false;
};

void InstallEnemyLogic(Container& project);

} // namespace Game
