// Prefab pool: everything that spawners can create is built once in advance.

#include "Engine/Base/Log.h"
#include "Foundation/REDIzar/Groups.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"

namespace Game {

namespace {

// Makes enemies for both kinds of spawner. The two CreateEntity overloads differ in where level
// and range come from, and in the last value of the home, which is set for wave enemies.
class EnemyPOIEntityFactory final : public IPOIElementEntityFactory, public IPOIWaveEntityFactory {
public:
    EnemyPOIEntityFactory(const EnemyBlueprint& enemies, EnemyPrefabFactory& factory)
        : enemies(enemies), factory(factory) {}
    bool CanHandle(const std::string& id) const override { return enemies.ContainsKey(id); }
    // Lower numbers are asked first, so an id that is both an enemy and a wave spawner becomes an
    // enemy.
    int Priority() const override { return 100; }
    Entity CreateEntity(World& world, const ElementInfoBuffer& element, const CommonSpawnerData& spawner,
                        Name) override {
        return Create(world, element.Level, {spawner.Id, spawner.Position, element.Id, element.SpawnRange});
    }
    Entity CreateEntity(World& world, const WaveSpawnerInfoBuffer& wave, const CommonSpawnerData& spawner) override {
        return Create(world, wave.Level, {spawner.Id, spawner.Position, wave.EnemyId, wave.Range, true});
    }

private:
    Entity Create(World& world, int level, const EnemyHome& home) {
        return factory.CreateEntity(world, {enemies.GetDataById(home.Id.ToString()), level, true}, home);
    }
    const EnemyBlueprint& enemies;
    EnemyPrefabFactory& factory;
};

// A wave spawner that is spawned itself, and starts its first wave at once.
class WaveSpawnerPOIEntityFactory final : public IPOIElementEntityFactory {
public:
    explicit WaveSpawnerPOIEntityFactory(const WaveSpawnerBlueprint& waves) : waves(waves) {}
    bool CanHandle(const std::string& id) const override { return waves.ContainsKey(id); }
    int Priority() const override { return 300; }
    Entity CreateEntity(World& world, const ElementInfoBuffer& element, const CommonSpawnerData&, Name) override {
        // The element id serves as the id of the wave row. The entity has no SpawnPointInitedTag,
        // so a copy of it is set up by SetPOIFromBlueprintSystem like a placed one, and
        // EnableOnCreated makes Finish enable it.
        return world.Create(LocalTransform{}, WorldTransform{}, TagComponent{"waveSpawner"},
                            WaveSpawnerComponent{{.Id = element.Id, .EnableOnCreated = true}}, TemplateTag{});
    }

private:
    const WaveSpawnerBlueprint& waves;
};

// On a spawner whose prefabs exist.
struct SpawnerPrefabsLoaded {};

// Takes spawners that are set up but not yet marked as loaded. A prefab is made once for its key,
// with the data of the first spawner that asks, and later spawners share it. The prefabs hang
// under one holder entity, which WaveSpawnSystem searches for.
class InitPOIPrefabPool final : public System {
public:
    static constexpr auto Order = In<GameAbilityInitializeSystemGroup>.First();

    InitPOIPrefabPool(std::vector<std::shared_ptr<IPOIElementEntityFactory>> elements,
                      std::vector<std::shared_ptr<IPOIWaveEntityFactory>> waves)
        : elements(std::move(elements)), waves(std::move(waves)) {
        // The plain names are the parameters, already moved from, so this-> is needed. A stable
        // sort keeps factories of equal priority in the order they were given.
        std::ranges::stable_sort(this->elements, {}, [](auto& factory) { return factory->Priority(); });
        std::ranges::stable_sort(this->waves, {}, [](auto& factory) { return factory->Priority(); });
    }

    void OnCreate() override {
        pool = world.Create(EntityName{"POIEntityPrefabHolder"}, LocalTransform{}, WorldTransform{}, PoiPrefabPool{});
    }

    void OnUpdate() override {
        ForEach<With<SpawnPointInitedTag>, Without<SpawnerPrefabsLoaded>>(
            [&](Entity who, const EntitySpawnerComponent& spawner, const Buffer<ElementInfoBuffer>& list) {
                // Reads a copy of the list, because making a prefab creates entities and adds
                // components during the loop, which can move the buffer.
                for (const ElementInfoBuffer& element : Buffer<ElementInfoBuffer>(list)) {
                    Make(elements, element.PrefabId, element.Id, [&](IPOIElementEntityFactory& factory) {
                        return factory.CreateEntity(world, element, spawner.CommonSpawnerData, spawner.ZoneId);
                    });
                }
                // Set even if a prefab failed, so this spawner does not repeat the attempt and its
                // warning at the next update.
                world.Add(who, SpawnerPrefabsLoaded{});
            });
        ForEach<With<SpawnPointInitedTag>, Without<SpawnerPrefabsLoaded>>(
            [&](Entity who, const WaveSpawnerComponent& spawner, const Buffer<WaveSpawnerInfoBuffer>& list) {
                for (const WaveSpawnerInfoBuffer& wave : Buffer<WaveSpawnerInfoBuffer>(list)) {
                    Make(waves, wave.PrefabId, wave.EnemyId, [&](IPOIWaveEntityFactory& factory) {
                        return factory.CreateEntity(world, wave, spawner.CommonSpawnerData);
                    });
                }
                world.Add(who, SpawnerPrefabsLoaded{});
            });
    }

private:
    // The first factory that handles the id creates the prefab.
    template<class Factories, class Create> void Make(Factories& factories, Name key, Name id, Create create) {
        // If two spawners list "wolf3", the second one ends here.
        if (world.Get<PoiPrefabPool>(pool).Find(key)) return;
        auto factory = std::ranges::find_if(factories, [&](auto& one) { return one->CanHandle(id.ToString()); });
        Entity made;
        try {
            // With no factory, or one that returns no entity, made stays empty and the warning
            // below is logged. Nothing enters the pool then, so another spawner with the same key
            // tries again.
            if (factory != factories.end()) made = create(**factory);
        } catch (const std::exception& error) { // other elements of the spawner are created all the same
            return Log::Warning("{0} cannot be made: {1}", id, error.what());
        }
        if (!made) return Log::Warning("No factory found for POI element: {0}", id);
        world.Add(made, Parent{pool});
        // The pool is fetched anew after the prefab is made, since a reference taken earlier could
        // have become stale.
        world.Edit<PoiPrefabPool>(pool).EntityNameToPrefab.emplace(key, made);
    }

    std::vector<std::shared_ptr<IPOIElementEntityFactory>> elements;
    std::vector<std::shared_ptr<IPOIWaveEntityFactory>> waves;
    Entity pool;
};

} // namespace

void RegisterSpawnerTemplates(SystemList& systems) { systems.Add<InitPOIPrefabPool>(); }

void InstallPOISpawnerSystemScene(Container& scene) {
    // Bound to both interfaces, so it appears in both lists of InitPOIPrefabPool. The wave spawner
    // factory joins the element list alone, so it is not asked for the rows of a wave.
    scene.BindInterfacesAndSelf<EnemyPOIEntityFactory, IPOIElementEntityFactory, IPOIWaveEntityFactory>();
    scene.BindInterfacesAndSelf<WaveSpawnerPOIEntityFactory, IPOIElementEntityFactory>();
}

} // namespace Game
