#pragma once
// A place where something happens: the hero steps into its ring, stands there until it has filled, and the place comes
// alive. Then he has to do what it asks for, and is paid; who walks away for too long has lost it, and may try again.
//
//     idle → TriggerPhase → active ⇄ PendingCancelPhase → completed: gone, or ProductionPhase, or CdPhase
//                                                       → failed: gone, or idle again
//
// A place is one entity. It is the root of a small tree of tasks as well (Foundation/TaskModule), whose steps are what the
// hero has to do, and whose states are its own. Steps find the place, and whatever else they act on, by `TagComponent`:
// its value is the place's type, so all living places of one type answer together.

#include "Game/Data/Blueprints/Places.h"
#include "Game/World/POISpawnerSystem/Components.h"

namespace Game {

// ---- The place itself

struct PoiCommonComponent {
    enum class State : int32_t { Unknown = 0, Complete = 1, Cancel = 2, ObjectiveFail = 3, PlayerDeathFail = 4 };

    Name Id;     // its row in the table "MapEventPoi"
    Name AreaId; // the zone
    Vector3 Position;
    float ActiveRange = 0, TriggerRange = 0; // of its ring: while it is active, and while it waits
    float CancelTime = 0;                    // seconds that the hero may be away
    PoiTriggerType TriggerType = PoiTriggerType::AutoRange;
    float TriggerTime = 0; // seconds that he stands in the ring before it begins
    Name Type;
    float IntervalTimer = 0; // runs towards one of the two
    bool DestroyWhenDone = false;
    State FinalState = State::Unknown; // why it failed; whoever fails it says so
    REFLECT(PoiCommonComponent, Id, AreaId, Position, ActiveRange, TriggerRange, CancelTime, TriggerType, TriggerTime,
            Type, IntervalTimer, DestroyWhenDone, FinalState)
};
REFLECT_ENUM(PoiCommonComponent::State, Unknown, Complete, Cancel, ObjectiveFail, PlayerDeathFail)

struct TriggerPhase { // on while the hero stands in the ring of a place that waits
    using Kind = Enableable;
};
struct PendingCancelPhase {}; // he has left an active one
struct RequestActivePoi {};   // a tap: a place that waits for one may begin
struct CheckedTag {};         // its end has been dealt with
struct ProductionPhase {};    // it has been played, and stays
struct CdPhase {};            // ore that is mined, until it has grown again

// What it pays.
struct QuestRewardBuffer {
    using Kind = BufferElement;
    Name RewardId, RewardType;
    float Value = 0;
    REFLECT(QuestRewardBuffer, RewardId, RewardType, Value)
};

// ---- What was made for it

// On the place: the spawners that must be cleared.
struct PoiSpawnerEntityRef {
    using Kind = BufferElement;
    Entity Spawner;
    REFLECT(PoiSpawnerEntityRef, Spawner)
};
// On whoever owns enemies or locks that were made for a place: its tag. Kills count for it.
struct ContextRefId {
    Name TagValue;
    REFLECT(ContextRefId, TagValue)
};

// On the target of the step that made them, mostly the place. They are destroyed together with it; spawners and locks
// also when it fails or is done. Whoever makes something appends it here, and need not think of it again.
struct NpcEntityRef {
    using Kind = CleanupBuffer;
    Engine::Entity Entity;
};
struct EnemyReference {
    using Kind = Cleanup;
    Entity EnemyEntity;
};
// Enemies that stand about until a step wakes them.
struct EnemyRefBuffer {
    using Kind = CleanupBuffer;
    ElementInfoBuffer Info;
    Entity Value;
    Name SpawnerId; // the row that they came from
};
struct LockBuffer {
    using Kind = CleanupBuffer;
    Entity LockEntity;
};
struct QuestContextSpawnerRef { // with a `TemporarySpawnerTag` on a target that is no place, they stay until that goes
    using Kind = CleanupBuffer;
    Entity SpawnerRef;
};
struct PlateEntity {
    using Kind = CleanupBuffer;
    Entity Plate;
};

// A stone to stand on.
struct PlateComponent {
    float TimeToTrigger = 0, TriggerTimer = 0; // seconds
    bool IsTrigger = false;                    // it is lit, and stays so
    Name PoiId;                                // the tag of its place
    REFLECT(PlateComponent, TimeToTrigger, TriggerTimer, IsTrigger, PoiId)
};
struct TriggerCircleTag {};
struct ColumnTag {}; // on a totem, of which there is one at a time: abilities may be for it alone

// ---- Goals: on a step, which is completed when they are met

// Nobody is left of all whom the place's spawners bring.
struct ClearEnemyTag {
    REFLECT(ClearEnemyTag)
};

// Four stones of the place are lit.
struct ActiveAllPlateTag {
    Name TargetTag;
    REFLECT(ActiveAllPlateTag, TargetTag)
};

// Enemies have fallen: for a place, or in the player's whole life.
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

// How many have fallen for each place. There is one in the world.
struct KillEnemyCountStore {
    struct Key {
        Name Context, Enemy;
        bool operator==(const Key&) const = default;
    };
    struct Entry {
        Key Of;
        int Count = 0;
    };
    std::vector<Entry> KillCountDictionary; // a handful at most

    int CountOf(Name context, Name enemy) const; // an empty enemy: all of them
    void Add(Name context, Name enemy, int count = 1);
    void Forget(Name context);
};

// ---- The arrow at the hero's feet points at one of these

struct TrackingIndicatorTargetTag {
    float CancelTime = 0;      // seconds that it counts down; less than nothing: no number
    float DistanceDisable = 0; // when he is nearer, it hides
    REFLECT(TrackingIndicatorTargetTag, CancelTime, DistanceDisable)
};

} // namespace Game
