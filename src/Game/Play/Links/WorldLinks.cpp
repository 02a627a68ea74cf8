// Deep links to enemies, POIs, dropped items and locked zones in the open world.

#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Play/Links/CameraTrip.h"
#include "Game/Play/Links/Handlers.h"
#include "Game/Play/Map/Components.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Game/World/WorldMap/WorldMap.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

namespace {

constexpr auto NoTarget = "toast_mes_no_available_target";

// A link that also tracks its target: an arrow at the hero's feet points to it until he arrives.
template<class Data> class GuidedLink : public WorldLink<Data> {
public:
    using WorldLink<Data>::WorldLink;

protected:
    void MoveTo(Vector3 place, const BaseDeepLinkModel& data) {
        auto* ways = InjectionUtils::GetCurrentContainer().TryResolve<WorldMapRuntimeManager>();
        if (World* world = ways ? CameraTrip::CurrentWorld() : nullptr)
            ways->AddTrackingPoint(*world, {"Quest", place});
        WorldLink<Data>::MoveTo(place, data);
    }
};

// Searches the spawners of the current region, loaded or not, for enemies and POIs that are available now.
class SpawnerSearch {
public:
    SpawnerSearch(const POISpawnerBlueprint& spawners, const EnemyBlueprint& enemies, const MiscParam& params,
                  UserCommonManager& common)
        : spawners(spawners), enemies(enemies), params(params), common(common) {}

    // Calls f(row, info) for each spawner with a row in "POISpawner".
    template<class F> void ForEachSpawner(World& world, F&& f) const {
        world.ForEach([&](const Buffer<SpawnerInfo>& infos) {
            for (const SpawnerInfo& info : infos) {
                if (auto* row = spawners.TryGetValue(info.SpawnerId.ToString())) f(*row, info);
            }
        });
    }
    bool IsZoneOpen(Name zone) const {
        return zone.Empty() || common.IsZoneUnlock(zone.ToString(), common.CurrentRegionId());
    }
    // According to the save: not used up, and not on cooldown.
    bool IsReady(const POISpawnerRecord& row) const {
        return !IsUsedUp(row) && common.CheckSpawnerAvailable(row.Id, row.CoolDownTime);
    }
    bool HasAvailableEnemy(const POISpawnerRecord& row, const std::string& enemy) const {
        if (IsUsedUp(row)) return false;
        if (row.SpawnType == SpawnType::Group)
            return IsWanted(row, enemy) && (!row.HasCoolDown || common.CheckSpawnerAvailable(row.Id, row.CoolDownTime));
        int places = 0;
        for (const ElementInfoRecord& element : row.ItemRecords)
            places += IsEnemy(element, {}) ? std::max(element.MaxCount, element.MinCount) : 0;
        return std::ranges::any_of(row.ItemRecords, [&](const ElementInfoRecord& element) {
            if (!IsEnemy(element, enemy)) return false;
            if (!row.HasCoolDown) return true;
            for (int i = 0; i < places; ++i) {
                const std::string place = Format("{0}_{1}_{2}", row.Id, element.ElementId, i);
                if (common.CheckSpawnerAvailable(place, row.CoolDownTime)) return true;
            }
            return false;
        });
    }
    bool HasOnly(const POISpawnerRecord& row, const std::string& enemy) const {
        return std::ranges::all_of(row.ItemRecords, [&](const auto& element) { return IsEnemy(element, enemy); });
    }
    // For a loaded spawner: whether such an enemy is alive or about to spawn.
    static bool HasLivingEnemy(World& world, Entity spawner, const std::string& enemy) {
        if (!world.IsOn<ActivedPOIComponent>(spawner)) return false;
        const Name id = enemy;
        if (auto* spawned = world.Find<PoiEntityRef>(spawner)) {
            for (const PoiEntityRef& one : *spawned) {
                const auto* tag = world.Exists(one.Entity) ? world.Find<EnemyTag>(one.Entity) : nullptr;
                if (tag && !world.Has<DeathTag>(one.Entity) && (id.Empty() || tag->Id == id)) return true;
            }
        }
        auto* requests = world.Find<SpawnRequestBufferInfo>(spawner);
        return requests && std::ranges::any_of(*requests, [id](const SpawnRequestBufferInfo& request) {
                   return request.CanSpawn && (id.Empty() || request.ElementId == id);
               });
    }

private:
    bool IsUsedUp(const POISpawnerRecord& row) const { return row.FTUE && common.IsFTUEPointDone(row.Id); }
    bool IsEnemy(const ElementInfoRecord& element, const std::string& enemy) const {
        return enemies.ContainsKey(element.ElementId) && element.ElementId != params.DummyEnemyId &&
               (enemy.empty() || element.ElementId == enemy);
    }
    bool IsWanted(const POISpawnerRecord& row, const std::string& enemy) const {
        return std::ranges::any_of(row.ItemRecords, [&](const auto& element) { return IsEnemy(element, enemy); });
    }

    const POISpawnerBlueprint& spawners;
    const EnemyBlueprint& enemies;
    const MiscParam& params;
    UserCommonManager& common;
};

// Minimum search: the position nearest to `From`; the first one wins a tie.
struct Nearest {
    Vector3 From;
    std::optional<Vector3> Place{};
    void Consider(Vector3 place) {
        if (!Place || DistanceSquared(From, place) < DistanceSquared(From, *Place)) Place = place;
    }
};

// ---- Enemies

struct MoveToEnemyData : BaseDeepLinkModel {
    std::string EnemyId; // empty: any
    REFLECT_DERIVED(MoveToEnemyData, BaseDeepLinkModel, EnemyId)
};

class MoveToEnemyDeeplinkHandle : public GuidedLink<MoveToEnemyData> {
public:
    MoveToEnemyDeeplinkHandle(CameraTrip& trips, SpawnerSearch& search, ToastMessageService& toasts)
        : GuidedLink(trips), search(search), toasts(toasts) {}
    std::string_view Type() const override { return "moveToEnemy"; }

    Task<> ProcessInternal(MoveToEnemyData data) override {
        if (!IsCamMoving) FindAndMoveCam(data);
        return {};
    }

private:
    void FindAndMoveCam(const MoveToEnemyData& data) {
        World* world = CameraTrip::CurrentWorld();
        auto hero = world ? CameraTrip::HeroPosition(*world) : std::nullopt;
        if (!hero) return;
        std::unordered_map<Name, Entity> awake; // loaded spawners; others are judged by the save
        world->ForEach(
            [&](Entity who, const EntitySpawnerComponent& spawner) { awake[spawner.CommonSpawnerData.Id] = who; });
        Nearest sure{*hero}, likely{*hero}; // likely: unloaded, with several kinds of enemies
        search.ForEachSpawner(*world, [&](const POISpawnerRecord& row, const SpawnerInfo& info) {
            if (!search.IsZoneOpen(info.ZoneId)) return;
            auto spawner = awake.find(info.SpawnerId);
            const bool isThere = spawner != awake.end();
            if (isThere && !SpawnerSearch::HasLivingEnemy(*world, spawner->second, data.EnemyId)) return;
            if (!search.HasAvailableEnemy(row, data.EnemyId)) return;
            (isThere || search.HasOnly(row, data.EnemyId) ? sure : likely).Consider(info.Position);
        });
        const auto& place = sure.Place ? sure.Place : likely.Place;
        place ? MoveTo(*place, data) : toasts.ShowText(NoTarget);
    }

    SpawnerSearch& search;
    ToastMessageService& toasts;
};
class MoveToAnyEnemyClosestHandle final : public MoveToEnemyDeeplinkHandle {
public:
    using MoveToEnemyDeeplinkHandle::MoveToEnemyDeeplinkHandle;
    std::string_view Type() const override { return "moveToAnyEnemyClosest"; }
};

// ---- POIs

struct MoveToClosestPoiData : BaseDeepLinkModel {
    std::string PrefixType; // part of the POI's id; empty: any POI
    REFLECT_DERIVED(MoveToClosestPoiData, BaseDeepLinkModel, PrefixType)
};
struct MoveToPoiData : BaseDeepLinkModel {
    std::string POIId;
    bool OpenWorldMapIfNotFound = false;
    REFLECT_DERIVED(MoveToPoiData, BaseDeepLinkModel, POIId, OpenWorldMapIfNotFound)
};

// A POI is found by the id of its spawner, or of an element that the spawner creates.
template<class F> bool IsPlace(const POISpawnerRecord& row, F&& matches) {
    return matches(row.Id) || std::ranges::any_of(row.ItemRecords, matches, &ElementInfoRecord::ElementId);
}

class MoveToClosestPoiHandle final : public GuidedLink<MoveToClosestPoiData> {
public:
    MoveToClosestPoiHandle(CameraTrip& trips, SpawnerSearch& search, ToastMessageService& toasts)
        : GuidedLink(trips), search(search), toasts(toasts) {}
    std::string_view Type() const override { return "moveToClosestPoi"; }

    Task<> ProcessInternal(MoveToClosestPoiData data) override {
        World* world = CameraTrip::CurrentWorld();
        auto hero = world ? CameraTrip::HeroPosition(*world) : std::nullopt;
        if (IsCamMoving || !hero) return {};
        Nearest nearest{*hero};
        search.ForEachSpawner(*world, [&](const POISpawnerRecord& row, const SpawnerInfo& info) {
            auto fits = [&](const std::string& id) { return id.find(data.PrefixType) != std::string::npos; };
            if (IsPlace(row, fits) && search.IsZoneOpen(info.ZoneId) && search.IsReady(row))
                nearest.Consider(info.Position);
        });
        nearest.Place ? MoveTo(*nearest.Place, data) : toasts.ShowText(NoTarget);
        return {};
    }

private:
    SpawnerSearch& search;
    ToastMessageService& toasts;
};

class MoveToPoiHandle final : public GuidedLink<MoveToPoiData> {
public:
    MoveToPoiHandle(CameraTrip& trips, SpawnerSearch& search, ToastMessageService& toasts, ScreenManager& screens)
        : GuidedLink(trips), search(search), toasts(toasts), screens(screens) {}
    std::string_view Type() const override { return "moveToPoi"; }

    Task<> ProcessInternal(MoveToPoiData data) override {
        World* world = CameraTrip::CurrentWorld();
        if (IsCamMoving || !world) return {};
        const POISpawnerRecord* found = nullptr;
        SpawnerInfo at;
        search.ForEachSpawner(*world, [&](const POISpawnerRecord& row, const SpawnerInfo& info) {
            if (found || !IsPlace(row, [&](const std::string& id) { return id == data.POIId; })) return;
            found = &row;
            at = info;
        });
        if (found && search.IsZoneOpen(at.ZoneId) && search.IsReady(*found)) {
            MoveTo(at.Position, data);
        } else if (const ScreenClass* map = ScreenClass::Find("WorldMapScreenPresenter");
                   map && !found && data.OpenWorldMapIfNotFound) {
            screens.OpenScreen(*map).Forget();
        } else {
            toasts.ShowText(NoTarget);
        }
        return {};
    }

private:
    SpawnerSearch& search;
    ToastMessageService& toasts;
    ScreenManager& screens;
};

// ---- Dropped items

struct MoveToItemDropData : BaseDeepLinkModel {
    std::string ItemId; // blueprint id
    REFLECT_DERIVED(MoveToItemDropData, BaseDeepLinkModel, ItemId)
};
class MoveToItemDropHandle final : public GuidedLink<MoveToItemDropData> {
public:
    using GuidedLink::GuidedLink;
    std::string_view Type() const override { return "moveToItemDrop"; }

    Task<> ProcessInternal(MoveToItemDropData data) override {
        World* world = CameraTrip::CurrentWorld();
        if (!world) return {};
        std::optional<Vector3> place;
        world->ForEach<IncludeDisabled>([&](const ItemDroppedComponent& thing, const LocalTransform& transform) {
            if (!place && thing.BlueprintItemId == Name(data.ItemId)) place = transform.Position;
        });
        if (place) MoveTo(*place, data);
        return {};
    }
};

// ---- Locked zones

struct MoveToUnlockZoneData : BaseDeepLinkModel {
    std::string ChunkId, RegionId; // the zone and its region; empty RegionId: the current region
    REFLECT_DERIVED(MoveToUnlockZoneData, BaseDeepLinkModel, ChunkId, RegionId)
};
class MoveToUnlockZoneHandle final : public GuidedLink<MoveToUnlockZoneData> {
public:
    MoveToUnlockZoneHandle(CameraTrip& trips, UserCommonManager& common, const RegionBlueprint& regions,
                           ToastMessageService& toasts)
        : GuidedLink(trips), common(common), regions(regions), toasts(toasts) {}
    std::string_view Type() const override { return "moveToUnlockZone"; }

    Task<> ProcessInternal(MoveToUnlockZoneData data) override {
        World* world = CameraTrip::CurrentWorld();
        if (IsCamMoving || !world) return {};
        if (!data.RegionId.empty() && data.RegionId != common.CurrentRegionId()) {
            const RegionRecord* region = regions.TryGetValue(data.RegionId);
            const std::string& name = region ? region->RegionName : data.RegionId;
            toasts.ShowText("toast_mes_go_to_region_to_track_zone",
                            LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, name, name));
            return {};
        }
        std::optional<Vector3> lamp;
        world->ForEach([&](const ZoneBlobComponent& zone, const Buffer<UnlockPointPlace>& lamps) {
            if (!lamp && !lamps.empty() && zone.ZoneId == Name(data.ChunkId)) lamp = lamps.front().Position;
        });
        if (lamp) MoveTo(*lamp, data);
        return {};
    }

private:
    UserCommonManager& common;
    const RegionBlueprint& regions;
    ToastMessageService& toasts;
};

} // namespace

void InstallWorldLinks(Container& project) {
    project.Bind<CameraTrip>();
    project.Bind<SpawnerSearch>();
    InjectionUtils::BindAll<IActionHandle, MoveToEnemyDeeplinkHandle, MoveToAnyEnemyClosestHandle,
                            MoveToClosestPoiHandle, MoveToPoiHandle, MoveToItemDropHandle, MoveToUnlockZoneHandle>(
        project);
}

} // namespace Game
