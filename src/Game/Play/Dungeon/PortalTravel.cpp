// Portals between rooms: loads the next room during the screen wipe, and unloads the old one when the screen is covered.

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Navigation/Agents.h"
#include "Engine/Scene/EntityScene.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Play/Dungeon/Run.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/Signals.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Game/World/TeleportFlow/TransitionServices.h"
#include "Game/World/WorldController/WayfarWorldController.h"

namespace Game {

namespace {

// A hero who enters an unlocked portal either asks to leave the dungeon or starts a trip to the
// linked room. For a trip, `GoTo` creates the load request, caches the arrival data in the dungeon
// state and starts the screen transition. The transition's first callback runs `LeaveRoom`, which
// clears and unloads the old room; its second announces the changed map layout. Loading is thus
// requested before the old room goes.
class PortalTriggerSystem final : public System {
public:
    static constexpr auto Order = In<WayfarFixedUpdateGroup>;

    PortalTriggerSystem(SignalBus& signals, const DungeonRoomBlueprint& rooms, TransitionServices& transitions,
                        DungeonGameState& dungeon, WayfarWorldController& worlds)
        : signals(signals), rooms(rooms), transitions(transitions), dungeon(dungeon), worlds(worlds) {}

    void OnUpdate() override {
        ForEach<With<OnStatefulTriggerTag>, Without<PortalLockComponent>>(
            [&](Entity who, const PortalElementComponent& portal, const Buffer<StatefulTriggerEvent>& events) {
                for (const StatefulTriggerEvent& event : events) {
                    const Entity hero = event.GetOtherEntity(who);
                    // Only the moment of entering counts, so standing in the portal does not start
                    // the trip again on every update.
                    if (event.State != StatefulEventState::Enter || !world.Has<CharacterTag>(hero)) continue;
                    if (auto* legs = world.TryEdit<AgentBody>(hero)) legs->Stop();
                    if (portal.IsOut) {
                        dungeon.RequestOutDungeon(true);
                    } else if (const Entity section = FindRoom(portal.TargetRoomId);
                               section && !portal.TargetPortalId.Empty()) {
                        GoTo(section, portal);
                    }
                }
            });
    }
    // Keeps a waiting `LeaveRoom` from going on with a system that no longer exists.
    void OnDestroy() override { life.Cancel(); }

private:
    Entity FindRoom(Name roomId) const {
        const auto* sections = world.Find<SectionElement>(dungeon.DungeonEntity);
        // Without a section list there is no room to find. An empty id is refused, so that it
        // cannot match a room whose id is empty too.
        if (!sections || roomId.Empty()) return {};
        for (const SectionElement& element : *sections) {
            const auto* room = world.Find<DungeonRoomTag>(element.Section);
            if (room && room->RoomId == roomId) return element.Section;
        }
        return {};
    }

    void GoTo(Entity section, const PortalElementComponent& portal) {
        auto enter = std::make_shared<PlayerEnterRoomRequest>();
        enter->SubSceneIndex = world.Get<SectionInfo>(section).Number;
        enter->PortalId = portal.TargetPortalId.ToString();
        enter->DungeonBlueprintId = portal.DungeonBlueprintId.ToString();
        // A pointer into the blueprint, not a copy. The layout id has to exist there;
        // `SetupPortalSystem` wrote it into the portal from the record of the current room.
        enter->LayoutRecord =
            &rooms.GetDataById(enter->DungeonBlueprintId).Layouts.find(portal.LayoutId.View())->second;
        // The load request and the cached room share one `enter` object, so a change made through
        // one is seen through the other.
        world.Create(LoadRoomRequest{section, enter});
        dungeon.CachedRequestRoom =
            std::make_shared<CachedRequestRoom>(CachedRequestRoom{portal.TargetRoomId.ToString(), enter});
        // The portal is captured by value, because the callback runs after the loop's reference to
        // the component may have become invalid.
        transitions.Animation([this, portal] { LeaveRoom(portal).Forget(); },
                              [&signals = signals] { signals.Fire<DungeonMapLayoutChange>(); }, 1.5f);
    }

    Task<> LeaveRoom(PortalElementComponent portal) {
        const CancelToken token = life.Token();
        // Spawners and enemies are found by their room id, not by their section, so they are
        // destroyed separately from the unloading that the next line asks for.
        CleanupLeftRoomEntities(portal.RoomId);
        world.Remove<RequestSection>(portal.RoomSectionEntity);
        worlds.ResumeGame(); // the systems that set up the new room have to run
        co_await Frames(2, token);
        worlds.PauseGame();
    }

    // Destroys the room's spawners, their enemies, and the triggers that activate them.
    void CleanupLeftRoomEntities(Name roomId) {
        // Everything is collected first and destroyed at the end, so no loop changes the entities
        // it is running over. The triggers know only their spawner, not the room, which is why the
        // list of spawners must be complete before the second loop.
        std::vector<Entity> leftovers, spawners;
        ForEach<IncludeDisabled>([&](Entity who, const DungeonEntitySpawner& spawner) {
            if (spawner.OwnerRoomId != roomId) return;
            spawners.push_back(who);
            if (const auto* pending = world.Find<PendingBufferElement>(who)) {
                for (const PendingBufferElement& one : *pending) leftovers.push_back(one.Entity);
            }
        });
        ForEach<IncludeDisabled>([&](Entity trigger, const SpawnerOwnerTag& owner) {
            if (std::ranges::find(spawners, owner.Spawner) != spawners.end()) leftovers.push_back(trigger);
        });
        ForEach<IncludeDisabled>([&](Entity enemy, const EnemyInDungeonTag& tag) {
            if (tag.OwnerRoomId == roomId) leftovers.push_back(enemy);
        });
        // Spawners come last, so what depends on them is destroyed before they are.
        leftovers.insert(leftovers.end(), spawners.begin(), spawners.end());
        if (leftovers.empty()) return;
        Log::Info("[DungeonRoomCleanup] Room '{0}': destroying {1} leftover runtime entities on room exit.", roomId,
                  leftovers.size());
        for (Entity one : leftovers) world.Destroy(one);
    }

    SignalBus& signals;
    const DungeonRoomBlueprint& rooms;
    TransitionServices& transitions;
    DungeonGameState& dungeon;
    WayfarWorldController& worlds;
    CancelSource life;
};

} // namespace

void RegisterPortalTravel(SystemList& systems) { systems.Add<PortalTriggerSystem>(); }

} // namespace Game
