#pragma once
// The doors of the spawners, and who makes what they ask for. A new kind of thing that can be spawned is one more
// factory, bound in the play scene:
//
//     scene.BindInterfacesAndSelf<DungeonPOIEntityFactory, IPOIElementEntityFactory>();
//
// In a region's scene a spawner stands with the trigger that wakes it; the object's name is its row:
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
// Both make templates; none when they cannot.
struct IPOIElementEntityFactory : IPOIEntityFactory {
    virtual Entity CreateEntity(World& world, const ElementInfoBuffer& element, const CommonSpawnerData& spawner,
                                Name zoneId) = 0;
};
struct IPOIWaveEntityFactory : IPOIEntityFactory {
    virtual Entity CreateEntity(World& world, const WaveSpawnerInfoBuffer& wave, const CommonSpawnerData& spawner) = 0;
};

// On the object of a spawner. It wakes while the camera is within the radius.
struct SpawnerAuthoring : Component {
    std::string ZoneId;
    float Radius = 16;
    bool OneTime = false; // once awake, it stays so
    REFLECT(SpawnerAuthoring, ZoneId, Radius, OneTime)
};
struct WaveSpawnerAuthoring : Component {};

// Steps that others stand before or behind.
struct SetPOIFromBlueprintSystem;
struct EntitySpawnerSystem;
struct PendingSpawnSystem;
class WaveSpawnSystem;

void InstallPOISpawnerSystem(Container& project);
void InstallPOISpawnerSystemScene(Container& scene);

} // namespace Game
