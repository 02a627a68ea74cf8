#pragma once
// What the maps show of a region, and which of its points the hero knows. A region's scene says it beside its things:
//
//     Zone_2 section=2 position=0,0,80  ZoneDefinitionAuthoring RegionId=1 ZoneId=2
//         lamp < ZoneLamp position=1.7,0,-35  PointMono Id=Lamp_2 PointType=Teleport

#include "Engine/Entities/World.h"
#include "Engine/Inject/Container.h"
#include "Engine/Scene/Component.h"
#include "Game/World/WorldMap/Components.h"
#include "Game/World/WorldMap/Signals.h"

namespace Game {

struct ZoneDefinitionAuthoring : Component {
    std::string RegionId, ZoneId;
    Vector2 Size{80, 80}; // metres, around the object
    REFLECT(ZoneDefinitionAuthoring, RegionId, ZoneId, Size)
};
struct PointMono : Component {
    std::string Id; // in the save
    PointTypeOption PointType = PointTypeOption::Teleport;
    bool DefaultSeen = false;
    float Radius = 3.2f; // how near the hero comes to know it
    REFLECT(PointMono, Id, PointType, DefaultSeen, Radius)
};

// Where all points of these zones lie on a map whose middle is (0, 0).
struct WorldMapBoundCalculator {
    Vector3 Min, Max;

    void Add(const ZoneBlobComponent& zone);
    Vector2 Convert3DTo2D(Vector3 place, Vector2 mapSize) const;
};

// The point that the player follows; there is one at a time.
class WorldMapRuntimeManager {
public:
    explicit WorldMapRuntimeManager(const SignalBus& signals) : signals(signals) {}

    bool HasTrackPoint(const std::string& id) const { return !id.empty() && id == trackedId; }
    // An entity marks it until the hero is there.
    void AddTrackingPoint(World& world, const TrackingPointSignal& point);
    void RemoveTrackingPoint(World& world);

private:
    const SignalBus& signals;
    std::string trackedId;
    Entity mark;
};

void InstallWorldMap(Container& project);
void InstallWorldMapScene(Container& scene);

} // namespace Game
