#pragma once
// Zones and map points of a region, and which points the hero has discovered. Defined in the region's scene:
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
    std::string Title;   // text key for the map; empty: the zone's name
    float Radius = 3.2f; // metres: within it the hero discovers the point
    REFLECT(PointMono, Id, PointType, DefaultSeen, Title, Radius)
};

// Converts world positions into map positions; (0, 0) is the map's centre.
struct WorldMapBoundCalculator {
    Vector3 Min, Max;

    void Add(const ZoneBlobComponent& zone);
    Vector2 Convert3DTo2D(Vector3 place, Vector2 mapSize) const;
};

// Tracking of one map point at a time.
class WorldMapRuntimeManager {
public:
    static constexpr auto LinkTarget = "Quest"; // id of a point that a deep link has chosen

    explicit WorldMapRuntimeManager(const SignalBus& signals) : signals(signals) {}

    bool HasTrackPoint(const std::string& id) const { return !id.empty() && id == trackedId; }
    bool HasChosenPoint() const { return !trackedId.empty() && trackedId != LinkTarget; } // by the player, on the map
    // Creates an entity that marks the point until the hero arrives.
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
