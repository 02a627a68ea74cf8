// Leaves a dungeon: grants the loot, unloads the scene, returns the hero, starts the gate's cooldown. All but the last
// happens while the screen is covered.

#include "Engine/Base/Clock.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Play/Dungeon/Run.h"
#include "Game/Play/Main/MainScreen.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Game/World/TeleportFlow/Components.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/View/CameraController.h"

namespace Game {

namespace {

class UnloadDungeonZoneSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    UnloadDungeonZoneSystem(TransitionServices& transitions, ScreenManager& screens, SignalBus& signals,
                            DungeonGameState& dungeon, WayfarWorldController& worlds, UserCommonManager& common,
                            const DungeonBlueprint& dungeons)
        : transitions(transitions), screens(screens), signals(signals), dungeon(dungeon), worlds(worlds),
          common(common), dungeons(dungeons) {}

    void OnCreate() override {
        respawn = signals.Subscribe<PlayerRespawnSingal>([this](const PlayerRespawnSingal& signal) {
            wokeAt = Time().Elapsed;
            if (!signal.isRevive && dungeon.IsOnDungeon) GiveUp().Forget();
        });
    }

    void OnUpdate() override {
        ForEach([&](Entity arrived, const PendingUnloadDungeonRequest& request) {
            Arrive(request.DungeonId);
            world.Destroy(arrived);
        });
        const Entity hero = world.SingleOrNone<With<CharacterTag>>();
        if (!hero || HealthOf(hero) <= 0) return; // a dying hero leaves when he is revived
        bool isAsked = false;                     // there may be several requests
        ForEach([&](Entity request, const UnloadDungeonRequest&) {
            isAsked = true;
            world.Destroy(request);
        });
        if (isAsked && dungeon.IsOnDungeon) Leave(hero);
    }
    void OnDestroy() override { life.Cancel(); }

private:
    float HealthOf(Entity hero) const {
        const auto* stats = world.Find<StatHashMap>(hero);
        return stats ? stats->Current(StatName::Health) : 1;
    }

    void Leave(Entity hero) {
        healthOnLeaving = HealthOf(hero);
        hasJustWoken = Time().Elapsed - wokeAt < 0.5f;
        FixHealth(hero, healthOnLeaving); // hits of this frame come too late
        const TravelStateData travel = world.GetSingle<TravelStateData>();
        signals.Fire(ChangeEntrySignal{ChangeEntrySignal::Teleport});
        signals.Fire<BeginUnloadDungeonSignal>();
        world.Add(hero, RequestMovePlayerAfterDelay{travel.DestinationPosition, Time().Elapsed, 0.1f});
        transitions.Animation([this] { LeaveEverythingBehind(); },
                              [this, id = travel.ModeId] {
                                  signals.Fire(ChangeEntrySignal{ChangeEntrySignal::Walk});
                                  world.Create(PendingUnloadDungeonRequest{id});
                              },
                              1.5f);
    }

    // Below 0: his health changes again.
    void FixHealth(Entity hero, float value) {
        auto* stats = world.TryEdit<StatHashMap>(hero);
        if (StatDataElement* health = stats ? stats->Find(StatName::Health) : nullptr) health->SetOverrideValue(value);
    }
    void EndPendingHits() {
        ForEach<With<DealDamageTag>>([&](Entity hit, const AffectedTargetComponent& target) {
            if (world.Has<CharacterTag>(target.Value)) world.Destroy(hit);
        });
    }

    void LeaveEverythingBehind() {
        EndPendingHits();
        dungeon.AddItemBackToStorage();
        signals.Fire<SetDisableActivePOIDungeonSignal>();
        UnloadDungeonScene(world, dungeon);
        // A boss introduction may have been interrupted: give back camera and input.
        if (auto* camera = SingleView<CameraController>(world))
            camera->TransitToState(StaticValue::CameraController::StatePlayer);
        signals.Fire(PlayerInputStateSignal{true});
        // The mode has ended by now, as the main screen expects. Of the run no screen stays, not even a covered popup.
        screens.CloseAllScreen<MainScreenPresenter>();
        screens.OpenScreen<MainScreenPresenter>().Forget();
    }

    void Arrive(Name dungeonId) {
        if (const Entity hero = world.SingleOrNone<With<CharacterTag>>(); hero && healthOnLeaving > 0) {
            FixHealth(hero, -1);
            auto& stats = world.Edit<StatHashMap>(hero);
            if (hasJustWoken) healthOnLeaving = stats.Current(StatName::MaxHealth);
            stats.SetStatValue(StatName::Health, std::exchange(healthOnLeaving, 0));
        }
        const int64_t now = Clock::UtcNow().Ticks;
        // Saved by id, because the gate's entity may not be loaded yet.
        if (dungeons.ContainsKey(dungeonId.ToString())) common.UpdateSpawnerTime(dungeonId.ToString(), now);
        ForEach<IncludeDisabled>([&](Entity gate, const DungeonGateConfig& config, CoolDownComponent& rest) {
            if (config.Id != dungeonId) return;
            rest.CanCd = true;
            rest.StarTime = now;
            world.Switch<ActivedPOIComponent>(gate, false);
        });
        CommandBuffer& commands = Commands<EndSimulation>();
        const Entity state = world.Single<Present<GameModeStateData>>();
        GameModeManager::RequestModeChange(commands, state, EGameMode::Normal, "Normal");
        GameModeManager::ResetTravel(commands, state);
        signals.Fire(DungeonUnloadCompletedSignal{dungeonId.ToString()});
    }

    // The hero died and was not revived.
    Task<> GiveUp() {
        const CancelToken token = life.Token();
        co_await screens.CloseAllScreenAsync();
        token.ThrowIfCancelled();
        worlds.ResumeGame(); // the world is paused while no screen is open
        dungeon.RequestOutDungeon(false);
    }

    TransitionServices& transitions;
    ScreenManager& screens;
    SignalBus& signals;
    DungeonGameState& dungeon;
    WayfarWorldController& worlds;
    UserCommonManager& common;
    const DungeonBlueprint& dungeons;
    float healthOnLeaving = 0;
    // After a death the hero is created anew. His health is that of level 1 until the bonuses of level and items arrive.
    double wokeAt = -1;
    bool hasJustWoken = false;
    Subscription respawn;
    CancelSource life;
};

// Destroys all entities that were created for the run, unserved requests included.
class CleanupDungeonSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>.After<UnloadDungeonZoneSystem>();

    CleanupDungeonSystem(SignalBus& signals, DungeonGameState& dungeon) : signals(signals), dungeon(dungeon) {}

    void OnCreate() override {
        subscription = signals.Subscribe<SetDisableActivePOIDungeonSignal>([this] {
            Clean<DungeonTeleportTag>();
            Clean<DungeonRuntimeSpawnerTag>();
            Clean<LoadRoomRequest>();
            Clean<PlayerEnterRoomRequest>();
            Clean<DungeonPoiMappingData>();
            Clean<LockPortalRequest>();
            Clean<UnlockPortalRequest>();
            dungeon.Clear();
        });
    }

private:
    template<class T> void Clean() {
        ForEach<IncludeDisabled, Present<T>>([&](Entity who) { Commands<EndSimulation>().Destroy(who); });
    }

    SignalBus& signals;
    DungeonGameState& dungeon;
    Subscription subscription;
};

} // namespace

void RegisterExit(SystemList& systems) { systems.Add<CleanupDungeonSystem, UnloadDungeonZoneSystem>(); }

} // namespace Game
