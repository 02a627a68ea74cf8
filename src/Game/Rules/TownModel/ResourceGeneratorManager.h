/*
 * Declares the entry point to the town's production, which joins buildings, workers, items and
 * transactions. Time is settled by the refresh methods, payouts then wait in the buildings, and
 * the claim methods grant them. Lookups return pointers into the buildings' own data or copies of
 * the payouts, while the salvage multipliers are kept in this class's own record.
 */
#pragma once
// Production of the town: generators, crafters, workers' tasks, salvage. Call a `Refresh` method before reading:
//
//     production.RefreshResourceGeneratorSystem(ResourceBuildingType::Mining);
//     production.ClaimResourceCrafterPayout("stone", button.Owner());

#include "Game/Rules/Services/IRewardService.h"
#include "Game/Rules/TownModel/ResourceGenerateService.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Rules/TownModel/WorkerManager.h"
#include "Game/Rules/UserData/ItemService.h"

namespace Game {

class ResourceGeneratorManager final : public BaseDataManager<UserResourceGenerator> {
public:
    // Everything but rewards is held by reference and has to outlive the manager.
    ResourceGeneratorManager(ResourceGenerateService& service, TownManager& towns, WorkerManager& workers,
                             TransactionManager& transactions, const ItemService& items,
                             const ItemSalvagePayoutBlueprint& salvageRows, SignalBus& signals, IRewardService* rewards)
        : service(service), towns(towns), workers(workers), transactions(transactions), items(items),
          salvageRows(salvageRows), signals(signals), rewards(rewards) {}

    void RefreshResourceGeneratorSystem(ResourceBuildingType type);
    void RefreshAll();

    // ---- Generators and crafters
    std::vector<ResourceCrafterData*> GetResourceCrafterDatas(ResourceBuildingType type, bool isUnlocked = true);
    ResourceCrafterData* GetResourceCrafterData(const std::string& id); // null: unknown or locked
    // Rates of all generators and crafters of a type of buildings. Most types have only crafters.
    std::vector<GeneratorRates*> GetAllResourceGenerator(ResourceBuildingType type);
    void UnlockResourceGenerator(const std::string& id);
    void CreateNewCraftRequest(int cycles, const std::string& crafterId, ResourceBuildingType type);
    // Empty if no job or salvage item is queued.
    std::optional<DateTime> GetNearestCompleteTime(ResourceBuildingType type);

    // ---- Workers
    void AssignWorkerToTask(const std::string& workerId, const std::string& crafterId, ResourceBuildingType type);
    // Expects a worker assigned to this very crafter, since the crafter's count is lowered without
    // a check.
    void RemoveWorkerFromTask(const std::string& workerId, const std::string& crafterId, ResourceBuildingType type);
    void AutoAssignWorkerToTask(ResourceBuildingType type); // distributes free workers evenly

    // ---- Collecting
    std::vector<PayoutRecord> GetPayouts(ResourceBuildingType type);
    // A copy; the payouts keep waiting until they are claimed.
    std::vector<PayoutRecord> GetResourceCrafterPayout(const std::string& crafterId);
    void ClaimResourceCrafterPayout(const std::string& crafterId, Ref<Object> source);
    void ClaimAll(ResourceBuildingType type, Ref<Object> source);

    // ---- Salvage
    void AppendItemSequenceResourceGenerator(std::shared_ptr<Item> item);
    void RemoveItemSequenceResourceGenerator(const std::string& itemId); // the item stays unchanged in the inventory
    // 0 if there is no salvage building.
    int GetItemSalvageCap();
    void IncreaseItemSalvageCap(int amount);
    std::vector<std::shared_ptr<Item>> GetItemSalvaging();
    double GetItemSalvageTotalTimeLeft(DateTime now); // seconds
    // False if seconds is not positive or nothing is queued. If seconds covers the whole queue,
    // everything is finished at once.
    bool ReduceActiveItemSalvageTime(float seconds);
    // Steps are subtracted, not compounded: from 1.0, two calls with 0.1 give 0.8. Items already
    // in the queue keep their period.
    void ReducePeriod(float amount) { Data->PeriodMultiply -= amount; }
    // Added to the multiplier, so 1.0 and 0.25 give 1.25; applies to items queued from then on.
    void IncreaseScrap(float amount) { Data->ScrapMultiply += amount; }

private:
    // Looked up on each call and null if the building does not exist, so callers test it.
    ItemSalvageBuilding* Salvage() { return towns.GetBuildingType<ItemSalvageBuilding>(ResourceBuildingType::Salvage); }
    void RefreshSalvage(ItemSalvageBuilding& salvage, DateTime now);
    // The payouts must already be out of the waiting lists, since it ends by refreshing all
    // production.
    void Grant(const std::vector<PayoutRecord>& payouts, ResourceBuildingType type, Ref<Object> source);

    ResourceGenerateService& service;
    TownManager& towns;
    WorkerManager& workers;
    TransactionManager& transactions;
    const ItemService& items;
    const ItemSalvagePayoutBlueprint& salvageRows;
    SignalBus& signals;
    // May be null; Grant then books payouts through transactions.
    IRewardService* rewards;
};

} // namespace Game
