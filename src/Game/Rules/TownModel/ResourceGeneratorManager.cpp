/*
 * Keeps the town's production up to date and hands finished goods to the player. A refresh turns
 * the time passed into payouts that wait in the building; a claim empties them, grants them and
 * refreshes every building again. Salvage takes its own path, in which the start time of the
 * queue's head is passed on from item to item. Assigning or removing a worker refreshes first, so
 * that time already passed is settled under the old efficiency.
 */
#include "Game/Rules/TownModel/ResourceGeneratorManager.h"

#include "Game/Data/Constants/Payouts.h"

namespace Game {

SAVED_RECORD(UserResourceGenerator)

// ---- Refreshing

void ResourceGeneratorManager::RefreshAll() {
    for (auto& [type, building] : towns.GetBuildingTypes()) RefreshResourceGeneratorSystem(type);
}

void ResourceGeneratorManager::RefreshResourceGeneratorSystem(ResourceBuildingType type) {
    BuildingType* building = towns.GetBuildingType(type);
    if (!building) return;
    const DateTime now = Clock::UtcNow();
    // Salvage skips the loops below, since its queue works on one item at a time.
    if (auto* salvage = dynamic_cast<ItemSalvageBuilding*>(building)) return RefreshSalvage(*salvage, now);
    for (auto& [id, generator] : building->ResourceGenerators) {
        // Runs without a cycle limit and requires workers; the salvage call below does the
        // opposite on both counts.
        if (generator.IsUnlocked) service.RefreshGenerate(now, generator, *building, false, true);
    }
    for (ResourceCrafterData* crafter : building->Crafters()) service.RefreshCrafter(*crafter, *building);
}

// Items are salvaged one after another: each starts when the previous one ends.
void ResourceGeneratorManager::RefreshSalvage(ItemSalvageBuilding& salvage, DateTime now) {
    auto& queue = salvage.Queue();
    const bool wasBusy = !queue.empty();
    while (!queue.empty()) {
        const std::string id = queue.front().Item2.Id;
        // An entry may have no item. The empty id then lets DequeueItemSalvageQueue remove
        // whatever is in front.
        const std::string item = queue.front().Item1 ? queue.front().Item1->Id : "";
        // A copy, since the payment removes it from the queue.
        ResourceGenerator head = queue.front().Item2;
        const DateTime before = head.LastEndCycleTime;
        // An item with no start time, or one in the future after the clock was set back, starts
        // now. The next line writes this to the queue as well, because head is a copy.
        if (head.LastEndCycleTime.Ticks == 0 || now < head.LastEndCycleTime) head.LastEndCycleTime = now;
        queue.front().Item2.LastEndCycleTime = head.LastEndCycleTime;
        if (!service.IsEnoughInput(1, head)) { // the item no longer exists
            towns.DequeueItemSalvageQueue(item);
            // The loop goes on only if the head is gone, so it is erased directly if the dequeue
            // left it there.
            if (!queue.empty() && queue.front().Item2.Id == id) queue.erase(queue.begin());
            // The missing item takes up no time: its successor gets the start time it had, or now
            // if it had none.
            if (!queue.empty()) queue.front().Item2.LastEndCycleTime = before.Ticks ? before : now;
            continue;
        }
        // With periods of 60 seconds, a start at 10:00:00 and a refresh at 10:02:30, the first
        // item ends at 10:01:00, the second at 10:02:00, and the third stays in front with 30
        // seconds done.
        const DateTime end = head.LastEndCycleTime + TimeSpan::Seconds(head.Period());
        if (now < end) break;
        queue.front().Item2.LastEndCycleTime = end; // the next one starts here
        // The copy still has the old start, so a full period has passed for it, while the queue
        // entry already has the end time that the dequeue hands to the next item.
        service.RefreshGenerate(now, head, salvage, true, false);
        if (!queue.empty() && queue.front().Item2.Id == id) break; // no period: it would never end
    }
    // Also signalled when the queue has just run empty, since the building then stops working.
    if (wasBusy || !queue.empty()) service.AnimateBuilding(ResourceBuildingType::Salvage);
}

// ---- Generators and crafters

std::vector<ResourceCrafterData*> ResourceGeneratorManager::GetResourceCrafterDatas(ResourceBuildingType type,
                                                                                    bool isUnlocked) {
    BuildingType* building = towns.GetBuildingType(type);
    return building ? building->Crafters(isUnlocked) : std::vector<ResourceCrafterData*>();
}

ResourceCrafterData* ResourceGeneratorManager::GetResourceCrafterData(const std::string& id) {
    for (auto& [type, building] : towns.GetBuildingTypes()) {
        if (auto* crafter = building->GetResourceCrafterData(id)) return crafter;
    }
    return nullptr;
}

std::vector<GeneratorRates*> ResourceGeneratorManager::GetAllResourceGenerator(ResourceBuildingType type) {
    std::vector<GeneratorRates*> rates;
    if (BuildingType* building = towns.GetBuildingType(type)) {
        for (auto& [id, generator] : building->ResourceGenerators) rates.push_back(&generator);
        for (auto& [id, crafter] : building->ResourceCrafterDatas) rates.push_back(&crafter);
    }
    return rates;
}

// Both maps are checked because loading enters every row under the same id as generator and as
// crafter. The contains test keeps an unknown id from creating an entry.
void ResourceGeneratorManager::UnlockResourceGenerator(const std::string& id) {
    for (auto& [type, building] : towns.GetBuildingTypes()) {
        if (building->ResourceGenerators.contains(id)) building->ResourceGenerators[id].IsUnlocked = true;
        if (building->ResourceCrafterDatas.contains(id)) building->ResourceCrafterDatas[id].IsUnlocked = true;
    }
}

// Does nothing, and reports nothing, if the crafter is not found, cycles is zero or negative, or
// the inputs do not cover all cycles; a request is not cut down to what can be paid.
void ResourceGeneratorManager::CreateNewCraftRequest(int cycles, const std::string& crafterId,
                                                     ResourceBuildingType type) {
    BuildingType* building = towns.GetBuildingType(type);
    ResourceCrafterData* crafter = building ? building->GetResourceCrafterData(crafterId) : nullptr;
    if (crafter && cycles > 0 && service.IsEnoughInput(cycles, *crafter))
        service.CreateNewCraftRequest(cycles, *crafter, *building);
}

// Gives a point in time, not a duration, and it may lie in the past if no refresh came before.
// Salvage counts its head, other buildings the first job of each crafter: ends at 12:05 and 12:03
// give 12:03. Continuous generators are not considered, and the result is empty if nothing is
// queued.
std::optional<DateTime> ResourceGeneratorManager::GetNearestCompleteTime(ResourceBuildingType type) {
    std::optional<DateTime> nearest;
    auto consider = [&](DateTime from, double seconds) {
        const DateTime end = from + TimeSpan::Seconds(seconds);
        if (!nearest || end < *nearest) nearest = end;
    };
    BuildingType* building = towns.GetBuildingType(type);
    if (auto* salvage = dynamic_cast<ItemSalvageBuilding*>(building)) {
        if (!salvage->Queue().empty()) {
            const ResourceGenerator& head = salvage->Queue().front().Item2;
            consider(head.LastEndCycleTime, head.Period());
        }
    } else if (building) {
        for (ResourceCrafterData* crafter : building->Crafters()) {
            const auto& jobs = building->ResourceCrafters[crafter->Id].queue;
            if (!jobs.empty()) consider(crafter->LastEndCycleTime, jobs.front().Seconds());
        }
    }
    return nearest;
}

// ---- Workers

void ResourceGeneratorManager::AssignWorkerToTask(const std::string& workerId, const std::string& crafterId,
                                                  ResourceBuildingType type) {
    BuildingType* building = towns.GetBuildingType(type);
    ResourceCrafterData* crafter = building ? building->GetResourceCrafterData(crafterId) : nullptr;
    if (!crafter) return;
    RefreshResourceGeneratorSystem(type); // first, without the new worker
    workers.AssignWorkerToTask(workerId, crafterId, type);
    ++crafter->WorkerCount;
    const Worker& worker = workers.GetWorker(workerId);
    building->ModifyEfficiency(crafterId, worker.ModifierValue, worker.Modifier, true);
}

void ResourceGeneratorManager::RemoveWorkerFromTask(const std::string& workerId, const std::string& crafterId,
                                                    ResourceBuildingType type) {
    BuildingType* building = towns.GetBuildingType(type);
    ResourceCrafterData* crafter = building ? building->GetResourceCrafterData(crafterId) : nullptr;
    if (!crafter) return;
    // Settles the time so far while the worker still counts; afterwards it would be reckoned
    // without them.
    RefreshResourceGeneratorSystem(type);
    workers.RemoveWorkerFromTask(workerId);
    --crafter->WorkerCount;
    const Worker& worker = workers.GetWorker(workerId);
    building->ModifyEfficiency(crafterId, worker.ModifierValue, worker.Modifier, false);
}

// Gives each idle worker to the crafter with the fewest workers, the first one on a tie. With a
// maximum of 5 and crafters holding 2 and 1, room is 2: the counts become 2 and 2, then 3 and 2,
// and any further idle workers stay free.
void ResourceGeneratorManager::AutoAssignWorkerToTask(ResourceBuildingType type) {
    RefreshResourceGeneratorSystem(type);
    int room = workers.GetMaxWorkerCount(type);
    for (ResourceCrafterData* crafter : GetResourceCrafterDatas(type)) room -= crafter->WorkerCount;
    std::vector<std::string> idle;
    // Ids are collected beforehand, since each assignment changes who is inactive.
    for (const Worker* worker : workers.GetInactiveWorkers()) idle.push_back(worker->Id);
    for (const std::string& worker : idle) {
        // Fetched anew for every worker, because AssignWorkerToTask refreshes the building and
        // changes the counts.
        const auto crafters = GetResourceCrafterDatas(type);
        if (room-- <= 0 || crafters.empty()) return;
        AssignWorkerToTask(worker, (*std::ranges::min_element(crafters, {}, &ResourceCrafterData::WorkerCount))->Id,
                           type);
    }
}

// ---- Collecting

std::vector<PayoutRecord> ResourceGeneratorManager::GetPayouts(ResourceBuildingType type) {
    std::vector<PayoutRecord> all;
    if (BuildingType* building = towns.GetBuildingType(type)) {
        for (const WaitingPayouts* waiting : {&building->WaitingCraftPayouts, &building->WaitingGeneratePayouts}) {
            for (const auto& [id, payouts] : *waiting) all.insert(all.end(), payouts.begin(), payouts.end());
        }
    }
    std::erase_if(all, [](const PayoutRecord& payout) { return payout.PayoutAmount <= 0; });
    return all;
}

// Unlike GetPayouts, covers craft payouts alone and does not filter out amounts of zero.
std::vector<PayoutRecord> ResourceGeneratorManager::GetResourceCrafterPayout(const std::string& crafterId) {
    for (auto& [type, building] : towns.GetBuildingTypes()) {
        auto found = building->WaitingCraftPayouts.find(crafterId);
        if (found != building->WaitingCraftPayouts.end()) return found->second;
    }
    return {};
}

void ResourceGeneratorManager::ClaimResourceCrafterPayout(const std::string& crafterId, Ref<Object> source) {
    ResourceCrafterData* crafter = GetResourceCrafterData(crafterId);
    if (!crafter) return;
    const ResourceBuildingType type = crafter->StaticData->ResourceType;
    // The waiting list is emptied before the grant, because Grant ends in a refresh that may store
    // new payouts under this id. Emptying it afterwards would lose those.
    Grant(std::exchange(towns.GetBuildingType(type)->WaitingCraftPayouts[crafterId], {}), type, source);
    crafter->CraftState.SetAndNotify(crafter->CraftState); // notifies, since the crafter looks different now
}

void ResourceGeneratorManager::ClaimAll(ResourceBuildingType type, Ref<Object> source) {
    BuildingType* building = towns.GetBuildingType(type);
    if (!building) return;
    // Copied, then cleared, then granted, for the same reason as in ClaimResourceCrafterPayout.
    const std::vector<PayoutRecord> payouts = GetPayouts(type);
    building->WaitingCraftPayouts.clear();
    building->WaitingGeneratePayouts.clear();
    Grant(payouts, type, source);
    if (ItemSalvageBuilding* salvage = type == ResourceBuildingType::Salvage ? Salvage() : nullptr)
        salvage->CraftState.SetAndNotify(salvage->CraftState);
}

void ResourceGeneratorManager::Grant(const std::vector<PayoutRecord>& payouts, ResourceBuildingType type,
                                     Ref<Object> source) {
    // Quests are told first, and from the unfiltered list.
    TellPayouts(signals, payouts);
    AssetList won;
    for (const PayoutRecord& payout : payouts) {
        if (payout.PayoutAmount > 0)
            won.push_back(std::make_shared<Asset>(payout.PayoutAssetId, static_cast<float>(payout.PayoutAmount),
                                                  payout.AssetType));
    }
    if (won.empty()) return;
    TransactionResult result(BuildingLocation(type), std::move(won));
    // Without a reward service the payouts are booked directly, with no effects shown. Neither
    // call is awaited.
    if (rewards)
        rewards->ClaimAndPlayVfx(std::move(result), source).Forget();
    else
        transactions.ReceivePayouts(std::move(result)).Forget();
    RefreshAll(); // automatic production may have waited for this material
}

// ---- Salvage

void ResourceGeneratorManager::AppendItemSequenceResourceGenerator(std::shared_ptr<Item> item) {
    ItemSalvageBuilding* salvage = Salvage();
    if (!salvage) return;
    ResourceGeneratorRecord row;
    // The item's id keeps the row's key distinct for items of the same type and rarity.
    row.Id = Format("{0}_{1}_{2}", EnumText(item->StaticData->ItemType), EnumText(item->Rarity), item->Id);
    row.ResourceType = ResourceBuildingType::Salvage;
    // Period and output are worked out once, on queueing: a multiplier of 0.8 and 100 seconds give
    // 80. Later changes to the multipliers do not alter this row.
    row.DefaultPeriod = Data->PeriodMultiply * static_cast<float>(salvageRows.GetDataById(item->Rarity).SalvageTime);
    // The item itself is the input, so IsEnoughInput fails once it has left the inventory.
    row.Input = {{item->Id, 1, StaticValue::PaymentPayoutType::ItemSalvage}};
    row.Output = items.GetSalvagePayout(*item, Data->ScrapMultiply);
    salvage->AppendResourceGenerator(std::move(row), std::move(item));
    // Gives the item its start time if it is now the head.
    RefreshResourceGeneratorSystem(ResourceBuildingType::Salvage);
}

void ResourceGeneratorManager::RemoveItemSequenceResourceGenerator(const std::string& itemId) {
    ItemSalvageBuilding* salvage = Salvage();
    if (!salvage) return;
    auto& queue = salvage->Queue();
    auto found =
        std::ranges::find_if(queue, [&](const auto& entry) { return entry.Item1 && entry.Item1->Id == itemId; });
    if (found == queue.end()) return;
    if (found == queue.begin()) {
        // The dequeue hands this time to the next item, which would otherwise be credited with the
        // time spent on the removed one.
        found->Item2.LastEndCycleTime = Clock::UtcNow(); // start of the next one
        towns.DequeueItemSalvageQueue(itemId);
    } else {
        // Not the head, so the running item keeps its start time. The row goes first, since
        // erasing the entry invalidates found.
        salvage->MappedResourceGeneratorRecords.erase(found->Item2.Id);
        queue.erase(found);
        salvage->LinkRows();
        salvage->CraftState.SetAndNotify(CraftState::Crafting);
    }
    service.AnimateBuilding(ResourceBuildingType::Salvage);
}

int ResourceGeneratorManager::GetItemSalvageCap() { return Salvage() ? Salvage()->Cap : 0; }
void ResourceGeneratorManager::IncreaseItemSalvageCap(int amount) {
    if (Salvage()) Salvage()->Cap += amount;
}

// In queue order, the running item first. An element is null if its entry has no item.
std::vector<std::shared_ptr<Item>> ResourceGeneratorManager::GetItemSalvaging() {
    std::vector<std::shared_ptr<Item>> queued;
    if (Salvage()) {
        for (const auto& entry : Salvage()->Queue()) queued.push_back(entry.Item1);
    }
    return queued;
}

// Adds the rest of the head to the full periods behind it: a head of 60 seconds started 20 seconds
// ago and two items of 30 give 40 + 30 + 30 = 100. An overdue head counts as 0, and a start in the
// future as a full period.
double ResourceGeneratorManager::GetItemSalvageTotalTimeLeft(DateTime now) {
    double seconds = 0;
    if (!Salvage()) return 0;
    for (const auto& entry : Salvage()->Queue()) {
        const ResourceGenerator& generator = entry.Item2;
        const bool isRunning = &entry == &Salvage()->Queue().front() && generator.LastEndCycleTime.Ticks != 0;
        const double passed = isRunning ? std::max(0.0, (now - generator.LastEndCycleTime).TotalSeconds()) : 0;
        seconds += std::max(0.0, generator.Period() - passed);
    }
    return seconds;
}

bool ResourceGeneratorManager::ReduceActiveItemSalvageTime(float seconds) {
    ItemSalvageBuilding* salvage = Salvage();
    if (seconds <= 0 || !salvage || salvage->Queue().empty()) return false;
    if (GetItemSalvageTotalTimeLeft(Clock::UtcNow()) <= seconds) {
        service.FinishItemSalvage(*salvage);
    } else {
        // Moving the start back lets a surplus reach the next item. If the head has 10 seconds
        // left and 30 are taken off, it ended 20 seconds ago, and the next refresh starts its
        // successor with 20 seconds done.
        DateTime& start = salvage->Queue().front().Item2.LastEndCycleTime;
        start = start - TimeSpan::Seconds(seconds);
    }
    return true;
}

} // namespace Game
