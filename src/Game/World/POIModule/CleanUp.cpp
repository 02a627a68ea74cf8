// Destroys what was created for a POI (NPCs, enemies, locks, spawners, plates):
//
//     the POI fails, or is completed and stays   locks, spawners
//     the POI is destroyed                       everything
//
// References are clean-up components: a destroyed POI remains as a shell until its last reference is removed. An entity
// with references that is no POI is treated like a destroyed one.

#include "Foundation/REDIzar/Groups.h"
#include "Foundation/TaskModule/TaskBase.h"
#include "Game/World/POIModule/POIModule.h"

namespace Game {

namespace {

struct CleanupPoiContextSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>.Last();

    void OnUpdate() override {
        Clear<Without<PoiCommonComponent>>(&NpcEntityRef::Entity);
        Clear<Without<PoiCommonComponent>>(&LockBuffer::LockEntity);
        Clear<Without<PoiCommonComponent>>(&PlateEntity::Plate);
        Clear<Without<PoiCommonComponent, TemporarySpawnerTag>>(&QuestContextSpawnerRef::SpawnerRef);
        // Passive enemies stay as long as the entity they were created around.
        Clear<Without<AliveTag>>(&EnemyRefBuffer::Value);
        ForEach<Without<PoiCommonComponent>>([&](Entity who, const EnemyReference& enemy) {
            Commands<BeginInitialization>().Destroy(enemy.EnemyEntity);
            Commands<BeginInitialization>().Remove<EnemyReference>(who);
        });

        Clear<With<ProductionPhase>>(&LockBuffer::LockEntity);
        Clear<With<ProductionPhase>>(&QuestContextSpawnerRef::SpawnerRef);
        Clear<With<PoiCommonComponent, FailedState>>(&LockBuffer::LockEntity);
        Clear<With<PoiCommonComponent, FailedState>>(&QuestContextSpawnerRef::SpawnerRef);
    }

private:
    template<class Which, class Reference> void Clear(Entity Reference::*made) {
        ForEach<Which>([&](Entity who, const Buffer<Reference>& references) {
            CommandBuffer& commands = Commands<BeginInitialization>();
            for (const Reference& reference : references) commands.Destroy(reference.*made);
            commands.Remove<Reference>(who);
        });
    }
};

} // namespace

void RegisterPoiCleanUp(SystemList& systems) { systems.Add<CleanupPoiContextSystem>(); }

} // namespace Game
