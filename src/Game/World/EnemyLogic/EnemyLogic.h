#pragma once
// What enemies make of the hero: they guard their place, notice him, call their friends, chase him, give up and go home.
//
//     Guard ⇄ Reposition      stands at its post, and wanders to another one now and then
//       ↓ sees somebody
//     Noticing                looks twice
//       ↓ still there
//     Aggro                   chases, and stands still within reach to strike, where it can be seen
//       ↓ lost him for too long
//     ReturnGuard             walks home
//
// Whoever switches an enemy's EnemyAggroComponent off takes its mind away for a while: stuns, pushes, boss fights.

#include "Engine/Inject/Container.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

struct EnemyAggoSystem; // all of the above

// Somebody within reach of the hero looks for a better place beside him from time to time.
struct StepsAside {
    Vector3 To;
    float Rest = 0; // seconds until it looks again
    bool IsWalking = false;
};

void InstallEnemyLogic(Container& project);

} // namespace Game
