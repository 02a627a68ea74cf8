// Creates the spawners of a room from its layout. Random enemies are drawn at once, so that the total is known.

#include "Engine/Physics/Physics.h"
#include "Engine/Scene/EntityScene.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Play/Dungeon/Rooms.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"

namespace Game {

// Turns each mapping request into spawner entities, by matching the layout's links with the named
// points in the room's scene section. A linked id found in the wave blueprint becomes a wave
// spawner; another id becomes an ordinary spawner, whose counts are drawn here. The number of
// drawn enemies goes to `DungeonGameState`, and lock or unlock requests go to the portals.
// Entities are created, and the request is destroyed, through the `EndSimulation` command buffer,
// so new spawners can't be found by queries within the same pass.
class MappingPoiSystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.After<SetupPortalSystem>();

    MappingPoiSystem(DungeonGameState& dungeon, const WaveSpawnerBlueprint& waves, const POISpawnerBlueprint& spawners,
                     const EnemyBlueprint& enemies)
        : dungeon(dungeon), waves(waves), spawners(spawners), enemies(enemies) {}

    void OnUpdate() override {
        ForEach([&](Entity request, const DungeonPoiMappingData& room, const Buffer<DungeonPoiLinkElement>& links) {
            Fill(room, links);
            Commands<EndSimulation>().Destroy(request);
        });
    }

private:
    // Result of the random draw for one spawner.
    struct Drawn {
        // Holds what was drawn for all elements, also those that aren't enemies; `Enemies` counts
        // only ids known to `EnemyBlueprint`.
        Buffer<CachedElementCountBuffer> Counts;
        int Enemies = 0;
        bool HasBoss = false;
    };

    void Fill(const DungeonPoiMappingData& room, const Buffer<DungeonPoiLinkElement>& links) {
        CommandBuffer& commands = Commands<EndSimulation>();
        const std::string roomId = room.RoomId.ToString();
        const bool isFinished = dungeon.IsFinishRoom(roomId);
        // The hero is back in a room that he left unfinished. Its spawners are still there and
        // their enemies already counted, so the portals are only locked again; going on would
        // create and count everything twice.
        if (!isFinished && HasExistingRoomSpawners(room.RoomId)) {
            commands.Create(LockPortalRequest{room.RoomId});
            return;
        }
        // Sums ordinary spawners only. The enemies of wave spawners are counted by
        // `EnemyTrackerSystem`.
        int drawn = 0;
        bool hasSpawners = false, hasEnemies = false;
        for (const DungeonPoiLinkElement& link : links) {
            ForEach([&](const SceneSection& from, Buffer<DungeonPoiComponent>& points) {
                if (from.Section != room.RoomSectionEntity) return;
                for (DungeonPoiComponent& point : points) {
                    if (point.PoiId != link.PoiId) continue;
                    // `point` is a reference into the scene's buffer, so the link is stored there,
                    // even for a finished room, which gets no spawners.
                    point.PoiLinkedId = link.PoiLinkedId;
                    if (isFinished) continue;
                    hasSpawners = true;
                    if (const auto* row = waves.TryGetValue(link.PoiLinkedId.ToString())) {
                        hasEnemies |= AddWaveSpawner(room, point, *row);
                        continue;
                    }
                    const int count = AddSpawner(room, point);
                    hasEnemies |= count > 0;
                    drawn += count;
                }
            });
        }
        if (drawn > 0) dungeon.CountingEnemyInDungeon(roomId, drawn);
        // Reached by a finished room, or when no link matches a point: the portals are left as
        // they are.
        if (!hasSpawners) return;
        commands.Create(LockPortalRequest{room.RoomId});
        // A room can have spawners without enemies, for instance when the drawn elements are all
        // chests, or when the enemy counts came out as 0.
        if (hasEnemies) return;
        dungeon.ForceFinishRoom(roomId); // no enemy: nothing else would unlock the portals
        commands.Create(UnlockPortalRequest{room.RoomId});
    }

    // Finds only spawners with enemies, as others don't get `DungeonEntitySpawner`. A room without
    // enemies needs no such check, because `Fill` finishes it at once.
    bool HasExistingRoomSpawners(Name roomId) {
        bool found = false;
        ForEach<IncludeDisabled>([&](const DungeonEntitySpawner& spawner) { found |= spawner.OwnerRoomId == roomId; });
        return found;
    }

    // True when the spawner creates enemies.
    bool AddWaveSpawner(const DungeonPoiMappingData& room, const DungeonPoiComponent& point,
                        const WaveSpawnerRecord& row) {
        CommandBuffer& commands = Commands<EndSimulation>();
        const Entity spawner =
            commands.Create(LocalTransform{point.Position}, WorldTransform{}, DungeonRuntimeSpawnerTag{},
                            WaveSpawnerComponent{{point.PoiLinkedId, point.Position, true}});
        // One wave with a known enemy is enough. Without `DungeonEntitySpawner` the spawner is
        // ignored when the room's enemies are counted and when the room is checked for being
        // cleared.
        const bool hasEnemies = std::ranges::any_of(
            row.WaveInfoRecords, [&](const WaveInfoRecord& wave) { return enemies.ContainsKey(wave.EnemyId); });
        if (hasEnemies) commands.Add(spawner, DungeonEntitySpawner{room.RoomId, room.HasBoss});
        return hasEnemies;
    }

    // Returns the number of enemies that the spawner will create.
    int AddSpawner(const DungeonPoiMappingData& room, const DungeonPoiComponent& point) {
        CommandBuffer& commands = Commands<EndSimulation>();
        const auto* row = spawners.TryGetValue(point.PoiLinkedId.ToString());
        Drawn drawn = row ? Draw(*row) : Drawn{};
        // `DungeonCountPreCachedTag` keeps `EnemyTrackerSystem` from counting these enemies again
        // when they appear, since `Fill` reports the drawn number. An id without a blueprint row
        // still gets a spawner, with nothing drawn.
        const Entity spawner = commands.Create(
            LocalTransform{point.Position}, WorldTransform{}, DungeonRuntimeSpawnerTag{}, DungeonCountPreCachedTag{},
            SpawnerStateComponent{}, EntitySpawnerComponent{{point.PoiLinkedId, point.Position, drawn.HasBoss}});
        // Hands over the settled counts, so that what is spawned can agree with the reported
        // total. `drawn.Counts` must not be read after this; the other two fields stay valid.
        if (row) commands.Add(spawner, std::move(drawn.Counts));
        // Takes `HasBoss` from the room, not from the draw: it makes all enemies of the room count
        // as bosses. The draw's own flag decides about the trigger.
        if (drawn.Enemies > 0) commands.Add(spawner, DungeonEntitySpawner{room.RoomId, room.HasBoss});
        if (!drawn.HasBoss) AddTrigger(spawner, point);
        return drawn.Enemies;
    }

    // Activates the spawner when the camera comes near. Bosses are spawned at once and need none.
    void AddTrigger(Entity spawner, const DungeonPoiComponent& point) {
        CommandBuffer& commands = Commands<EndSimulation>();
        const Entity trigger =
            commands.Create(LocalTransform{point.Position}, WorldTransform{}, DungeonRuntimeSpawnerTag{},
                            OneTimeTriggerTag{}, SpawnerOwnerTag{point.PoiLinkedId, spawner},
                            PhysicsCollider::Sphere({}, 10).With(CollisionResponse::RaiseTriggerEvents,
                                                                 PhysicLayerMask::POI, PhysicLayerMask::Camera),
                            Buffer<StatefulTriggerEvent>());
        // The tag is added switched off.
        commands.AddSwitched(trigger, OnStatefulTriggerTag{}, false);
    }

    Drawn Draw(const POISpawnerRecord& row) const {
        Drawn drawn;
        auto add = [&](const ElementInfoRecord& element) {
            // The upper bound is exclusive, hence the + 1: a range of 2 to 4 gives 2, 3 or 4.
            const int count = GlobalRandom::NextInt(element.MinCount, element.MaxCount + 1);
            drawn.Counts.push_back({element.ElementId, count});
            const auto* enemy = enemies.TryGetValue(element.ElementId);
            if (!enemy) return;
            drawn.Enemies += count;
            // A boss drawn zero times doesn't count, or the spawner would be left without a
            // trigger for its other elements.
            drawn.HasBoss |= enemy->IsBoss && count > 0;
        };
        // A group spawns a single element, chosen by weight; other types spawn all their elements,
        // each with its own count.
        if (row.SpawnType == SpawnType::Group) {
            if (const ElementInfoRecord* picked = PickWeightedRandomElement(row)) add(*picked);
        } else {
            for (const ElementInfoRecord& element : row.ItemRecords) add(element);
        }
        return drawn;
    }

    static const ElementInfoRecord* PickWeightedRandomElement(const POISpawnerRecord& row) {
        int sum = 0;
        // Weights below 1 count as 1, so each element can be drawn and the sum is below 1 only for
        // an empty list. The search below must use the same minimum.
        for (const ElementInfoRecord& element : row.ItemRecords) sum += std::max(element.Weight, 1);
        if (sum < 1) return nullptr;
        int roll = GlobalRandom::NextInt(0, sum);
        // Walks through the weights until the roll is used up. Weights 3, 0, 2 count as 3, 1, 2
        // with sum 6: rolls 0 to 2 pick the first, 3 the second, 4 and 5 the third. As the roll is
        // less than the sum, an element is found at the last one at the latest, and `picked` can
        // be dereferenced.
        auto picked = std::ranges::find_if(row.ItemRecords, [&](const ElementInfoRecord& element) {
            return (roll -= std::max(element.Weight, 1)) < 0;
        });
        return &*picked;
    }

    DungeonGameState& dungeon;
    const WaveSpawnerBlueprint& waves;
    const POISpawnerBlueprint& spawners;
    const EnemyBlueprint& enemies;
};

void RegisterRoomSpawners(SystemList& systems) { systems.Add<MappingPoiSystem>(); }

} // namespace Game
