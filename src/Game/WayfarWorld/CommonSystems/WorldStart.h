#pragma once
// How a new world comes to life: its region, the player, his hero. When everybody can be seen the rest of the game hears
// FinishInitializeWorldSignal.

#include "Engine/Base/Math.h"
#include "Engine/Entities/System.h"

namespace Game {

struct FinishInitializeWorldSignal {};

// The hero has fallen, or another one takes over; the old one is gone by now.
struct PlayerRespawnSingal {
    std::string heroId;
    Vector3 position;
    bool isPlayCutscene = false;
    bool isRevive = false; // where he fell, and nothing is lost
};

void RegisterWorldStart(SystemList& systems);

} // namespace Game
