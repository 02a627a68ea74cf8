// Requests of a spawner: the first batch, and replacements.

#include "Engine/Base/Clock.h"
#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"

namespace Game {

// Turns the state of entity spawners into pending spawns, one entity for each, which
// PendingSpawnSystem places later. Spawners of single elements get a first batch and then
// replacements from their buffer of requests, while group spawners get one batch of one chosen
// element. All three steps find prefabs through the shared pool, so nothing happens until it
// exists. Tags and flags keep a batch from being requested twice: FirstSpawnDoneTag separates the
// first two steps, and HasSpawned blocks a group until its cooldown has ended.
struct EntitySpawnerSystem final : System {
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.After<SetPOIFromBlueprintSystem>();

    void OnUpdate() override {
        const Entity holder = world.SingleOrNone<Present<PoiPrefabPool>>();
        if (!holder) return;
        // Fetched anew in each update, so the pointer is never carried over from an earlier frame.
        pool = &world.Get<PoiPrefabPool>(holder);
        FirstBatches();
        Respawns();
        Groups();
    }

private:
    void FirstBatches() {
        ForEach<With<SingleElementSpawnerTag, SpawnPointInitedTag, ActivedPOIComponent>, Without<FirstSpawnDoneTag>>(
            [&](Entity who, const EntitySpawnerComponent& spawner, const Buffer<ElementInfoBuffer>& elements,
                const Buffer<SpawnRequestBufferInfo>& waiting, const Buffer<CachedElementCountBuffer>* settled) {
                for (const ElementInfoBuffer& element : elements) {
                    const Entity prefab = pool->Find(element.PrefabId);
                    if (!prefab) continue;
                    // Negative means that no count was settled. A settled 0 is a valid count and
                    // creates nothing.
                    int count = -1;
                    if (settled) {
                        auto found = std::ranges::find(*settled, element.Id, &CachedElementCountBuffer::ElementId);
                        if (found != settled->end()) count = found->Count;
                    }
                    // Pending respawns count as well, and keep their slots.
                    auto isWaited = [&](int place) {
                        return std::ranges::any_of(waiting, [&](const SpawnRequestBufferInfo& one) {
                            return one.ElementId == element.Id && one.IndexInQ == place;
                        });
                    };
                    // Entities still waiting for their respawn are part of the drawn number. If
                    // more are waiting than were drawn, the count is negative and the loop below
                    // doesn't run.
                    if (count < 0)
                        count = DrawCount(element) - static_cast<int>(std::ranges::count(
                                                         waiting, element.Id, &SpawnRequestBufferInfo::ElementId));
                    // Walks over the slots and skips the waited ones without using up the count.
                    // With 3 drawn and slot 1 waiting, the count is 2 and slots 0 and 2 are
                    // filled.
                    for (int place = 0; count > 0; ++place) {
                        if (isWaited(place)) continue;
                        Ask(who, spawner, element, prefab, place);
                        --count;
                    }
                }
                // Queued, so Respawns doesn't see this spawner before a later update.
                Commands<EndSimulation>().Add(who, FirstSpawnDoneTag{});
            });
    }

    void Respawns() {
        const int64_t now = Clock::UtcNow().Ticks;
        ForEach<With<SingleElementSpawnerTag, SpawnPointInitedTag, ActivedPOIComponent, FirstSpawnDoneTag>>(
            [&](Entity who, const EntitySpawnerComponent& spawner, const Buffer<ElementInfoBuffer>& elements,
                Buffer<SpawnRequestBufferInfo>& requests) {
                if (spawner.ElementCooldownTime <= 0) return;
                // The predicate does the work: it updates each request, asks for the spawn when it
                // is due, and returns true to drop the request.
                std::erase_if(requests, [&](SpawnRequestBufferInfo& request) {
                    request.StartTime = std::min(request.StartTime, now); // the clock may have been set back
                    // Once due, a request stays due, even if the clock is set back afterwards.
                    request.CanSpawn |= now >= request.StartTime + TimeSpan::Seconds(request.CooldownTime).Ticks;
                    if (!request.CanSpawn) return false;
                    auto element = std::ranges::find(elements, request.ElementId, &ElementInfoBuffer::Id);
                    const Entity prefab = element == elements.end() ? Entity() : pool->Find(element->PrefabId);
                    if (prefab) Ask(who, spawner, *element, prefab, request.IndexInQ);
                    // Without an element or prefab the request is kept and tried again in the next
                    // update.
                    return static_cast<bool>(prefab);
                });
            });
    }

    void Groups() {
        ForEach<With<GroupSpawnerTag, SpawnPointInitedTag, ActivedPOIComponent>>(
            [&](Entity who, EntitySpawnerComponent& spawner, const Buffer<ElementInfoBuffer>& elements,
                Buffer<PoiEntityRef>& spawned, const Buffer<CachedElementCountBuffer>* settled) {
                // RecycleByCooldownSystem resets this after the cooldown.
                if (spawner.HasSpawned) return;
                if (spawner.ClearBeforeSpawn) Clear(spawned);
                const ElementInfoBuffer* picked = nullptr;
                int count = 0;
                if (settled) {
                    // The first settled entry that can be used wins: its count is at least 1, its
                    // element is known and its prefab exists.
                    for (const CachedElementCountBuffer& one : *settled) {
                        auto found = std::ranges::find(elements, one.ElementId, &ElementInfoBuffer::Id);
                        if (picked || one.Count < 1 || found == elements.end() || !pool->Find(found->PrefabId))
                            continue;
                        picked = &*found;
                        count = one.Count;
                    }
                }
                // Reached without a usable settled entry. The element is then chosen at random,
                // and its count is drawn only if there is one.
                if (!picked && (picked = Pick(elements))) count = DrawCount(*picked);
                if (!picked) return; // no prefab exists yet
                for (int i = 0; i < count; ++i) Ask(who, spawner, *picked, pool->Find(picked->PrefabId), i);
                // Set only after the requests, so a spawner that found no prefab tries again.
                spawner.HasSpawned = true;
            });
    }

    static int DrawCount(const ElementInfoBuffer& element) {
        // The added 1 makes MaxCount itself possible: counts from 2 to 4 ask for the range 2 to 5,
        // whose end is excluded.
        return GlobalRandom::Range(element.MinCount, element.MaxCount + 1);
    }

    // Weighted random choice; weights below 1 count as 1.
    const ElementInfoBuffer* Pick(const Buffer<ElementInfoBuffer>& elements) const {
        auto weight = [&](const ElementInfoBuffer& one) {
            // Elements without a prefab weigh nothing and can't be chosen.
            return pool->Find(one.PrefabId) ? std::max(one.Weight, 1) : 0;
        };
        int sum = 0;
        for (const ElementInfoBuffer& one : elements) sum += weight(one);
        int roll = sum > 0 ? GlobalRandom::NextInt(0, sum) : 0;
        // Each weight is taken off the roll until it falls below zero. Weights 0 and 3 count as 1
        // and 3, so the roll is 0 to 3: 0 picks the first element, and 2 becomes 1 and then -2,
        // which picks the second. If all weigh nothing, the roll stays 0 and the result is null.
        for (const ElementInfoBuffer& one : elements) {
            if ((roll -= weight(one)) < 0) return &one;
        }
        return nullptr;
    }

    void Clear(Buffer<PoiEntityRef>& spawned) {
        for (const PoiEntityRef& one : spawned) {
            // References can outlive their entities, for example those of killed enemies.
            if (world.Exists(one.Entity)) RequestDeferredDestroy(Commands<EndSimulation>(), one.Entity);
        }
        spawned.clear();
    }

    // Delay and SourceType keep their defaults, so the spawn is due at once and is treated as one
    // of an entity spawner.
    void Ask(Entity who, const EntitySpawnerComponent& spawner, const ElementInfoBuffer& element, Entity prefab,
             int index) {
        Commands<EndSimulation>().Create(PendingSpawnComponent{.Prefab = prefab,
                                                               .SpawnRange = element.SpawnRange,
                                                               .Spawner = who,
                                                               .Index = index,
                                                               .SpawnerData = spawner.CommonSpawnerData});
    }

    // Set by OnUpdate before any step uses it.
    const PoiPrefabPool* pool = nullptr;
};

void RegisterSpawnRequests(SystemList& systems) { systems.Add<EntitySpawnerSystem>(); }

} // namespace Game
