#pragma once
// Installs the spawner systems. A new kind of spawned entity needs a factory, bound in the play scene:
//
//     scene.BindInterfacesAndSelf<DungeonPOIEntityFactory, IPOIElementEntityFactory>();
//
// In a region's scene a spawner is an object named like its row. Its trigger is created with it:
//
//     Spawner_Meadow_1 position=8,0,-14  SpawnerAuthoring ZoneId=1

#include "Engine/Inject/Container.h"
#include "Engine/Scene/Component.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

struct IPOIEntityFactory {
    virtual ~IPOIEntityFactory() = default;
    virtual bool CanHandle(const std::string& id) const = 0;
    virtual int Priority() const = 0; // lower ones are asked first
};
// Both create prefabs, or return no entity.
struct IPOIElementEntityFactory : IPOIEntityFactory {
    virtual Entity CreateEntity(World& world, const ElementInfoBuffer& element, const CommonSpawnerData& spawner,
                                Name zoneId) = 0;
};
struct IPOIWaveEntityFactory : IPOIEntityFactory {
    virtual Entity CreateEntity(World& world, const WaveSpawnerInfoBuffer& wave, const CommonSpawnerData& spawner) = 0;
};

// On the object of a spawner, which is active while the camera is within `Radius` metres.
struct SpawnerAuthoring : Component {
    std::string ZoneId;
    float Radius = 16;
    bool OneTime = false; // stays active once the camera was near
    REFLECT(SpawnerAuthoring, ZoneId, Radius, OneTime)
};
struct WaveSpawnerAuthoring : Component {};

// Systems that others name in `Before` or `After`.
struct SetPOIFromBlueprintSystem;
struct EntitySpawnerSystem;
struct PendingSpawnSystem;
class WaveSpawnSystem;

void InstallPOISpawnerSystem(Container& project);
void InstallPOISpawnerSystemScene(Container& scene);

} // namespace Game
