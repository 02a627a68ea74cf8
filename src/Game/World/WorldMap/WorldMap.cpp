/*
 * Turns the zones and points placed in a region's scene into entity data, then lets the hero
 * discover points and ends tracking on arrival. The converters write each point twice: into a list
 * on the section, and as a trigger entity of its own. CheckToSaveSeenPoint reads the events of
 * those triggers, has the discovery recorded and tags the entity as done. The tracked point is
 * marked by a separate entity that WorldMapRuntimeManager creates and destroys, firing a signal at
 * either end.
 */
#include "Game/World/WorldMap/WorldMap.h"

#include "Engine/Scene/EntityScene.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/POIModule/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

void WorldMapBoundCalculator::Add(const ZoneBlobComponent& zone) {
    // Equal corners mean that no zone was added yet, so the first one is taken as it is instead of
    // being merged with the initial corners.
    const bool isFirst = Min == Max;
    Min = isFirst ? zone.Min : Vector3{std::min(Min.x, zone.Min.x), 0, std::min(Min.z, zone.Min.z)};
    Max = isFirst ? zone.Max : Vector3{std::max(Max.x, zone.Max.x), 0, std::max(Max.z, zone.Max.z)};
}

Vector2 WorldMapBoundCalculator::Convert3DTo2D(Vector3 place, Vector2 mapSize) const {
    // Without zones there is no span to divide by. Otherwise, with x from -40 to 40 and a map 800
    // wide, x = 20 gives 800 * (60 / 80 - 0.5) = 200. Places outside the bounds are not clamped.
    if (Min == Max) return {};
    return {mapSize.x * ((place.x - Min.x) / (Max.x - Min.x) - 0.5f),
            mapSize.y * ((place.z - Min.z) / (Max.z - Min.z) - 0.5f)};
}

namespace {

struct TrackedPointTag {}; // on the entity that marks the tracked point

// Discovers map points that the hero enters, and ends tracking when he arrives.
class CheckToSaveSeenPoint final : public System {
public:
    static constexpr auto Order = In<WayfarFixedUpdateGroup>;

    CheckToSaveSeenPoint(UserCommonManager& common, ToastMessageService& toasts, WorldMapRuntimeManager& tracking)
        : common(common), toasts(toasts), tracking(tracking) {}

    void OnUpdate() override {
        ForEach<With<OnStatefulTriggerTag>, Without<UnlockTag>>(
            [&](Entity who, const WorldMapPointComponent& point, const Buffer<StatefulTriggerEvent>& events) {
                // A point in a locked zone stays untagged, so it is tried again on a later update
                // while the hero stands in it.
                if (!HeroStandsIn(world, who, events) ||
                    !common.IsZoneUnlock(point.ZoneId.ToString(), point.RegionId.ToString()))
                    return;
                // False for a point that was not newly unlocked: it gets no toast, but is tagged
                // all the same so that later updates skip it.
                const bool isNew = common.TryUnlockPoint(point.Id.ToString());
                if (isNew && world.Has<TeleportPointComponent>(who)) toasts.ShowText(Texts::ToastMesUnlockTeleport);
                world.Add(who, UnlockTag{});
            });
        // Only noted inside the loop: RemoveTrackingPoint destroys the very entity that is being
        // visited.
        bool isThere = false;
        ForEach<With<OnStatefulTriggerTag, TrackedPointTag>>(
            [&](Entity who, const Buffer<StatefulTriggerEvent>& events) {
                isThere |= HeroStandsIn(world, who, events);
            });
        if (isThere) tracking.RemoveTrackingPoint(world);
    }

private:
    UserCommonManager& common;
    ToastMessageService& toasts;
    WorldMapRuntimeManager& tracking;
};

} // namespace

void WorldMapRuntimeManager::AddTrackingPoint(World& world, const TrackingPointSignal& point) {
    // Ends the previous tracking first; otherwise its mark would stay in the world with nothing
    // referring to it. Listeners thus hear of the old point's end before the new one's start.
    RemoveTrackingPoint(world);
    trackedId = point.Id;
    mark = world.Create(LocalTransform{point.Position}, WorldTransform{Matrix4::Trs(point.Position, {}, 1)},
                        TrackedPointTag{}, TrackingIndicatorTargetTag{.CancelTime = -1});
    AddHeroTrigger(world, mark, PhysicsCollider::Sphere({}, 2.5f));
    signals.Fire(point);
}

void WorldMapRuntimeManager::RemoveTrackingPoint(World& world) {
    // Makes repeated calls harmless: the signal is fired once for each tracking.
    if (trackedId.empty()) return;
    world.Destroy(std::exchange(mark, {}));
    // The id is cleared before the signal goes out, so a listener that asks HasTrackPoint already
    // gets false.
    signals.Fire(UnTrackPointSignal{std::exchange(trackedId, {})});
}

void InstallWorldMap(Container& project) {
    project.DeclareSignal<CloseWorldMapSignal, TrackingPointSignal, UnTrackPointSignal>();
    project.Resolve<SystemList>().Add<CheckToSaveSeenPoint>();
    AddSectionConverter<ZoneDefinitionAuthoring>([](const ZoneDefinitionAuthoring& zone, World& world, Entity section) {
        // Size.y runs along the world's z axis. A zone of 80 by 80 at (0, 0, 80) reaches from -40
        // to 40 in x and from 40 to 120 in z.
        const Vector3 middle = zone.Owner().Position(), half{zone.Size.x / 2, 0, zone.Size.y / 2};
        world.Add(section, ZoneBlobComponent{zone.RegionId, zone.ZoneId, middle - half, middle + half});
    });
    AddSectionConverter<PointMono>([](const PointMono& point, World& world, Entity section) {
        world.Ensure<InteractivePointBlob>(section).push_back(
            {point.Id, point.Owner().Position(), point.PointType, point.DefaultSeen, point.Title});
    });
    AddConverter<PointMono>([](const PointMono& point, Conversion& to) {
        const Vector3 place = to.Source.Position();
        const auto* zone = to.Source.GetInParents<ZoneDefinitionAuthoring>(true);
        WorldMapPointComponent known{point.Id, {}, {}, place};
        // A point outside any zone keeps empty ids. The comma puts both assignments under the
        // condition.
        if (zone) known.RegionId = zone->RegionId, known.ZoneId = zone->ZoneId;
        // An entity of its own, because the object at this point may have another collider.
        const Entity self = to.CreateExtra(LocalTransform{place}, WorldTransform{}, known);
        // This component decides whether discovery shows the teleport toast, so points seen from
        // the start go without it.
        if (point.PointType == PointTypeOption::Teleport && !point.DefaultSeen)
            to.Into.Add(self, TeleportPointComponent{});
        AddHeroTrigger(to.Into, self, PhysicsCollider::Sphere({}, point.Radius));
    });
}

// Bound per scene, because the mark refers to an entity of that scene's world.
void InstallWorldMapScene(Container& scene) { scene.Bind<WorldMapRuntimeManager>(); }

} // namespace Game
