// Enters a dungeon: loads the scene, chooses the layout, loads the first room. A run that continues, with the next tower
// floor or Defender stage, swaps the scene while the screen is covered.

#include "Engine/Base/Log.h"
#include "Engine/Scene/EntityScene.h"
#include "Engine/Scene/SceneReader.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/AbilityMainFlow/Components.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Play/Dungeon/Run.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/GameMode/GameModeBlueprint.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/WorldController/WayfarWorldController.h"

namespace Game {

void UnloadDungeonScene(World& world, DungeonGameState& dungeon) {
    // Cleared even when the entity has no SceneInfo, so a second call finds nothing to unload and
    // EnterDungeonSystem no longer sees a scene to swap.
    const Entity scene = std::exchange(dungeon.DungeonEntity, {});
    if (const auto* info = world.Find<SceneInfo>(scene)) UnloadEntityScene(world, SceneId(info->Id));
}

namespace {

// Turns an EnterDungeonRequest into a scene that loads. A first entry goes through Enter. A
// continuing run goes through SwapRoom, whose coroutine ends by creating a PendingDungeonRoomSwap
// for OnUpdate to pick up. Both paths meet in LoadScene, and SceneReadySystem takes over from
// there.
class EnterDungeonSystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>;

    EnterDungeonSystem(SignalBus& signals, WayfarWorldController& worlds, DungeonGameState& dungeon,
                       TransitionServices& transitions, const GameModeBlueprint& modes, TeleportManager& teleports,
                       const DungeonBlueprint& dungeons)
        : signals(signals), worlds(worlds), dungeon(dungeon), transitions(transitions), modes(modes),
          teleports(teleports) {
        // All dungeons share a scene. It is read while the hero is outside, so that the gate doesn't hold up a frame.
        if (const auto first = dungeons.begin(); first != dungeons.end())
            ahead.emplace(SceneId::Of(first->second.DungeonSceneId));
    }

    void OnUpdate() override {
        // One step per frame spreads the reading out; the reader is dropped as soon as it has
        // nothing left to do.
        if (ahead && !ahead->Step()) ahead.reset();
        ForEach([&](Entity waiting, const PendingDungeonRoomSwap& swap) {
            // Dungeons share one scene, so the next load waits, frame by frame, until the entity
            // of the old one is gone.
            if (world.Exists(swap.OldSceneEntity)) return;
            if (!LoadScene(swap.Request)) { // leave, or the screen would stay covered
                dungeon.SetDungeonState(true);
                dungeon.RequestOutDungeon(false);
            }
            world.Destroy(waiting);
        });
        ForEach([&](Entity asking, const EnterDungeonRequest& request) {
            // IsOnDungeon alone is not enough: between UnloadDungeonScene and SceneReadySystem the
            // DungeonEntity is empty, and there is no scene to swap out.
            if (dungeon.IsOnDungeon && dungeon.DungeonEntity) {
                SwapRoom(request);
            } else if (GameModeManager::IsOpenWorld(world)) {
                Enter(asking, request);
            } else {
                return; // the previous run is still being left
            }
            // Also reached when Enter gave up, so a failed entry is not repeated every frame.
            world.Destroy(asking);
        });
    }
    // Stops a LeaveOldScene that is still waiting for the screen to be covered; it would go on to
    // use members of this system.
    void OnDestroy() override { life.Cancel(); }

private:
    void Enter(Entity asking, const EnterDungeonRequest& request) {
        const Entity hero = world.SingleOrNone<With<CharacterTag>>();
        // Loading comes before the mode change: if it fails, the hero simply stays in the open
        // world.
        if (!hero || !LoadScene(request)) return;
        // A mode without a row keeps its enemy drops, since DisableEnemyDrop below needs a row
        // that forbids them.
        const GameModeRecord* mode = modes.TryGetValue(EnumText(request.FromEGameMode));
        const TravelStateData travel{.ModeId = request.DungeonId,
                                     .ThemeId = request.DungeonBlueprintMapping,
                                     .DestinationPosition = world.Get<LocalTransform>(hero).Position,
                                     .SceneId = request.SceneId,
                                     .SpawnerId = request.FromSpawnerId,
                                     .RewardPoolId = request.RewardPoolId,
                                     .GoldBonusPercent = request.GoldBonusPercent,
                                     .XpBonusPercent = request.XpBonusPercent,
                                     .ExpDeductionPercent = request.ExpDeductionPercent,
                                     .DisableEnemyDrop = mode && !mode->AllowEnemyDrop};
        // The mode change is only recorded here and happens when this buffer is played back, not
        // in the middle of the ForEach.
        CommandBuffer& commands = Commands<EndSimulation>();
        const Entity state = world.Single<Present<GameModeStateData>>();
        // The modifiers sit on the request entity itself, so they have to be read before OnUpdate
        // destroys it.
        if (const auto* changes = world.Find<EnterModeEnemyModifier>(asking)) {
            GameModeManager::RequestModeChange(commands, state, travel, *changes, request.FromEGameMode, "gameMode");
        } else {
            GameModeManager::RequestModeChange(commands, state, travel, request.FromEGameMode, "gameMode");
        }
        signals.Fire(ChangeEntrySignal{ChangeEntrySignal::Teleport});
    }

    // Creates the scene entity and a request for it, nothing more. The contents follow in pieces:
    // SceneReadySystem asks for section 0, and PlayerEnterRoom for the section of the first room.
    bool LoadScene(const EnterDungeonRequest& request) {
        const Entity scene = LoadEntityScene(world, SceneId::Of(request.SceneId.View()), false);
        if (!scene) return false; // logged by LoadEntityScene
        world.Create(LoadDungeonSceneRequest{scene, request.DungeonBlueprintMapping, request.LayoutId,
                                             request.CanRandom, request.DungeonId, request.IsRoomSwap});
        return true;
    }

    // The run goes on, so the travel data is edited in place instead of requesting a mode change.
    // Fields not set here, such as DestinationPosition, SpawnerId and the bonuses, keep their
    // values.
    void SwapRoom(const EnterDungeonRequest& request) {
        auto& travel = world.EditSingle<TravelStateData>();
        travel.ModeId = request.DungeonId;
        travel.ThemeId = request.DungeonBlueprintMapping;
        travel.RewardPoolId = request.RewardPoolId;
        if (request.FromEGameMode == EGameMode::Tower) HealAtOnce();
        // The coroutine outlives this frame while OnUpdate destroys the request entity right away,
        // which is why it takes the request by value.
        LeaveOldScene(request).Forget();
    }

    // The world still runs while the screen is being covered. A late hit must not kill the hero on his way to the next
    // floor, which he begins in full health anyway.
    void HealAtOnce() {
        auto* stats = world.TryEdit<StatHashMap>(world.SingleOrNone<With<CharacterTag>>());
        // Written straight into the stats, so it holds at once. PlayerEnterRoom heals again,
        // through an ability, when the next floor begins.
        if (stats) stats->SetStatValue(StatName::Health, stats->Current(StatName::MaxHealth));
    }

    // The screen stays covered until the first room of the next scene is there.
    Task<> LeaveOldScene(EnterDungeonRequest next) {
        // Taken before the wait, so that the check after it doesn't touch the system, which may be
        // gone by then.
        const CancelToken token = life.Token();
        worlds.PauseGame();
        co_await transitions.MoveIn(0.5f);
        token.ThrowIfCancelled();
        if (Entity hero = world.SingleOrNone<With<CharacterTag>>())
            teleports.ResetPlayerWeaponsForRelocation(world, hero);
        dungeon.AddItemBackToStorage();
        signals.Fire<SetDisableActivePOIDungeonSignal>();
        // Has to be copied first, because UnloadDungeonScene empties the field. OnUpdate watches
        // this entity to learn when the old scene has gone.
        const Entity old = dungeon.DungeonEntity;
        UnloadDungeonScene(world, dungeon);
        // Set directly, as a swap requests no mode change. PlayerEnterRoom reads it to decide
        // whether the hero is healed.
        GameModeManager::CurrentGameMode = next.FromEGameMode;
        signals.Fire(ChangeEntrySignal{ChangeEntrySignal::Teleport});
        worlds.ResumeGame();
        world.Create(PendingDungeonRoomSwap{old, next});
    }

    SignalBus& signals;
    WayfarWorldController& worlds;
    DungeonGameState& dungeon;
    TransitionServices& transitions;
    const GameModeBlueprint& modes;
    TeleportManager& teleports;
    // Empty once the scene is read, or from the start if the table has no dungeon.
    std::optional<EntitySceneReader> ahead;
    CancelSource life;
};

// Waits for the sections of a requested scene to become known, then enters the scene into the
// dungeon state and passes the choice of a layout on to RoomLoadSystem.
class SceneReadySystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.After<EnterDungeonSystem>();

    SceneReadySystem(DungeonGameState& dungeon, GameSoundServices& sounds) : dungeon(dungeon), sounds(sounds) {}

    void OnUpdate() override {
        ForEach([&](Entity waiting, const LoadDungeonSceneRequest& request) {
            const auto* sections = world.Find<SectionElement>(request.SceneEntity);
            // The request stays and is looked at again in the next frame.
            if (!sections) return;
            dungeon.CurrentDungeonId = request.DungeonBlueprintMapping.ToString();
            // Together with SetDungeonState below, this makes EnterDungeonSystem treat the next
            // request as a swap.
            dungeon.DungeonEntity = request.SceneEntity;
            world.Add(sections->front().Section, RequestSection{}); // section 0: what all rooms share
            world.Create(InitializeDungeonLayoutRequest{request.SceneEntity, request.DungeonBlueprintMapping,
                                                        request.CanRandom, request.LayoutId, request.IsRoomSwap});
            dungeon.SetDungeonState(true);
            sounds.PushBackGroundMusic(StaticValue::SoundString::DungeonBGM, BGMPriority::DungeonBgm);
            world.Destroy(waiting);
        });
    }

private:
    DungeonGameState& dungeon;
    GameSoundServices& sounds;
};

// Picks the layout and the section of its center room, and hands that section to PlayerEnterRoom
// as a LoadRoomRequest. A missing row, layout, center or section all lead to the same way out: the
// hero leaves the dungeon.
class RoomLoadSystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.After<SceneReadySystem>();

    RoomLoadSystem(const DungeonRoomBlueprint& rooms, TransitionServices& transitions, DungeonGameState& dungeon,
                   SignalBus& signals)
        : rooms(rooms), transitions(transitions), dungeon(dungeon), signals(signals) {}

    void OnUpdate() override {
        ForEach([&](Entity waiting, const InitializeDungeonLayoutRequest& request) {
            const LayoutRecord* layout = GetLayout(request);
            const Entity section = layout ? FindCenter(*layout, request.SceneEntity) : Entity();
            if (section) {
                Begin(request, *layout, section);
            } else { // leave, or the game would wait for this room forever
                Log::Error("[RoomLoadSystem] {0} has no layout \"{1}\" with a center room. The hero goes home.",
                           request.DungeonBlueprintMapping, layout ? Name(layout->LayoutId) : request.LayoutId);
                // Put off until the buffer is played back, so that leaving doesn't change the
                // world during the ForEach. It captures the dungeon state rather than this system.
                Commands<EndSimulation>().Run([&dungeon = dungeon](World&) { dungeon.RequestOutDungeon(false); });
            }
            world.Destroy(waiting);
        });
    }

private:
    // The named layout, or a random one. The first one if the request names none.
    const LayoutRecord* GetLayout(const InitializeDungeonLayoutRequest& request) const {
        const DungeonRoomRecord* row = rooms.TryGetValue(request.DungeonBlueprintMapping.ToString());
        if (!row || row->Layouts.empty()) return nullptr;
        if (request.CanRandom || request.LayoutId.Empty()) {
            // The upper bound is exclusive: three layouts give an offset of 0, 1 or 2, while a
            // count of 1 can only give 0, the first layout.
            const int count = request.CanRandom ? static_cast<int>(row->Layouts.size()) : 1;
            return &(row->Layouts.begin() + GlobalRandom::NextInt(0, count))->second;
        }
        auto found = row->Layouts.find(request.LayoutId.View());
        return found == row->Layouts.end() ? nullptr : &found->second;
    }

    // The layout knows rooms by id and the scene knows sections, so the two are matched through
    // the DungeonRoomTag of a section. Sections without that tag are passed over, and of several
    // center rooms the first counts.
    Entity FindCenter(const LayoutRecord& layout, Entity scene) const {
        auto center = std::ranges::find(layout.DungeonRooms, true, &DungeonRoomGroup::IsCenter);
        if (center == layout.DungeonRooms.end()) return {};
        for (const SectionElement& element : world.Get<SectionElement>(scene)) {
            const auto* room = world.Find<DungeonRoomTag>(element.Section);
            if (room && room->RoomId == Name(center->RoomId)) return element.Section;
        }
        return {};
    }

    void Begin(const InitializeDungeonLayoutRequest& request, const LayoutRecord& layout, Entity section) {
        auto enter = std::make_shared<PlayerEnterRoomRequest>();
        enter->SubSceneIndex = world.Get<SectionInfo>(section).Number;
        enter->PortalId = layout.FirstPortal;
        enter->DungeonBlueprintId = request.DungeonBlueprintMapping.ToString();
        // Points into the blueprint table, which therefore has to stay in place during the run.
        // The minimap also compares this address to notice another layout.
        enter->LayoutRecord = &layout;
        enter->IsRoomSwap = request.IsRoomSwap;
        world.Create(LoadRoomRequest{section, enter, request.IsRoomSwap});
        // Has to be set before DungeonMapLayoutChange is fired, since the screen reads its room
        // from here and shows nothing without it.
        dungeon.CachedRequestRoom = std::make_shared<CachedRequestRoom>(
            CachedRequestRoom{world.Get<DungeonRoomTag>(section).RoomId.ToString(), enter});
        // The screen hears DungeonMapLayoutChange only after its Show has subscribed, so the
        // signal that opens it goes into the first callback.
        transitions.Animation([&signals = signals] { signals.Fire<DungeonOpenScreenSignal>(); },
                              [&signals = signals] { signals.Fire<DungeonMapLayoutChange>(); }, 1.5f);
    }

    const DungeonRoomBlueprint& rooms;
    TransitionServices& transitions;
    DungeonGameState& dungeon;
    SignalBus& signals;
};

} // namespace

// The last step of entering: prepares the hero, asks for the section of the room and publishes the
// PlayerEnterRoomRequest as an entity of its own.
struct PlayerEnterRoom final : System {
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.After<RoomLoadSystem>();

    PlayerEnterRoom(const MiscParam& params, SignalBus& signals) : params(params), signals(signals) {}

    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<With<CharacterTag>>();
        // Until there is a hero, the requests stay where they are.
        if (!hero) return;
        bool isServed = false; // one request per frame
        ForEach([&](Entity waiting, const LoadRoomRequest& request) {
            // The exchange returns the old value: the first request sees false and is served, a
            // second one sees true and waits for the next frame.
            if (std::exchange(isServed, true)) return;
            Welcome(hero);
            world.Add(request.SectionEntity, RequestSection{});
            // Another pointer to the same object, which CachedRequestRoom of the dungeon state
            // holds as well, so a change to it is seen by both.
            world.Create(EntityName{"Request"}, std::shared_ptr(request.PlayerEnterRoomRequest));
            world.Destroy(waiting);
        });
    }

private:
    void Welcome(Entity hero) {
        if (GameModeManager::CurrentGameMode == EGameMode::Tower)
            Heal(hero); // not GameModeStateData, which changes later
        // On later floors the tag is already off, so leaving the town is signalled once and not at
        // every room.
        if (world.IsOn<PlayerInTownTag>(hero)) {
            world.Switch<PlayerInTownTag>(hero, false);
            signals.Fire(EnterTownSignal{false});
        }
        world.Switch<InitAccessingZoneTag>(hero, false);
    }

    // Every tower floor starts with full health.
    void Heal(Entity hero) {
        const auto* abilities = world.Find<AbilityContainerElement>(hero);
        if (!abilities) return;
        for (const AbilityContainerElement& ability : *abilities) {
            // Healing works by switching on the activation of the ability named in MiscParam; a
            // hero who lacks it is not healed here.
            if (ability.AbilityId.View() == params.RegenFullHealthAbility)
                world.AddSwitched(ability.AbilityInstance, RequestActivate{}, true);
        }
    }

    const MiscParam& params;
    SignalBus& signals;
};

void RegisterEntering(SystemList& systems) {
    // The sequence in this list is not the running order. The Order constants set that:
    // EnterDungeonSystem, SceneReadySystem, RoomLoadSystem, PlayerEnterRoom.
    systems.Add<EnterDungeonSystem, PlayerEnterRoom, RoomLoadSystem, SceneReadySystem>();
}

} // namespace Game
