// Initialises spawners from their table row and their saved cooldown.

#include "Engine/Base/Clock.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Scene/EntityScene.h"
#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"

namespace Game {

namespace {

int64_t Ticks(float seconds) { return static_cast<int64_t>(seconds * TimeSpan::PerSecond); }
// The id and the level run together: "wolf" at level 3 gives "wolf3". The prefab pool stores its
// prefabs under this key, and WaveSpawnSystem looks them up by it.
Name PrefabKey(const std::string& id, int level) { return Format("{0}{1}", id, level); }

} // namespace

// Works on spawners that lack SpawnPointInitedTag. SetUp records buffers and tags in a command
// buffer, and Finish adds the tag that takes the spawner out of the search. InitPOIPrefabPool then
// builds prefabs from the buffers filled here.
struct SetPOIFromBlueprintSystem final : System {
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>;

    SetPOIFromBlueprintSystem(const POISpawnerBlueprint& spawners, const WaveSpawnerBlueprint& waves,
                              const MapEventPoiBlueprint& places, UserCommonManager& common)
        : spawners(spawners), waves(waves), places(places), common(common) {}

    void OnUpdate() override {
        if (common.CurrentRegionId().empty()) return;
        ForEach<Without<SpawnPointInitedTag>>([&](Entity who, EntitySpawnerComponent& spawner) {
            // A spawner without a row stays untagged, so it is looked up again at the next update.
            auto* row = spawners.TryGetValue(spawner.CommonSpawnerData.Id.ToString());
            if (row) SetUp(who, spawner, *row);
        });
        ForEach<Without<SpawnPointInitedTag>>([&](Entity who, const WaveSpawnerComponent& spawner) {
            auto* row = waves.TryGetValue(spawner.CommonSpawnerData.Id.ToString());
            if (row) SetUp(who, spawner, *row);
        });
    }

private:
    void SetUp(Entity who, EntitySpawnerComponent& spawner, const POISpawnerRecord& row) {
        CommandBuffer& commands = Commands<EndSimulation>();
        if (row.FTUE) {
            // A finished point leaves before Finish, so it gets no buffers and no tag, just its
            // removal.
            if (common.IsFTUEPointDone(row.Id)) return RequestDeferredDestroy(commands, who);
            spawner.IsFtue = true;
        }
        const int64_t now = Clock::UtcNow().Ticks;
        // A group has one cooldown for the whole spawner, saved under the row id. Otherwise the
        // slots of an element cool down separately, and cools stays false.
        const bool isGroup = row.SpawnType == SpawnType::Group;
        bool cools = false;
        if (row.HasCoolDown) {
            if (isGroup) {
                // With no saved time the start is 0, so the end lies far in the past and the group
                // is ready.
                const int64_t start = common.TryGetSpawnerTime(row.Id).value_or(0);
                // A 60 second cooldown begun 20 seconds ago still runs; one begun 60 seconds ago
                // does not, since the end must lie after now.
                cools = start + Ticks(row.CoolDownTime) > now;
                commands.Add(who, CoolDownComponent{cools, row.AutoCd, row.CoolDownTime, start});
            } else {
                spawner.ElementCooldownTime = row.CoolDownTime;
            }
            // Off at first, as the start time came from the save. It is switched on when a new
            // cooldown begins, and SyncCooldownTimeSystem then stores it.
            commands.AddSwitched(who, SyncTimeTag{}, false);
        }
        bool isMine = false;
        auto& elements = commands.SetBuffer<ElementInfoBuffer>(who);
        auto& requests = commands.SetBuffer<SpawnRequestBufferInfo>(who);
        for (const ElementInfoRecord& element : row.ItemRecords) {
            elements.push_back({element.ElementId, element.Level, element.SpawnRange, element.Weight, element.MinCount,
                                element.MaxCount, PrefabKey(element.ElementId, element.Level)});
            isMine |= IsMine(element.ElementId);
            for (int slot = 0; !isGroup && slot < element.MaxCount; ++slot) {
                // The keys must match those that SyncCooldownTimeSystem writes: row "camp" with
                // element "wolf" and MaxCount 2 reads "camp_wolf_0" and "camp_wolf_1". A slot that
                // still cools gets a request with its old start, so the wait goes on instead of
                // beginning again. A slot with no saved time, or one that has run out, gets none.
                auto start = common.TryGetSpawnerTime(Format("{0}_{1}_{2}", row.Id, element.ElementId, slot));
                if (start && *start + Ticks(row.CoolDownTime) >= now)
                    requests.push_back({element.ElementId, slot, *start, row.CoolDownTime});
            }
        }
        isGroup ? commands.Add(who, GroupSpawnerTag{}) : commands.Add(who, SingleElementSpawnerTag{});
        spawner.ClearBeforeSpawn = row.ClearBeforeSpawn;
        // A cooling group starts inactive unless one of its elements is a mine. For single
        // elements cools is false, so the spawner is active and the requests carry the slots that
        // still cool.
        Finish(commands, who, spawner.CommonSpawnerData, !cools || isMine);
    }

    void SetUp(Entity who, const WaveSpawnerComponent& spawner, const WaveSpawnerRecord& row) {
        CommandBuffer& commands = Commands<EndSimulation>();
        commands.Add(who, SpawnerTimelineComponent{});
        commands.SetBuffer<PendingBufferElement>(who);
        auto& infos = commands.SetBuffer<WaveSpawnerInfoBuffer>(who);
        int index = -1;
        const std::string* previous = nullptr; // rows of one wave are adjacent
        for (const WaveInfoRecord& wave : row.WaveInfoRecords) {
            // The count starts at -1 so that the first row opens wave 0. Wave ids a, a, b give 0,
            // 0, 1. The indexes never fall, and WaveSpawnSystem relies on this when it takes the
            // last row's index as the highest.
            if (!previous || *previous != wave.WaveId) ++index;
            previous = &wave.WaveId;
            infos.push_back({index, wave.Time, wave.EnemyId, wave.Count, wave.Level, wave.Range,
                             PrefabKey(wave.EnemyId, wave.Level)});
        }
        Finish(commands, who, spawner.CommonSpawnerData, true);
    }

    // Last step of both SetUp methods. The tag goes into the same command buffer as the other
    // buffers, so systems that ask for the tag find those buffers as well.
    static void Finish(CommandBuffer& commands, Entity who, const CommonSpawnerData& spawner, bool isActive) {
        commands.SetBuffer<PoiEntityRef>(who);
        commands.AddSwitched(who, SpawnPointInitedTag{}, true);
        commands.AddSwitched(who, ActivedPOIComponent{}, isActive);
        commands.SetEnabled(who, spawner.EnableOnCreated);
    }

    // A mine stays visible during its cooldown.
    bool IsMine(const std::string& elementId) const {
        // An id without a place row is no mine, and neither is a place that is destroyed on
        // completion.
        auto* place = places.TryGetValue(elementId);
        return place && !place->DestroyOnComplete &&
               std::ranges::any_of(place->TaskRewardInfos, [](const TaskRewardInfo& reward) {
                   return reward.TaskRewardType == StaticValue::AssetDefaultType::Miner;
               });
    }

    const POISpawnerBlueprint& spawners;
    const WaveSpawnerBlueprint& waves;
    const MapEventPoiBlueprint& places;
    UserCommonManager& common;
};

namespace {

// Saves cooldown times, so that restarting the game respawns nothing. Runs also while a popup pauses the game, and for
// disabled spawners.
struct SyncCooldownTimeSystem final : System {
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>;

    explicit SyncCooldownTimeSystem(UserCommonManager& common) : common(common) {}

    void OnUpdate() override {
        ForEach<IncludeDisabled, With<SyncTimeTag>>([&](const EntitySpawnerComponent& spawner,
                                                        const Buffer<SpawnRequestBufferInfo>& requests,
                                                        const CoolDownComponent* cooldown, Switch<SyncTimeTag> wants) {
            const Name id = spawner.CommonSpawnerData.Id;
            for (const SpawnRequestBufferInfo& request : requests)
                common.UpdateSpawnerTime(Format("{0}_{1}_{2}", id, request.ElementId, request.IndexInQ),
                                         request.StartTime);
            if (cooldown) common.UpdateSpawnerTime(id.ToString(), cooldown->StarTime);
            // With nothing to save yet the switch stays on, and the next update tries again.
            if (cooldown || !requests.empty()) wants.Off();
        });
    }

private:
    UserCommonManager& common;
};

} // namespace

void RegisterSpawnerSetup(SystemList& systems) {
    systems.Add<SetPOIFromBlueprintSystem, SyncCooldownTimeSystem>();
    AddConverter<SpawnerAuthoring>([](const SpawnerAuthoring& spawner, Conversion& to) {
        const Name id = to.Source.Name;
        const Vector3 place = to.Source.Position();
        to.Add(EntitySpawnerComponent{{id, place}, spawner.ZoneId}, TagComponent{id});
        to.Add(Buffer<LinkedEntity>{{to.Self}});
        // The trigger is an entity of its own, since the spawner is disabled.
        const Entity trigger = to.CreateExtra(
            LocalTransform{place}, WorldTransform{}, SpawnerOwnerTag{id, to.Self}, TagComponent{Format("{0}_AS", id)},
            PhysicsCollider::Sphere({}, spawner.Radius)
                .With(CollisionResponse::RaiseTriggerEvents, PhysicLayerMask::POI, PhysicLayerMask::Camera));
        to.Into.Add(trigger, Buffer<StatefulTriggerEvent>());
        to.Into.AddSwitched(trigger, OnStatefulTriggerTag{}, false);
        to.Into.AddSwitched(trigger, SpawnPointInitedTag{}, false);
        if (spawner.OneTime) to.Into.Add(trigger, OneTimeTriggerTag{});
        to.Into.SetEnabled(trigger, false);
    });
    AddSectionConverter<SpawnerAuthoring>([](const SpawnerAuthoring& spawner, World& world, Entity section) {
        const Object& object = spawner.Owner();
        // Ensure creates the list for the first spawner of a section, and later ones append to it.
        // Id, zone and position can then be read from the section entity.
        world.Ensure<SpawnerInfo>(section).push_back({Name(object.Name), spawner.ZoneId, object.Position()});
    });
    AddConverter<WaveSpawnerAuthoring>([](const WaveSpawnerAuthoring&, Conversion& to) {
        const Name id = to.Source.Name;
        const Vector3 place = to.Source.Position();
        // The other way round from the converter above: the authored object keeps the owner tag,
        // and the spawner is the extra entity.
        const Entity spawner =
            to.CreateExtra(LocalTransform{place}, WorldTransform{}, WaveSpawnerComponent{{id, place}});
        to.Add(SpawnerOwnerTag{id, spawner});
    });
}

} // namespace Game
