#pragma once
// How a new world comes to life: its region, the player, his hero. When everybody can be seen the rest of the game hears
// FinishInitializeWorldSignal.

#include "Engine/Base/Math.h"
#include "Engine/Entities/System.h"
#include "Engine/Scene/EntityScene.h"

namespace Game {

struct FinishInitializeWorldSignal {};

// The hero has fallen, or another one takes over; the old one is gone by now.
struct PlayerRespawnSingal {
    std::string heroId;
    Vector3 position;
    bool isPlayCutscene = false;
    bool isRevive = false; // where he fell, and nothing is lost
};

// What is always there of it; its zones come by distance. None when it has no scene, which is logged.
Entity LoadRegion(World& world, SceneId scene);

void RegisterWorldStart(SystemList& systems);
void RegisterGrowth(SystemList& systems);

} // namespace Game
