#pragma once
// Points of interest (POI): events on the map. The hero activates one by standing in its ring, completes its tasks and
// is rewarded. Leaving it for longer than `CancelTime` fails it; most can be tried again:
//
//     idle → TriggerPhase → active ⇄ PendingCancelPhase → completed: gone, or ProductionPhase, or CdPhase
//                                                       → failed: gone, or idle again
//
// A POI is one entity, and the root of a small task tree (Foundation/TaskModule): its steps are what the hero has to
// do, and the tree's state is the POI's state. Steps address POIs and other entities by `TagComponent`. For a POI its
// value is the POI's type, so a step affects all loaded POIs of one type.

#include "Game/Data/Blueprints/Places.h"
#include "Game/World/POISpawnerSystem/Components.h"

namespace Game {

// ---- The POI

struct PoiCommonComponent {
    enum class State : int32_t { Unknown = 0, Complete = 1, Cancel = 2, ObjectiveFail = 3, PlayerDeathFail = 4 };

    Name Id;     // row of the table "MapEventPoi"
    Name AreaId; // zone
    Vector3 Position;
    float ActiveRange = 0, TriggerRange = 0; // radius of the ring while active, and while idle
    float CancelTime = 0;                    // seconds that the hero may leave an active POI
    PoiTriggerType TriggerType = PoiTriggerType::AutoRange;
    float TriggerTime = 0; // seconds that the hero stands in the ring before it activates
    Name Type;
    float IntervalTimer = 0; // seconds; counts up to TriggerTime or CancelTime
    bool DestroyWhenDone = false;
    State FinalState = State::Unknown; // why it failed; set by the system that fails it
    REFLECT(PoiCommonComponent, Id, AreaId, Position, ActiveRange, TriggerRange, CancelTime, TriggerType, TriggerTime,
            Type, IntervalTimer, DestroyWhenDone, FinalState)
};
REFLECT_ENUM(PoiCommonComponent::State, Unknown, Complete, Cancel, ObjectiveFail, PlayerDeathFail)

struct TriggerPhase { // on while the hero stands in the ring of an idle POI
    using Kind = Enableable;
};
struct PendingCancelPhase {}; // the hero has left an active POI
struct RequestActivePoi {};   // the player tapped its button: activates POIs with PoiTriggerType::ManualClick
struct CheckedTag {};         // its end has been processed
struct ProductionPhase {};    // completed, and not destroyed
struct CdPhase {};            // depleted ore, until its cooldown ends

// Rewards for completing the POI.
struct QuestRewardBuffer {
    using Kind = BufferElement;
    Name RewardId, RewardType;
    float Value = 0;
    REFLECT(QuestRewardBuffer, RewardId, RewardType, Value)
};

// ---- Entities created for a POI

// On the POI: the spawners that `ClearEnemyTag` checks.
struct PoiSpawnerEntityRef {
    using Kind = BufferElement;
    Entity Spawner;
    REFLECT(PoiSpawnerEntityRef, Spawner)
};
// On the owner of enemies or locks that were created for a POI: the POI's tag. Kills of these enemies count for it.
struct ContextRefId {
    Name TagValue;
    REFLECT(ContextRefId, TagValue)
};

// On the target of the step that created them, mostly the POI. They are destroyed together with it; spawners and locks
// also when it fails or is completed. Append whatever a new step creates to one of these buffers, and CleanUp.cpp
// destroys it.
struct NpcEntityRef {
    using Kind = CleanupBuffer;
    Engine::Entity Entity;
};
struct EnemyReference {
    using Kind = Cleanup;
    Entity EnemyEntity;
};
// Passive enemies, until a step enables their aggro.
struct EnemyRefBuffer {
    using Kind = CleanupBuffer;
    ElementInfoBuffer Info;
    Entity Value;
    Name SpawnerId; // their row in "POISpawner"
};
struct LockBuffer {
    using Kind = CleanupBuffer;
    Entity LockEntity;
};
struct QuestContextSpawnerRef { // on a target that is no POI, they stay while it has a `TemporarySpawnerTag`
    using Kind = CleanupBuffer;
    Entity SpawnerRef;
};
struct PlateEntity {
    using Kind = CleanupBuffer;
    Entity Plate;
};

// A pressure plate.
struct PlateComponent {
    float TimeToTrigger = 0, TriggerTimer = 0; // seconds
    bool IsTrigger = false;                    // lit, for good
    Name PoiId;                                // tag of its POI
    REFLECT(PlateComponent, TimeToTrigger, TriggerTimer, IsTrigger, PoiId)
};
struct TriggerCircleTag {};
struct ColumnTag {}; // on a totem, of which there is one at a time: abilities can target it alone

// ---- Goals: components of a step, which is completed when its goal is met

// All spawners of the POI are cleared.
struct ClearEnemyTag {
    REFLECT(ClearEnemyTag)
};

// Four plates of the POI are lit.
struct ActiveAllPlateTag {
    Name TargetTag;
    REFLECT(ActiveAllPlateTag, TargetTag)
};

// Enemies were killed: for one POI, or in the player's whole life (`CheckTotal`).
struct KillEnemyDataConfig {
    bool CheckTotal = false;
    Name SpecificContextTagIfNotCheckTotal;
    REFLECT(KillEnemyDataConfig, CheckTotal, SpecificContextTagIfNotCheckTotal)
};
struct KillEnemyRequirementBuffer {
    using Kind = BufferElement;
    Name EnemyName; // empty: any
    int KillCount = 0;
    REFLECT(KillEnemyRequirementBuffer, EnemyName, KillCount)
};

// Singleton: number of kills by POI tag and enemy.
struct KillEnemyCountStore {
    struct Key {
        Name Context, Enemy;
        bool operator==(const Key&) const = default;
    };
    struct Entry {
        Key Of;
        int Count = 0;
    };
    std::vector<Entry> KillCountDictionary; // few entries: linear search

    int CountOf(Name context, Name enemy) const; // empty `enemy`: kills of all enemies
    void Add(Name context, Name enemy, int count = 1);
    void Forget(Name context);
};

// ---- Target of the arrow at the hero's feet

struct TrackingIndicatorTargetTag {
    float CancelTime = 0;      // countdown in seconds; below 0: no number is shown
    float DistanceDisable = 0; // metres; the arrow is hidden when the hero is nearer
    REFLECT(TrackingIndicatorTargetTag, CancelTime, DistanceDisable)
};

} // namespace Game
