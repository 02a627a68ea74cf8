// POI steps that spawn enemies: at once, in waves, or passive until a step wakes them.

#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/TaskModule/StepSystem.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/POIModule/POIModule.h"

namespace Game {

namespace {

// Override exchanges only the spawner row; TargetTag stays as the script has it.
struct InitializeEnemiesWithoutAggro {
    Name TargetTag, EnemySpawnerId; // a row of "POISpawner"
    static constexpr std::string_view Type = "InitializeEnemiesWithoutAggro";
    void Override(std::string_view spawner) { EnemySpawnerId = spawner; }
    REFLECT(InitializeEnemiesWithoutAggro, TargetTag, EnemySpawnerId)
};
struct AddEnemyAggro {
    Name TargetTag;
    REFLECT(AddEnemyAggro, TargetTag)
};
struct CreateEnemy {
    Name EnemyStatId;
    int EnemyLevel = 0;
    Name TargetTag;
    static constexpr std::string_view Type = "CreateEnemy";
    void Override(std::string_view level) { EnemyLevel = DeserializeData<int>(level); }
    REFLECT(CreateEnemy, EnemyStatId, EnemyLevel, TargetTag)
};
struct CreateSpawner {
    Name SpawnerId, TargetTag;
    bool IsWaveSpawner = false, IsTemporarySpawner = false;
    static constexpr std::string_view Type = "CreateSpawner";
    void Override(std::string_view spawner) { SpawnerId = spawner; }
    REFLECT(CreateSpawner, SpawnerId, TargetTag, IsWaveSpawner, IsTemporarySpawner)
};
struct DestroySpawner { // created with `IsTemporarySpawner`
    Name TargetTag;
    REFLECT(DestroySpawner, TargetTag)
};

// Runs the steps declared above. Passive enemies are created as soon as their step is initialized,
// the other creations and the waking follow on activation, and a temporary spawner is released on
// completion.
class BringEnemiesSystem final : public StepSystem {
public:
    BringEnemiesSystem(const POISpawnerBlueprint& spawners, const EnemyBlueprint& enemies, EnemyPrefabFactory& factory)
        : spawners(spawners), enemies(enemies), factory(factory) {}

    void OnUpdate() override {
        WhenInitialized<InitializeEnemiesWithoutAggro>(
            [&](Entity owner, const InitializeEnemiesWithoutAggro& step) { Gather(owner, step); });
        WhenActivated<AddEnemyAggro>([&](Entity, const AddEnemyAggro& step) { Wake(step.TargetTag); });
        WhenActivated<CreateEnemy>([&](Entity, const CreateEnemy& step) {
            ForActive(step.TargetTag, [&](Entity target) { Create(target, step); });
        });
        WhenActivated<CreateSpawner>([&](Entity, const CreateSpawner& step) {
            ForTagged(step.TargetTag, [&](Entity target) { Create(target, step); });
        });
        WhenCompleted<DestroySpawner>([&](Entity, const DestroySpawner& step) {
            // Only the tag goes here. CleanupPoiContextSystem destroys the spawners once their
            // holder has neither this tag nor a PoiCommonComponent.
            ForTagged(step.TargetTag, [&](Entity target) { world.Remove<TemporarySpawnerTag>(target); });
        });
    }

private:
    // Null for an unknown id, which is logged; the callers then skip that enemy and carry on.
    const EnemyRecord* Find(Name id) const {
        const EnemyRecord* enemy = enemies.TryGetValue(id.ToString());
        if (!enemy) Log::Error("Blueprint {0} doesn't contain Id {1}", enemies.Table, id);
        return enemy;
    }

    // The target supplies only the place. The tag, the enemy lists and the ownership all go to the
    // step's owner, and CleanupPoiContextSystem destroys the listed enemies when that owner has no
    // AliveTag.
    void Gather(Entity owner, const InitializeEnemiesWithoutAggro& step) {
        const auto* row = spawners.TryGetValue(step.EnemySpawnerId.ToString());
        if (!row) return Log::Error("Blueprint {0} doesn't contain Id {1}", spawners.Table, step.EnemySpawnerId);
        ForLiving(step.TargetTag, [&](Entity target) {
            world.Add(owner, ContextRefId{step.TargetTag});
            // Remove the enemies of an earlier attempt.
            for (const EnemyRefBuffer& one : std::exchange(world.Ensure<EnemyRefBuffer>(owner), {}))
                world.Destroy(one.Value);
            // Emptied together with EnemyRefBuffer, because both lists are refilled in step and
            // the index below starts again at 0.
            world.Ensure<PoiEntityRef>(owner).clear();
            const Vector3 middle = PlaceOf(target);
            int index = 0;
            for (const ElementInfoRecord& element : row->ItemRecords) {
                const EnemyRecord* enemy = Find(element.ElementId);
                if (!enemy) continue;
                // The count is drawn once, in the loop's initializer; a draw of 0 creates nothing
                // for this element.
                for (int i = GlobalRandom::Range(element.MinCount, element.MaxCount); i > 0; --i) {
                    // The offsets fill a square, not a circle: with a SpawnRange of 3, a corner
                    // lies about 4.2 from the middle. Height is that of the target.
                    const float x = GlobalRandom::NextFloat(-element.SpawnRange, element.SpawnRange);
                    const float z = GlobalRandom::NextFloat(-element.SpawnRange, element.SpawnRange);
                    const Vector3 place = middle + Vector3{x, 0, z};
                    const Entity one = factory.CreateEntity(world, {*enemy, 1},
                                                            {step.EnemySpawnerId, place, element.ElementId, 5}, false);
                    world.Edit<LocalTransform>(one).Position = place;
                    world.Edit<EnemyAggroComponent>(one).CurrentPosition = place;
                    // The index equals the enemy's position in both EnemyRefBuffer and
                    // PoiEntityRef, so the two lists must be appended to once for each enemy and
                    // in the same order.
                    world.Add(one, PoiOwnerComponent{owner, index++});
                    // The entry records level 1 and a range of 5 for every enemy, whatever
                    // SpawnRange its element was scattered with.
                    world.Edit<EnemyRefBuffer>(owner).push_back(
                        {{.Id = element.ElementId, .Level = 1, .SpawnRange = 5}, one, step.EnemySpawnerId});
                    world.Edit<PoiEntityRef>(owner).push_back({one});
                }
            }
        });
    }

    // Targets without a crowd are passed over. The entries stay in the buffer after waking, since
    // the clean-up still needs them to destroy the enemies.
    void Wake(Name tag) {
        ForActive(tag, [&](Entity target) {
            const auto* crowd = world.Find<EnemyRefBuffer>(target);
            if (!crowd) return;
            // Walks a copy of the buffer, so the list being read is independent of the changes
            // made to the world.
            for (const EnemyRefBuffer& one : Buffer<EnemyRefBuffer>(*crowd)) world.Remove<DisableAggroTag>(one.Value);
        });
    }

    // Replaces the target's single enemy. If the target was itself spawned for something, its
    // owner also becomes the owner of the new enemy, so that counts and kills are kept in one
    // place.
    void Create(Entity target, const CreateEnemy& step) {
        const EnemyRecord* enemy = Find(step.EnemyStatId);
        if (!enemy) return;
        const auto* spawned = world.Find<PoiOwnerComponent>(target);
        const Entity owner = spawned ? spawned->Owner : target;
        const Vector3 place = PlaceOf(target);
        const Entity one =
            factory.CreateEntity(world, {*enemy, step.EnemyLevel}, {step.EnemyStatId, place, step.EnemyStatId});
        world.Edit<LocalTransform>(one).Position = place;
        const auto* state = world.Find<SpawnerStateComponent>(owner);
        // Counts one more spawned entity and marks the owner as not cleared: a count of 2 becomes
        // 3, and an owner without state starts at 1. If the owner is a spawner in a POI's list,
        // this keeps ClearEnemyTag unmet.
        world.Add(owner, SpawnerStateComponent{(state ? state->EntitySpawnedCount : 0) + 1, false});
        // EnemyReference holds one entity. Overwriting it without this would leave the earlier
        // enemy out of the clean-up's reach.
        if (const auto* earlier = world.Find<EnemyReference>(target)) world.Destroy(earlier->EnemyEntity);
        world.Add(target, EnemyReference{one});
        // TrackEnemyKillCountSystem follows this link from the dead enemy to the owner and reads
        // the ContextRefId there, so both components are needed for a kill to count.
        world.Add(one, PoiOwnerComponent{owner});
        world.Add(owner, ContextRefId{step.TargetTag}); // its death counts as a kill for the POI
    }

    // Creates the spawner as an entity of its own at the target's place and carries the POI's tag
    // on it, not on the target.
    void Create(Entity target, const CreateSpawner& step) {
        const Vector3 place = PlaceOf(target);
        const CommonSpawnerData data{step.SpawnerId, place, true};
        const Entity spawner = world.Create(LocalTransform{place}, WorldTransform{}, TagComponent{step.SpawnerId},
                                            ContextRefId{step.TargetTag});
        if (step.IsWaveSpawner) {
            world.Add(spawner, WaveSpawnerComponent{data});
        } else {
            const auto* poi = world.Find<PoiCommonComponent>(target);
            // Only this kind of spawner is told the area; the name is empty when the target is no
            // POI.
            world.Add(spawner, EntitySpawnerComponent{data, poi ? poi->AreaId : Name()});
        }
        // The two lists serve different ends: this one, created on demand, lets the clean-up
        // destroy the spawner, while PoiSpawnerEntityRef is extended only where the target already
        // has it and is what ClearEnemyTag checks.
        world.Ensure<QuestContextSpawnerRef>(target).push_back({spawner});
        if (auto* spawners = world.TryEdit<PoiSpawnerEntityRef>(target)) spawners->push_back({spawner});
        // Without this tag, a target that is no POI would lose the new spawner to
        // CleanupPoiContextSystem.
        if (step.IsTemporarySpawner) world.Add(target, TemporarySpawnerTag{});
    }

    const POISpawnerBlueprint& spawners;
    const EnemyBlueprint& enemies;
    EnemyPrefabFactory& factory;
};

} // namespace

// AddEnemyAggro is registered for two kinds of action, the others for one. The words of the types
// with an Override are the same as their Type, so change both together.
void RegisterFoesOfPlaces(SystemList& systems) {
    using Active = ITaskActiveActionComponentConverter;
    using Complete = ITaskCompleteActionComponentConverter;
    AddTaskWord<AddEnemyAggro, Active, Complete>("AddEnemyAggro");
    AddTaskWord<CreateEnemy, Active>("CreateEnemy");
    AddTaskWord<CreateSpawner, Active>("CreateSpawner");
    AddTaskWord<DestroySpawner, Complete>("DestroySpawner");
    AddTaskWord<InitializeEnemiesWithoutAggro, ITaskInitializeComponentConverter>("InitializeEnemiesWithoutAggro");
    systems.Add<BringEnemiesSystem>();
}

} // namespace Game
