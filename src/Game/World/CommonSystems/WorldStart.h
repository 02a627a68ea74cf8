#pragma once
// Start of a world: loads the region, creates player and hero,
// and fires `FinishInitializeWorldSignal` when all views exist.

#include "Engine/Base/Math.h"
#include "Engine/Entities/System.h"
#include "Engine/Scene/EntityScene.h"

namespace Game {

struct FinishInitializeWorldSignal {};

// Requests a new hero after a death or a change of hero. The old one has been destroyed.
struct PlayerRespawnSingal {
    std::string heroId;
    Vector3 position;
    bool isPlayCutscene = false;
    bool isRevive = false; // at the place of his death, without losses
};

// Loads the permanent part of a region; its zones are streamed.
// Returns no entity and logs an error if there is no such scene.
Entity LoadRegion(World& world, SceneId scene);

void RegisterWorldStart(SystemList& systems);
void RegisterGrowth(SystemList& systems);

} // namespace Game
