#pragma once
// Creates the defended object (the mill), with the hero's stats and its own health. Proxies around it attract the enemies;
// hits on them count for the object. When it is destroyed the player may pay to revive it.

#include "Engine/Async/Cancel.h"
#include "Engine/Async/Task.h"
#include "Engine/Entities/World.h"
#include "Engine/Inject/Hooks.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/Data/Blueprints/Modes.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class DungeonGameState;
class WayfarWorldController;
struct DefenderRunContext;

class DefendObject final : public IDisposable {
public:
    DefendObject(const AbilityDefenderBlueprint& ideas, SignalBus& signals, ScreenManager& screens,
                 WayfarWorldController& worlds, DungeonGameState& dungeon)
        : ideas(ideas), signals(signals), screens(screens), worlds(worlds), dungeon(dungeon) {}

    void Dispose() override { lifetime.Cancel(); } // the service outlives its scene's world

    // At the run's position. Does nothing if the object exists, or if the table names no view for it.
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
