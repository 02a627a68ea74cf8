#pragma once
// Saved records of the town: building slots, workers, production queues. Dates are in UTC; year 1 means none.

#include "Engine/Async/Observable.h"
#include "Engine/Base/Ordered.h"
#include "Game/Data/Blueprints/Town.h"
#include "Game/Rules/UserData/Collectibles.h"

namespace Game {

// ---- Building slots

enum class SlotState { OpenSlot, Built, Destroyed, Building };
REFLECT_ENUM(SlotState, OpenSlot, Built, Destroyed, Building)

struct BuildingInfo {
    std::string BuildingBlueprintId;
    int Level = 0; // 0: not built yet
    REFLECT(BuildingInfo, BuildingBlueprintId, Level)
};
struct BuildingSlot {
    Game::SlotState SlotState = Game::SlotState::OpenSlot;
    Game::BuildingInfo BuildingInfo; // current building; during an upgrade still with the old level
    int64_t buildFinishTime = 0;     // ticks
    int buildFinishLevel = 0;
    REFLECT(BuildingSlot, SlotState, BuildingInfo, buildFinishTime, buildFinishLevel)

    void StartBuild(const std::string& buildingId, int level, float seconds);
    void FinishBuild();
    void CancelBuild();
    void Destroy();
};
struct Town {
    std::string Id;
    bool IsUnlocked = false;
    std::vector<BuildingSlot> BuildingSlots;
    REFLECT(Town, Id, IsUnlocked, BuildingSlots)

    const TownRecord* StaticData = nullptr;
    int GetBuildingCount(const std::string& buildingId) const; // includes buildings under construction
    int GetMaxLevel(const std::string& buildingId) const;
};

// ---- Production

enum class CraftState { Idle, Crafting, WaitingCollect };
REFLECT_ENUM(CraftState, Idle, Crafting, WaitingCollect)

// Efficiency of a resource generator or crafter.
struct GeneratorRates {
    float DecreaseInputRate = 0, IncreaseOutputRate = 0;
};

// Produces continuously, cycle by cycle.
struct ResourceGenerator : GeneratorRates {
    std::string Id;
    float SpeedRate = 1; // factor of its period: lower is faster
    bool IsUnlocked = false;
    DateTime LastEndCycleTime;
    int WorkerCount = 0;
    bool IsSequenceWaiting = false; // waits in a queue
    REFLECT(ResourceGenerator, Id, IncreaseOutputRate, DecreaseInputRate, SpeedRate, IsUnlocked, LastEndCycleTime,
            WorkerCount, IsSequenceWaiting)

    const ResourceGeneratorRecord* StaticData = nullptr;
    float Period() const { return StaticData ? StaticData->DefaultPeriod * SpeedRate : 0; } // seconds
};

// Produces on request: jobs are paid and queued.
struct ResourceCrafterData : GeneratorRates {
    std::string Id;
    float SpeedRate = 1;
    OrderedMap<std::string, float> OutputRemainders; // fractions carried over, by asset id
    bool IsUnlocked = false, IsAutoCrafting = false;
    DateTime LastEndCycleTime; // start of the running job
    int WorkerCount = 0;
    Observable<Game::CraftState> CraftState = Game::CraftState::Idle;
    REFLECT(ResourceCrafterData, Id, IncreaseOutputRate, DecreaseInputRate, SpeedRate, OutputRemainders, IsUnlocked,
            IsAutoCrafting, LastEndCycleTime, WorkerCount, CraftState)

    const ResourceGeneratorRecord* StaticData = nullptr;
    float Period() const { return StaticData ? StaticData->DefaultPeriod * SpeedRate : 0; }
    ResourceCrafterData Clone() const; // a snapshot for a job
};
struct ResourceCrafterJob {
    std::string Id;
    int CycleAmount = 0;
    ResourceCrafterData SnapCrafterData; // rates at the time of payment
    REFLECT(ResourceCrafterJob, Id, CycleAmount, SnapCrafterData)

    double Seconds() const { return SnapCrafterData.Period() * static_cast<float>(CycleAmount); }
};

template<class T> struct RemoveAbleQueue {
    std::vector<T> queue; // the first one is running
    REFLECT(RemoveAbleQueue, queue)
};

struct DepletedMinerTracking {
    DateTime StartTime;
    std::string MinerId;
    REFLECT(DepletedMinerTracking, StartTime, MinerId)
};

using WaitingPayouts = OrderedMap<std::string, std::vector<PayoutRecord>>; // by producer; each asset once

// Production of all buildings of one type.
struct BuildingType {
    virtual ~BuildingType() = default;

    ResourceBuildingType Type = ResourceBuildingType::Unknown;
    OrderedMap<std::string, ResourceCrafterData> ResourceCrafterDatas;
    OrderedMap<std::string, ResourceGenerator> ResourceGenerators;
    OrderedMap<std::string, RemoveAbleQueue<ResourceCrafterJob>> ResourceCrafters; // by crafter id
    WaitingPayouts WaitingGeneratePayouts, WaitingCraftPayouts;
    REFLECT(BuildingType, Type, ResourceCrafterDatas, ResourceGenerators, ResourceCrafters, WaitingGeneratePayouts,
            WaitingCraftPayouts)

    virtual bool IsWorking() const;
    std::vector<ResourceCrafterData*> Crafters(bool isUnlocked = true);
    ResourceCrafterData* GetResourceCrafterData(const std::string& id); // null: unknown or locked
    // Applies or removes a worker's skill.
    void ModifyEfficiency(const std::string& crafterId, float value, WorkerModifier modifier, bool isAdd);
};
struct ManualBuildingType : BuildingType {
    REFLECT_DERIVED(ManualBuildingType, BuildingType)
};
struct SmeltingForgeBuilding final : ManualBuildingType {
    REFLECT_DERIVED(SmeltingForgeBuilding, ManualBuildingType)
};
struct ExcavationHubBuilding final : ManualBuildingType {
    OrderedMap<std::string, std::vector<DepletedMinerTracking>> DepletedMinertrackings; // by crafter id
    REFLECT_DERIVED(ExcavationHubBuilding, ManualBuildingType, DepletedMinertrackings)

    std::string GetGeneratorCrafterDataId(const std::string& resourceId) const; // empty: no crafter uses it
};
// Salvages items into materials, one after another.
struct ItemSalvageBuilding final : BuildingType {
    struct Entry {
        std::shared_ptr<Item> Item1;
        ResourceGenerator Item2;
        REFLECT(Entry, Item1, Item2)
    };
    RemoveAbleQueue<Entry> RunningSequenceResourceGenerator;
    OrderedMap<std::string, ResourceGeneratorRecord> MappedResourceGeneratorRecords; // generated rows, by generator id
    int Cap = 0;
    Observable<Game::CraftState> CraftState = Game::CraftState::Idle;
    float BonusShardPercentage = 0, PeriodBonus = 0;
    REFLECT_DERIVED(ItemSalvageBuilding, BuildingType, RunningSequenceResourceGenerator, MappedResourceGeneratorRecords,
                    Cap, CraftState, BonusShardPercentage, PeriodBonus)

    bool IsWorking() const override { return !RunningSequenceResourceGenerator.queue.empty(); }
    std::vector<Entry>& Queue() { return RunningSequenceResourceGenerator.queue; }
    void AppendResourceGenerator(ResourceGeneratorRecord row, std::shared_ptr<Item> item);
    void LinkRows(); // pointers to rows of the queue, which may have moved
};

struct CentralCommandPlace {
    std::string townId;
    int buildingSlotIndex = 0;
    REFLECT(CentralCommandPlace, townId, buildingSlotIndex)
};
struct UserTown {
    OrderedMap<std::string, Town> Towns;
    OrderedMap<ResourceBuildingType, std::shared_ptr<BuildingType>> BuildingTypes;
    bool BuiltCentralBuilding = false;
    CentralCommandPlace CentralCommandModel;
    REFLECT(UserTown, Towns, BuildingTypes, BuiltCentralBuilding, CentralCommandModel)
};

// ---- Workers

enum class TaskState { NotAssigned, Assigned };
REFLECT_ENUM(TaskState, NotAssigned, Assigned)

struct WorkerTask {
    std::string ResourceCrafterId;
    ResourceBuildingType ResourceType = ResourceBuildingType::Mining;
    Game::TaskState TaskState = Game::TaskState::NotAssigned;
    REFLECT(WorkerTask, ResourceCrafterId, ResourceType, TaskState)
};
struct Worker {
    std::string Id;
    int Level = 1;
    WorkerModifier Modifier = WorkerModifier::DecreaseInput;
    float ModifierValue = 0;
    Game::WorkerTask WorkerTask;
    REFLECT(Worker, Id, Level, Modifier, ModifierValue, WorkerTask)
};
struct UserWorker {
    OrderedMap<std::string, Worker> Workers;
    OrderedMap<ResourceBuildingType, std::vector<std::string>> WorkerAssignLog; // the oldest first
    OrderedMap<ResourceBuildingType, int> MaxWorkerResourceTypes;
    REFLECT(UserWorker, Workers, WorkerAssignLog, MaxWorkerResourceTypes)
};

struct UserResourceGenerator { // bonuses of salvage
    float PeriodMultiply = 1, ScrapMultiply = 1;
    REFLECT(UserResourceGenerator, PeriodMultiply, ScrapMultiply)
};

} // namespace Game
