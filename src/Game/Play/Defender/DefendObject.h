#pragma once
// What the hero defends, as the world has it: as strong as he is, with a health of its own. Enemies do not walk into it:
// those who stand around its wall draw them, and what hits these hits it. When it falls the player may pay for a second
// try, or the run is over.

#include "Engine/Async/Cancel.h"
#include "Engine/Async/Task.h"
#include "Engine/Entities/World.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/Data/Blueprints/Modes.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class DungeonGameState;
class WayfarWorldController;
struct DefenderRunContext;

class DefendObject {
public:
    DefendObject(const AbilityDefenderBlueprint& ideas, SignalBus& signals, ScreenManager& screens,
                 WayfarWorldController& worlds, DungeonGameState& dungeon)
        : ideas(ideas), signals(signals), screens(screens), worlds(worlds), dungeon(dungeon) {}

    // Where the run wants it, unless it is there already. A table that names no view has none.
    void Spawn(World& world, bool isRevive);
    void OnDefeated(Entity defeated);

private:
    static constexpr float DefaultRadius = 2, FallbackHealth = 10000;
    static constexpr float ProxyRadius = 0.5f, ProxySpacing = 1.2f;
    static constexpr int ProxyMin = 4, ProxyMax = 8;
    static constexpr float DeathSlowMotionScale = 0.3f, DeathSlowMotionDuration = 1;

    float InitStatsFromHero(World& world, Entity object, const DefenderRunContext& run) const;
    static void AddProxies(World& world, Entity object, Vector3 center, float radius, bool isRevive);
    Task<> AskToRevive();
    void OnAnswer(bool isRevived);

    const AbilityDefenderBlueprint& ideas;
    SignalBus& signals;
    ScreenManager& screens;
    WayfarWorldController& worlds;
    DungeonGameState& dungeon;
    Entity fallen;
    CancelSource lifetime; // of the scene
};

} // namespace Game
