// Deep links to enemies, POIs, dropped items and locked zones in the open world.

#include "Engine/Navigation/Navigation.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Links/CameraTrip.h"
#include "Game/Play/Links/Handlers.h"
#include "Game/Play/Links/OtherRegions.h"
#include "Game/Play/Map/Components.h"
#include "Game/Play/Map/WorldMapScreen.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Game/World/WorldMap/WorldMap.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

namespace {

constexpr auto NoTarget = Texts::ToastMesNoAvailableTarget;

// A link that also tracks its target: an arrow at the hero's feet points to it until he arrives. `next` finds the target
// after it.
template<class Data> class GuidedLink : public WorldLink<Data> {
public:
    using WorldLink<Data>::WorldLink;

protected:
    // Tracking starts before the camera flight. `this->` is needed because `trips` belongs to a
    // base class that depends on Data. Without `next`, no search for a further target is handed
    // over.
    void MoveTo(Vector3 place, const BaseDeepLinkModel& data, CameraTrip::Search next = {}) {
        this->trips.Track(place, std::move(next));
        WorldLink<Data>::MoveTo(place, data);
    }
};

// Searches the spawners of the current region, loaded or not, for enemies and POIs that are available now.
class SpawnerSearch {
public:
    SpawnerSearch(const POISpawnerBlueprint& spawners, const EnemyBlueprint& enemies,
                  const MapEventPoiBlueprint& places, const MiscParam& params, UserCommonManager& common)
        : spawners(spawners), enemies(enemies), places(places), params(params), common(common) {}

    // Calls f(row, info) for each spawner with a row in "POISpawner".
    template<class F> void ForEachSpawner(World& world, F&& f) const {
        world.ForEach([&](const Buffer<SpawnerInfo>& infos) {
            for (const SpawnerInfo& info : infos) {
                if (auto* row = spawners.TryGetValue(info.SpawnerId.ToString())) f(*row, info);
            }
        });
    }
    // Whether the region has such a spawner at all, available or not.
    template<class F> bool Has(World& world, F&& matches) const {
        bool found = false;
        ForEachSpawner(world, [&](const POISpawnerRecord& row, const SpawnerInfo&) { found |= matches(row); });
        return found;
    }
    // A spawner outside of zones counts as open. The zone is looked up in the current region, so
    // the answer does not hold for the sections of another region.
    bool IsZoneOpen(Name zone) const {
        return zone.Empty() || common.IsZoneUnlock(zone.ToString(), common.CurrentRegionId());
    }
    // According to the save: not used up, and not on cooldown.
    bool IsReady(const POISpawnerRecord& row) const {
        return !IsUsedUp(row) && common.CheckSpawnerAvailable(row.Id, row.CoolDownTime);
    }
    // Judges by the row and the save alone, so it also works for spawners that are not loaded. A
    // group has one cooldown, kept under the spawner's id, and is available as a whole; other
    // spawners have a cooldown for each element and place, and one free place is enough.
    bool HasAvailableEnemy(const POISpawnerRecord& row, const std::string& enemy) const {
        if (IsUsedUp(row)) return false;
        if (row.SpawnType == SpawnType::Group)
            return IsWanted(row, enemy) && (!row.HasCoolDown || common.CheckSpawnerAvailable(row.Id, row.CoolDownTime));
        // Hides the member of the same name. Adds up the places of all kinds of enemies in the
        // row, as the keys below run over the total. For a row "camp" with up to 2 wolves and 1
        // bear it is 3, and a search for the wolf tries camp_wolf_0, camp_wolf_1 and camp_wolf_2.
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
    // True for a row without elements, but MoveToEnemyDeeplinkHandle asks after HasAvailableEnemy,
    // which refuses such a row.
    bool HasOnly(const POISpawnerRecord& row, const std::string& enemy) const {
        return std::ranges::all_of(row.ItemRecords, [&](const auto& element) { return IsEnemy(element, enemy); });
    }
    // For a loaded spawner: whether such an enemy is alive or about to spawn.
    static bool HasLivingEnemy(World& world, Entity spawner, const std::string& enemy) {
        if (!world.IsOn<ActivedPOIComponent>(spawner)) return false;
        const Name id = enemy;
        if (auto* spawned = world.Find<PoiEntityRef>(spawner)) {
            // The list may still name entities that are gone, hence Exists before Find. An enemy
            // with a DeathTag still exists but does not count.
            for (const PoiEntityRef& one : *spawned) {
                const auto* tag = world.Exists(one.Entity) ? world.Find<EnemyTag>(one.Entity) : nullptr;
                if (tag && !world.Has<DeathTag>(one.Entity) && (id.Empty() || tag->Id == id)) return true;
            }
        }
        // Requests cover the time before the enemies exist: one that can still spawn is as good as
        // a living enemy.
        auto* requests = world.Find<SpawnRequestBufferInfo>(spawner);
        return requests && std::ranges::any_of(*requests, [id](const SpawnRequestBufferInfo& request) {
                   return request.CanSpawn && (id.Empty() || request.ElementId == id);
               });
    }

    // Looks at the row, not at the save: true also for enemies that are used up or on cooldown.
    // This tells "none available now" from "none in this region".
    bool IsWanted(const POISpawnerRecord& row, const std::string& enemy) const {
        return std::ranges::any_of(row.ItemRecords, [&](const auto& element) { return IsEnemy(element, enemy); });
    }
    bool HasDefeated(const std::string& enemy) const { return common.GetTotalKillEnemyWithName(enemy) > 0; }
    // A deposit of a resource, which a miner can work.
    bool IsDeposit(const POISpawnerRecord& row) const {
        // One element with a reward of type Miner makes the whole spawner a deposit.
        return std::ranges::any_of(row.ItemRecords, [&](const ElementInfoRecord& element) {
            const PoiBlueprintRecord* place = places.TryGetValue(element.ElementId);
            return place && std::ranges::find(place->TaskRewardInfos, StaticValue::AssetDefaultType::Miner,
                                              &TaskRewardInfo::TaskRewardType) != place->TaskRewardInfos.end();
        });
    }

private:
    bool IsUsedUp(const POISpawnerRecord& row) const { return row.FTUE && common.IsFTUEPointDone(row.Id); }
    // An empty `enemy` accepts any enemy but the dummy, which is refused even when asked for by
    // its id.
    bool IsEnemy(const ElementInfoRecord& element, const std::string& enemy) const {
        return enemies.ContainsKey(element.ElementId) && element.ElementId != params.DummyEnemyId &&
               (enemy.empty() || element.ElementId == enemy);
    }
    const POISpawnerBlueprint& spawners;
    const EnemyBlueprint& enemies;
    const MapEventPoiBlueprint& places;
    const MiscParam& params;
    UserCommonManager& common;
};

// Minimum search: the spawner with the shortest way from `From`, around rivers and trees; the first one wins a tie.
struct Nearest {
    Engine::World& World;
    Vector3 From;
    std::vector<SpawnerInfo> Spawners{};
    // Searches as few ways as possible by going outwards from `From`. Example: three spawners are
    // 10, 14 and 30 m away in a straight line, and the ways to the first two are 25 and 16 m. The
    // first sets the mark to 25, the second lowers it to 16, and the third can't beat that, so the
    // loop ends without searching its way. Returns nothing for an empty list.
    std::optional<SpawnerInfo> Find() {
        auto distance = [this](const SpawnerInfo& spawner) { return Distance(From, spawner.Position); };
        // The break below relies on this order: once one spawner is too far, so are those after
        // it.
        std::ranges::stable_sort(Spawners, {}, distance);
        std::optional<SpawnerInfo> found;
        float shortest = INFINITY; // metres
        for (const SpawnerInfo& spawner : Spawners) {
            if (distance(spawner) >= shortest) break; // no way is shorter than the straight line
            const float way = Navigation(World).WayLength(From, spawner.Position);
            // A way of infinite length is not below the start value, so such a spawner is never
            // chosen.
            if (way < shortest) shortest = way, found = spawner;
        }
        return found;
    }
};

// ---- Enemies

struct MoveToEnemyData : BaseDeepLinkModel {
    std::string EnemyId;        // empty: any
    std::string FirstSpawnerId; // the target until the player has defeated one such enemy: a tutorial waits there
    REFLECT_DERIVED(MoveToEnemyData, BaseDeepLinkModel, EnemyId, FirstSpawnerId)
};

// Goes from the best answer to the poorest: an available enemy in this region, the world map with
// another region that has such a spawner, and the toast that there is no target. The first flight
// and the later tracking share one search.
class MoveToEnemyDeeplinkHandle : public GuidedLink<MoveToEnemyData> {
public:
    MoveToEnemyDeeplinkHandle(CameraTrip& trips, SpawnerSearch& search, OtherRegions& regions,
                              ToastMessageService& toasts)
        : GuidedLink(trips), search(search), regions(regions), toasts(toasts) {}
    std::string_view Type() const override { return "moveToEnemy"; }

    Task<> ProcessInternal(MoveToEnemyData data) override {
        // A link that comes during a camera flight is dropped, not queued.
        if (!IsCamMoving) FindAndMoveCam(data);
        return {};
    }

private:
    // Takes the world and the hero's position afresh on each call, as the tracking may call it
    // later, when he stands somewhere else.
    std::optional<Vector3> Find(const MoveToEnemyData& data) const {
        World* world = CameraTrip::CurrentWorld();
        auto hero = world ? CameraTrip::HeroPosition(*world) : std::nullopt;
        if (!hero) return {};
        std::unordered_map<Name, Entity> awake; // loaded spawners; others are judged by the save
        world->ForEach(
            [&](Entity who, const EntitySpawnerComponent& spawner) { awake[spawner.CommonSpawnerData.Id] = who; });
        Nearest sure{*world, *hero}, likely{*world, *hero}; // likely: unloaded, with several kinds of enemies
        std::optional<Vector3> first;
        search.ForEachSpawner(*world, [&](const POISpawnerRecord& row, const SpawnerInfo& info) {
            if (!search.IsZoneOpen(info.ZoneId)) return;
            auto spawner = awake.find(info.SpawnerId);
            const bool isThere = spawner != awake.end();
            // A loaded spawner has to pass two tests: an enemy must be alive or about to spawn,
            // and the save must allow it too. An unloaded one has just the second.
            if (isThere && !SpawnerSearch::HasLivingEnemy(*world, spawner->second, data.EnemyId)) return;
            if (!search.HasAvailableEnemy(row, data.EnemyId)) return;
            // The first spawner is a candidate only if it has passed the same checks as the
            // others. A spawner is sure if it is loaded, or if it creates nothing but wanted
            // enemies; an unloaded mixed one may turn out to hold others.
            if (row.Id == data.FirstSpawnerId) first = info.Position;
            (isThere || search.HasOnly(row, data.EnemyId) ? sure : likely).Spawners.push_back(info);
        });
        // Until the first defeat this beats any nearer enemy. Afterwards, or while that spawner is
        // not available, the distance decides.
        if (first && !search.HasDefeated(data.EnemyId)) return first;
        auto found = sure.Find();
        // A likely spawner 20 m away loses to a sure one 300 m away: the two lists are not
        // compared.
        if (!found) found = likely.Find();
        return found ? std::optional(found->Position) : std::nullopt;
    }

    void FindAndMoveCam(const MoveToEnemyData& data) {
        World* world = CameraTrip::CurrentWorld();
        // Without a hero the search finds nothing either; leaving here keeps that from being
        // reported as a missing target.
        if (!world || !CameraTrip::HeroPosition(*world)) return;
        // The search outlives this call, so `data` is captured by value.
        if (const auto place = Find(data)) return MoveTo(*place, data, [this, data] { return Find(data); });

        auto isWanted = [&](const POISpawnerRecord& row) { return search.IsWanted(row, data.EnemyId); };
        // If the region has such spawners but none is available now, the player gets the toast: he
        // is not sent away, and the scenes of other regions are not loaded.
        const bool isHere = search.Has(*world, isWanted);
        const std::string other =
            isHere ? "" : regions.Find([&](World& sections) { return search.Has(sections, isWanted); });
        other.empty() ? toasts.ShowText(NoTarget) : regions.ShowRegion(other);
    }

    SpawnerSearch& search;
    OtherRegions& regions;
    ToastMessageService& toasts;
};
// Differs from its base just in the link type it answers to; the data and the search are the same.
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

// Tries four answers in turn: a ready POI gets the camera and the arrow, a deposit gets the region
// map with its zone's name in a toast, then comes another region with a fitting POI, and last the
// toast that there is no target.
class MoveToClosestPoiHandle final : public GuidedLink<MoveToClosestPoiData> {
public:
    MoveToClosestPoiHandle(CameraTrip& trips, SpawnerSearch& search, OtherRegions& regions, ToastMessageService& toasts)
        : GuidedLink(trips), search(search), regions(regions), toasts(toasts) {}
    std::string_view Type() const override { return "moveToClosestPoi"; }

    Task<> ProcessInternal(MoveToClosestPoiData data) override {
        World* world = CameraTrip::CurrentWorld();
        auto hero = world ? CameraTrip::HeroPosition(*world) : std::nullopt;
        if (IsCamMoving || !hero) return {};
        if (const auto place = FindReady(data)) {
            MoveTo(*place, data, [this, data] { return FindReady(data); });
            return {};
        }
        auto fits = [&](const POISpawnerRecord& row) { return Fits(row, data); };
        Nearest deposits{*world, *hero}; // perhaps locked or used up, but worth knowing
        search.ForEachSpawner(*world, [&](const POISpawnerRecord& row, const SpawnerInfo& info) {
            if (fits(row) && search.IsDeposit(row)) deposits.Spawners.push_back(info);
        });
        if (const auto deposit = deposits.Find()) {
            regions.ShowZone(deposit->ZoneId.ToString());
        } else {
            const std::string other =
                search.Has(*world, fits) ? "" : regions.Find([&](World& there) { return search.Has(there, fits); });
            other.empty() ? toasts.ShowText(NoTarget) : regions.ShowRegion(other);
        }
        return {};
    }

private:
    static bool Fits(const POISpawnerRecord& row, const MoveToClosestPoiData& data) {
        // The text may stand anywhere in the id, not just at its start: "tree" fits "old_tree_2".
        // An empty one fits any id, since find then returns 0.
        return IsPlace(row, [&](const std::string& id) { return id.find(data.PrefixType) != std::string::npos; });
    }
    // Also run by the tracking to find the next POI, so it measures from where the hero is at that
    // moment.
    std::optional<Vector3> FindReady(const MoveToClosestPoiData& data) const {
        World* world = CameraTrip::CurrentWorld();
        auto hero = world ? CameraTrip::HeroPosition(*world) : std::nullopt;
        if (!hero) return {};
        Nearest ready{*world, *hero};
        search.ForEachSpawner(*world, [&](const POISpawnerRecord& row, const SpawnerInfo& info) {
            if (Fits(row, data) && search.IsZoneOpen(info.ZoneId) && search.IsReady(row))
                ready.Spawners.push_back(info);
        });
        const auto found = ready.Find();
        return found ? std::optional(found->Position) : std::nullopt;
    }

    SpawnerSearch& search;
    OtherRegions& regions;
    ToastMessageService& toasts;
};

// Looks for one POI by its exact id. No distances are compared, so the hero's position is not
// asked for, and the tracking gets no search for a next target.
class MoveToPoiHandle final : public GuidedLink<MoveToPoiData> {
public:
    MoveToPoiHandle(CameraTrip& trips, SpawnerSearch& search, OtherRegions& regions, ToastMessageService& toasts,
                    ScreenManager& screens)
        : GuidedLink(trips), search(search), regions(regions), toasts(toasts), screens(screens) {}
    std::string_view Type() const override { return "moveToPoi"; }

    Task<> ProcessInternal(MoveToPoiData data) override {
        World* world = CameraTrip::CurrentWorld();
        if (IsCamMoving || !world) return {};
        auto fits = [&](const POISpawnerRecord& row) {
            return IsPlace(row, [&](const std::string& id) { return id == data.POIId; });
        };
        // Set together with `at` on the first match; `at` has a meaning only when this is not
        // null.
        const POISpawnerRecord* found = nullptr;
        SpawnerInfo at;
        search.ForEachSpawner(*world, [&](const POISpawnerRecord& row, const SpawnerInfo& info) {
            if (found || !fits(row)) return;
            found = &row;
            at = info;
        });
        if (found) {
            // A POI that is here but locked, used up or on cooldown gives the toast. The other
            // regions are searched only when this one does not have it.
            const bool isReady = search.IsZoneOpen(at.ZoneId) && search.IsReady(*found);
            isReady ? MoveTo(at.Position, data) : toasts.ShowText(NoTarget);
        } else if (const std::string other = regions.Find([&](World& there) { return search.Has(there, fits); });
                   !other.empty()) {
            regions.ShowRegion(other);
        } else if (data.OpenWorldMapIfNotFound) {
            // Reached when no other region has the POI either, so the map gets no region id.
            screens.OpenScreen<WorldMapScreenPresenter>(WorldMapScreenModel{}).Forget();
        } else {
            toasts.ShowText(NoTarget);
        }
        return {};
    }

private:
    SpawnerSearch& search;
    OtherRegions& regions;
    ToastMessageService& toasts;
    ScreenManager& screens;
};

// ---- Dropped items

struct MoveToItemDropData : BaseDeepLinkModel {
    std::string ItemId; // blueprint id
    REFLECT_DERIVED(MoveToItemDropData, BaseDeepLinkModel, ItemId)
};
// Leads to the first matching item that the walk over the world meets, which need not be the
// nearest. If there is none, the link ends without a message.
class MoveToItemDropHandle final : public GuidedLink<MoveToItemDropData> {
public:
    using GuidedLink::GuidedLink;
    std::string_view Type() const override { return "moveToItemDrop"; }

    Task<> ProcessInternal(MoveToItemDropData data) override {
        World* world = CameraTrip::CurrentWorld();
        if (!world) return {};
        std::optional<Vector3> place;
        // With IncludeDisabled, an item whose entity is disabled is a target too.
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
// Leads to the place where a zone of this region is unlocked. For a zone in another region it
// shows the world map and does not look at the zone id.
class MoveToUnlockZoneHandle final : public GuidedLink<MoveToUnlockZoneData> {
public:
    MoveToUnlockZoneHandle(CameraTrip& trips, const UserCommonManager& common, OtherRegions& regions)
        : GuidedLink(trips), common(common), regions(regions) {}
    std::string_view Type() const override { return "moveToUnlockZone"; }

    Task<> ProcessInternal(MoveToUnlockZoneData data) override {
        World* world = CameraTrip::CurrentWorld();
        if (IsCamMoving || !world) return {};
        if (!data.RegionId.empty() && data.RegionId != common.CurrentRegionId()) {
            regions.ShowRegion(data.RegionId);
            return {};
        }
        std::optional<Vector3> lamp;
        world->ForEach([&](const ZoneBlobComponent& zone, const Buffer<UnlockPointPlace>& lamps) {
            // A zone can have several of these places, and the first in its list is the target. An
            // unknown zone, or one without such a place, leaves `lamp` empty, and the link does
            // nothing.
            if (!lamp && !lamps.empty() && zone.ZoneId == Name(data.ChunkId)) lamp = lamps.front().Position;
        });
        if (lamp) MoveTo(*lamp, data);
        return {};
    }

private:
    const UserCommonManager& common;
    OtherRegions& regions;
};

} // namespace

// MoveToBuildingHandle takes CameraTrip and OtherRegions as well. InstallTownLinks does not bind
// them itself, so it relies on bindings such as these.
void InstallWorldLinks(Container& project) {
    project.Bind<CameraTrip>();
    project.Bind<OtherRegions>();
    project.Bind<SpawnerSearch>();
    InjectionUtils::BindAll<IActionHandle, MoveToEnemyDeeplinkHandle, MoveToAnyEnemyClosestHandle,
                            MoveToClosestPoiHandle, MoveToPoiHandle, MoveToItemDropHandle, MoveToUnlockZoneHandle>(
        project);
}

} // namespace Game
