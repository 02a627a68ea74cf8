// Respawn and clean-up: what a spawner does when its entities are dead, and what happens to them when it is destroyed.

#include "Engine/Base/Clock.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"

namespace Game {

namespace {

// Counts the deaths of spawned enemies: requests replacements, and starts the cooldown of a cleared spawner.
struct TrackPoiEntitySystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        ForEach<With<DeathTag>>([&](const EnemyTag& enemy, const PoiOwnerComponent& owner) {
            const Entity spawner = owner.Owner;
            const auto* data = world.Find<EntitySpawnerComponent>(spawner);
            // No replacement is requested for FTUE spawners, nor without a cooldown time. The
            // count further down is still updated for them.
            if (data && !data->IsFtue && data->ElementCooldownTime > 0 && world.Has<SpawnRequestBufferInfo>(spawner)) {
                // The request keeps the slot of the dead enemy, so that the replacement gets the
                // same index.
                world.Edit<SpawnRequestBufferInfo>(spawner).push_back(
                    {enemy.Id, owner.IndexInOwner, Clock::UtcNow().Ticks, data->ElementCooldownTime});
                world.AddSwitched(spawner, SyncTimeTag{}, true);
            }
            auto* state = world.TryEdit<SpawnerStateComponent>(spawner);
            if (!state) return;
            state->EntitySpawnedCount = std::max(state->EntitySpawnedCount - 1, 0);
            // Zero living enemies isn't enough for a wave spawner: between two waves the count is
            // 0 as well.
            state->IsCleared = state->EntitySpawnedCount == 0 && HasSentAllWaves(spawner);
            if (state->IsCleared) CoolDown(spawner);
        });
    }

private:
    bool HasSentAllWaves(Entity spawner) const {
        const auto* waves = world.Find<WaveSpawnerComponent>(spawner);
        // A spawner without waves has nothing more to send.
        if (!waves) return true;
        const auto* pending = world.Find<PendingBufferElement>(spawner);
        if (pending && !pending->empty()) return false; // rows of a wave may be delayed
        const auto* rows = world.Find<WaveSpawnerInfoBuffer>(spawner);
        // Only the last row is read, so the rows must be ordered by wave. If it belongs to wave 2,
        // the answer is true from CurrentWaveIndex 3 on. Without rows it stays false, and the
        // spawner is never cleared.
        return rows && !rows->empty() && rows->back().WaveIndex < waves->CurrentWaveIndex;
    }
    void CoolDown(Entity spawner) {
        auto* cooldown = world.TryEdit<CoolDownComponent>(spawner);
        // A spawner whose component is already off is left alone, so its cooldown doesn't start
        // anew.
        if (!cooldown || !cooldown->AutoCd || !world.IsOn<ActivedPOIComponent>(spawner)) return;
        cooldown->CanCd = true;
        cooldown->StarTime = Clock::UtcNow().Ticks;
        // Switching this off takes the spawner out of the queries of EntitySpawnerSystem and into
        // that of RecycleByCooldownSystem.
        world.Switch<ActivedPOIComponent>(spawner, false);
        world.AddSwitched(spawner, SyncTimeTag{}, true);
    }
};

// Reactivates spawners after their cooldown, disabled ones included.
struct RecycleByCooldownSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        const int64_t now = Clock::UtcNow().Ticks;
        ForEach<IncludeDisabled, Off<ActivedPOIComponent>>(
            [&](Entity who, CoolDownComponent& cooldown, Switch<ActivedPOIComponent> active) {
                cooldown.StarTime = std::min(cooldown.StarTime, now); // the clock may have been set back
                // Times are in ticks of 100 ns: a CoolDownTime of 60 has to be exceeded by
                // 600,000,000 ticks after the start. Without CanCd the spawner stays off.
                if (!cooldown.CanCd || now <= cooldown.StarTime + TimeSpan::Seconds(cooldown.CoolDownTime).Ticks)
                    return;
                active.On();
                // Without AutoCd the cooldown is spent, and CanCd must be set again before another
                // one can end.
                cooldown.CanCd = cooldown.AutoCd;
                // Lets EntitySpawnerSystem request a new group.
                if (auto* spawner = world.TryEdit<EntitySpawnerComponent>(who)) spawner->HasSpawned = false;
                if (auto* waves = world.TryEdit<WaveSpawnerComponent>(who)) {
                    // The waves start over from the first one.
                    waves->CurrentWaveIndex = 0;
                    waves->ThisWaveSpawned = false;
                }
                // The next enemy to arrive starts the count from zero again.
                Commands<EndSimulation>().Remove<SpawnerStateComponent>(who);
            });
    }
};

// A destroyed spawner takes its entities along.
struct DestroyEntityFromPoi final : System {
    // Placed before BeginInitialization, whose buffer takes the commands, so that they can be
    // played in the same frame.
    static constexpr auto Order = In<InitializationGroup>.First().Before<BeginInitialization>();

    void OnUpdate() override {
        // The buffer of references is a cleanup buffer and outlasts its spawner. What remains
        // without AliveTag is a destroyed spawner, which may have been disabled at the time.
        ForEach<IncludeDisabled, Without<AliveTag>>([&](Entity remains, const Buffer<PoiEntityRef>& spawned) {
            CommandBuffer& commands = Commands<BeginInitialization>();
            for (const PoiEntityRef& one : spawned) commands.Destroy(one.Entity);
            // Without this the remains would match the query again in the next frame.
            commands.Remove<PoiEntityRef>(remains);
            commands.Remove<PendingBufferElement>(remains);
        });
    }
};

} // namespace

void RegisterSpawnerSetup(SystemList& systems);
void RegisterSpawnerTemplates(SystemList& systems);
void RegisterSpawnerActivation(SystemList& systems);
void RegisterSpawnRequests(SystemList& systems);
void RegisterSpawnPlacement(SystemList& systems);
void RegisterWaves(SystemList& systems);

void InstallPOISpawnerSystem(Container& project) {
    auto& systems = project.Resolve<SystemList>();
    RegisterSpawnerSetup(systems);
    RegisterSpawnerTemplates(systems);
    RegisterSpawnerActivation(systems);
    RegisterSpawnRequests(systems);
    RegisterSpawnPlacement(systems);
    RegisterWaves(systems);
    // These three are local to this file, so they are added here directly and need no register
    // function.
    systems.Add<TrackPoiEntitySystem, RecycleByCooldownSystem, DestroyEntityFromPoi>();
}

} // namespace Game
