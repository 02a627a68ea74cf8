// Counts defeated enemies of a room: the last one opens the portals, the boss completes the run and opens the exit portal.
// Modes with `SkipTeleportOnBossClear` show the result at once instead. If the boss held a captive, the portals open after
// the captive's scene.

#include "Engine/Async/Loop.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Dungeon/Rooms.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Screens/Widgets/Behaviours.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/NavMeshUtils.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/GameMode/GameModeScreenConfig.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldController/WayfarWorldController.h"

namespace Game {

class EntitiesClearSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>.Last();

    EntitiesClearSystem(DungeonGameState& dungeon, UserCommonManager& common, WayfarWorldController& worlds,
                        IGameModeScreens& modes, ToastMessageService& toasts)
        : dungeon(dungeon), common(common), worlds(worlds), modes(modes), toasts(toasts) {}

    void OnUpdate() override {
        ForEach<With<DeathTag>>([&](Entity fallen, const EnemyInDungeonTag& enemy) {
            dungeon.KillEnemyInDungeonRoom(enemy.OwnerRoomId.ToString(), 1);
            if (!AreRoomSpawnersCleared(enemy.OwnerRoomId)) return;
            const bool isBoss = world.Has<DungeonEnemyBossTag>(fallen);
            toasts.ShowText(isBoss ? Texts::ToastMesEnemyFelled : Texts::ToastMesRoomCleared);
            if (!isBoss) PlayEffect("room_clear");
            if (isBoss) {
                dungeon.OnComplete();
                EndRun(world.Get<LocalTransform>(fallen).Position, enemy.OwnerRoomId);
            }
            if (!world.Exists(captive)) Commands<BeginInitialization>().Create(UnlockPortalRequest{enemy.OwnerRoomId});
        });
    }
    void OnDestroy() override { life.Cancel(); }

private:
    bool AreRoomSpawnersCleared(Name roomId) {
        bool hasAny = false, areCleared = true;
        ForEach<IncludeDisabled>([&](Entity who, const DungeonEntitySpawner& spawner) {
            if (spawner.OwnerRoomId != roomId) return;
            hasAny = true;
            const auto* batch = world.Find<EntitySpawnerComponent>(who);
            const auto* state = world.Find<SpawnerStateComponent>(who);
            areCleared &= state && state->IsCleared;
            areCleared &= !batch || batch->HasSpawned || world.Has<FirstSpawnDoneTag>(who);
        });
        return hasAny && areCleared;
    }

    void EndRun(Vector3 place, Name roomId) {
        if (std::exchange(dungeon.IsShowPopup, true)) return;
        auto* mode = modes.GetConfig(GameModeManager::CurrentGameMode);
        if (mode && mode->SkipTeleportOnBossClear()) return dungeon.ShowResultSoon().Forget();
        captive = world.OnlyOne<With<ResecureWorkerTag, LocalTransform>>();
        captive ? FreeWorker(place, captive, roomId).Forget() : CreateTelePost(place);
    }

    // The boss may have been defeated at a wall, or beside a portal to another room: the search widens until the place is
    // at least 3 m from every portal.
    void CreateTelePost(Vector3 boss) {
        auto isFree = [&](Vector3 place) {
            bool isFar = true;
            ForEach<With<PortalElementComponent>>(
                [&](const WorldTransform& portal) { isFar &= Distance(portal.Position(), place) >= 3; });
            return isFar;
        };
        Vector3 place;
        float range = 2;
        do place = NavMeshUtils::GetValidPositionInRange(world, boss, range, boss, {.MinEdgeDistance = 1});
        while (!isFree(place) && (range += 0.25f) < 12);
        world.Add(CreatePortal(world, place, [&dungeon = dungeon] { dungeon.ShowResult(); }), DungeonTeleportTag{});
    }

    // Adds the worker to the run's loot, and marks his spawner as used. Both at once, so that he is never granted twice.
    void Rescue(Entity worker) {
        dungeon.SetWorker(true);
        const auto* owner = world.Find<PoiOwnerComponent>(worker);
        const auto* spawner = owner ? world.Find<EntitySpawnerComponent>(owner->Owner) : nullptr;
        if (spawner) common.CompleteFTUE(spawner->CommonSpawnerData.Id.ToString());
    }

    // Shows the rescued worker, who then runs away. Begins after a second, when the boss has disappeared, and not while the
    // game is paused or the hero can't walk: he may have died with the boss, and be standing up again. Until the end the
    // room's portals stay locked: the boss's gold may lie on one, and the hero would leave the room with it.
    Task<> FreeWorker(Vector3 place, Entity worker, Name roomId) {
        const CancelToken token = life.Token();
        Rescue(worker);
        co_await Delay(1, token);
        auto& input = *world.FindSystem<GetInputSystem>();
        auto isPlayed = [&] {
            return world.GetSingle<CurrentGameState>().Value == GameStates::InGame && !input.IsBlocked();
        };
        co_await Until(isPlayed, token);
        // The hero has left the dungeon; the worker's entity is destroyed a frame later.
        if (!dungeon.IsOnDungeon || !world.Exists(worker)) co_return;
        worlds.PauseGame();
        CreateTelePost(place);
        input.ChangeInputState(false);
        SingleView<CameraController>(world)->FreeMoveToPosition(ComputeWorldMatrix(world, worker).T, 2).Forget();
        co_await Delay(2, token);
        if (!world.Exists(worker)) co_return; // left meanwhile: the exit has restored camera and input
        auto lookBack = [this, &input, roomId] {
            if (auto* camera = SingleView<CameraController>(world))
                camera->TransitToState(StaticValue::CameraController::StatePlayer);
            input.ChangeInputState(true);
            captive = {};
            world.Create(UnlockPortalRequest{roomId});
        };
        const auto* link = world.Find<GameObjectHybridLink>(worker);
        auto* figure = link && link->Value ? link->Value->GetInChildren<WorkerVisual>() : nullptr;
        figure ? figure->OnSaveWorker(lookBack) : lookBack();
        worlds.ResumeUnlessCovered();
    }

    DungeonGameState& dungeon;
    UserCommonManager& common;
    WayfarWorldController& worlds;
    IGameModeScreens& modes;
    ToastMessageService& toasts;
    Entity captive; // whose scene hasn't ended yet; the entity is destroyed when the hero leaves the dungeon
    CancelSource life;
};

void RegisterRoomClearing(SystemList& systems) { systems.Add<EntitiesClearSystem>(); }

} // namespace Game
