/*
 * Closes locked zones to the eye and to the feet, in two halves that share only the region and
 * zone ids. The converters store the lamps' positions on the section and create a separate entity
 * with the closed ground. FogSystem keeps one record per zone section, builds the Dim from the
 * stored lamps, and on UnlockZoneSignal opens the Dim and destroys the ground entity.
 */
#include "Game/Play/Map/ZoneLocks.h"

#include "Engine/Navigation/Ground.h"
#include "Engine/Render/Dim.h"
#include "Engine/Scene/EntityScene.h"
#include "Game/Play/Map/RegionGate.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/World/WorldController/Groups.h"
#include "Game/World/WorldMap/WorldMap.h"

namespace Game {

namespace {

// The part of a locked zone that is not walkable: all but the strip on which its lamps stand.
std::vector<Vector3> ClosedGround(Vector3 min, Vector3 max, const std::vector<Vector3>& lamps) {
    constexpr float room = 4; // metres behind a lamp
    for (Vector3 lamp : lamps) {
        // Distances to the four edges; the smallest tells at which edge the lamp stands, and only
        // that edge moves inwards. In a zone from -40 to 40 on both axes, a lamp at x 33.4, z -2.6
        // gives 73.4, 6.6, 37.4 and 42.6, so max.x becomes 29.4. On a tie the first edge in this
        // order wins.
        const float ways[] = {lamp.x - min.x, max.x - lamp.x, lamp.z - min.z, max.z - lamp.z};
        switch (std::ranges::min_element(ways) - ways) {
        case 0: min.x = lamp.x + room; break;
        case 1: max.x = lamp.x - room; break;
        case 2: min.z = lamp.z + room; break;
        default: max.z = lamp.z - room;
        }
    }
    // The corners go round the rectangle at height 0. Without lamps it is the whole zone.
    return {{min.x, 0, min.z}, {max.x, 0, min.z}, {max.x, 0, max.z}, {min.x, 0, max.z}};
}

// Creates a Dim over each locked zone. When the zone is unlocked, removes the Dim and the obstacle.
class FogSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    FogSystem(UserCommonManager& common, SignalBus& signals) : common(common), signals(signals) {}

    void OnCreate() override {
        subscriptions += signals.Subscribe<UnlockZoneSignal>([this](const UnlockZoneSignal& zone) { Open(zone); });
    }
    void OnDestroy() override {
        subscriptions.Clear();
        // The Dims are objects of their own, so dropping the records alone would leave them in the
        // scene.
        for (Fog& fog : fogs) Lift(fog);
    }

    void OnUpdate() override {
        // Lift returns true in every case, so one expression destroys the Dim and erases its
        // record. A section that comes back as a new entity gets a new record and a new unlock
        // check.
        std::erase_if(fogs, [&](Fog& fog) { return !world.Exists(fog.Section) && Lift(fog); }); // unloaded
        ForEach([&](Entity section, const ZoneBlobComponent& zone) {
            if (std::ranges::find(fogs, section, &Fog::Section) != fogs.end()) return;
            // Unlocked zones get a record too, so that the unlock state is looked up once per
            // section and not in each update. The record must be added before Cover is called,
            // which fills it in through fogs.back().
            fogs.push_back({section, zone.RegionId, zone.ZoneId, {}, {}});
            if (!common.IsZoneUnlock(zone.ZoneId.ToString(), zone.RegionId.ToString()))
                Cover(section, zone, fogs.back());
        });
    }

private:
    struct Fog {
        Entity Section;
        Name RegionId, ZoneId;
        Ref<Dim> Cover; // null over an unlocked zone
        // World position from which the Dim opens: the last lamp of the section, or the middle of
        // the zone if it has none.
        Vector3 Lamp;
    };

    static bool Lift(const Fog& fog) {
        if (fog.Cover) fog.Cover->Owner().Destroy();
        return true;
    }

    void Cover(Entity section, const ZoneBlobComponent& zone, Fog& fog) {
        const Vector3 middle = (zone.Min + zone.Max) / 2, size = zone.Max - zone.Min;
        Object& object = Object::Create(Format("Dim_{0}", zone.ZoneId.View()));
        object.SetPosition(middle);
        Dim& dim = object.Add<Dim>();
        dim.Size = {size.x, size.z};
        Vector3 lamp = middle;
        if (const auto* lamps = world.Find<UnlockPointPlace>(section)) {
            for (const UnlockPointPlace& one : *lamps) {
                lamp = one.Position;
                // Relative to the middle, where the Dim's object stands: with the middle at x -80,
                // a lamp at x -46.6 is stored as 33.4.
                dim.Lamps.push_back({lamp.x - middle.x, lamp.z - middle.z});
            }
        }
        fog.Cover = dim;
        fog.Lamp = lamp;
    }

    void Open(const UnlockZoneSignal& zone) {
        constexpr float lighting = 1.05f; // seconds of the lamp's animation
        for (Fog& fog : fogs) {
            // Both ids must match. The record stays in the list afterwards, so OnUpdate doesn't
            // cover the zone again.
            if (fog.Cover && fog.ZoneId == Name(zone.ZoneId) && fog.RegionId == Name(zone.RegionId))
                fog.Cover->OpenFrom(fog.Lamp, lighting);
        }
        ForEach([&](Entity cover, const ZoneCoverComponent& of) {
            if (of.ZoneId == Name(zone.ZoneId) && of.RegionId == Name(zone.RegionId))
                Commands<EndSimulation>().Destroy(cover);
        });
    }

    UserCommonManager& common;
    SignalBus& signals;
    Subscriptions subscriptions;
    std::vector<Fog> fogs;
};

} // namespace

void RegisterZoneStreaming(SystemList& systems);

void InstallZoneLocks(Container& project) {
    RegisterRegionGate();
    RegisterComponents<UnlockPoint>();
    SystemList& systems = project.Resolve<SystemList>();
    systems.Add<FogSystem>();
    RegisterZoneStreaming(systems);
    // The same lamp has two converters: this one leaves its position on the section for Cover, the
    // next one makes the lamp's own entity. Ensure lets several lamps share one list.
    AddSectionConverter<UnlockPointAuthoring>([](const UnlockPointAuthoring& lamp, World& world, Entity section) {
        world.Ensure<UnlockPointPlace>(section).push_back({lamp.Owner().Position()});
    });
    AddConverter<UnlockPointAuthoring>([](const UnlockPointAuthoring&, Conversion& to) {
        const auto* zone = to.Source.GetInParents<ZoneDefinitionAuthoring>(true);
        // The ids of the surrounding zone say what the lamp unlocks, so a lamp can't be converted
        // without one.
        if (!zone) throw Error("it stands in no zone");
        const auto* point = to.Source.Get<PointMono>();
        to.Add(UnlockZonePointComponent{zone->RegionId, zone->ZoneId, point ? Name(point->Id) : Name()},
               AddressablePathComponent{"UnlockPoint"});
    });
    AddConverter<ZoneDefinitionAuthoring>(
        [common = Lazy<UserCommonManager>(project)](const ZoneDefinitionAuthoring& zone, Conversion& to) {
            // A zone that is already unlocked at conversion gets no obstacle, so nothing has to be
            // removed later.
            if (common->IsZoneUnlock(zone.ZoneId, zone.RegionId)) return;
            std::vector<Vector3> lamps;
            for (auto* lamp : zone.Owner().GetAllInChildren<UnlockPointAuthoring>(true))
                lamps.push_back(lamp->Owner().Position());
            // Size.y is the extent along z. A size of 80 by 60 around -80, 0, 80 reaches from
            // -120, 0, 50 to -40, 0, 110.
            const Vector3 middle = zone.Owner().Position(), half{zone.Size.x / 2, 0, zone.Size.y / 2};
            // An extra entity, so that Open can destroy the obstacle and leave the rest of the
            // zone alone.
            to.CreateExtra(LocalTransform{}, WorldTransform{}, ZoneCoverComponent{zone.RegionId, zone.ZoneId},
                           GroundPiece{{}, {ClosedGround(middle - half, middle + half, lamps)}});
        });
}

} // namespace Game
