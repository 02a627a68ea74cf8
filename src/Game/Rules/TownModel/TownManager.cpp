/*
 * Looks after the saved towns: ties them to the static tables on loading, and builds, upgrades,
 * cancels and destroys buildings in their slots. A build is paid for first, then the slot changes
 * and signals announce it, and finishing it grants the effects of the level and reports to quests.
 * Undoing works the other way round: the slot is changed before the refund is awaited. It also
 * owns the building types that production works on, including the removal of finished items from
 * the salvage queue.
 */
#include "Game/Rules/TownModel/TownManager.h"

#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/TownModel/Signals.h"
#include "Game/Rules/UserData/InventoryManager.h"

namespace Game {

SAVED_RECORD(UserTown)

namespace Deed = StaticValue::RequirementQuestStaticValue;

// ---- Loading

void TownManager::OnDataInitialized() {
    // Saved towns may differ from the table: a town without a row keeps its slots as they are, and
    // the others only gain slots. With 4 saved and 6 in the table there are 6; with 8 saved there
    // are still 8. The first town becomes the current one if none is set.
    for (auto& [id, town] : Data->Towns) {
        town.StaticData = towns.TryGetValue(id);
        if (town.StaticData)
            town.BuildingSlots.resize(std::max<size_t>(town.BuildingSlots.size(), town.StaticData->MaxBuildingSlots));
        if (currentTownId.empty()) currentTownId = id;
    }
    LoadResourceGenerator();
    // Has to come second, since it needs the salvage building that LoadResourceGenerator creates
    // in a new save.
    LoadSalvageQueue();
}

// Fills the save up with what the tables know but it lacks, and renews the pointers to table rows.
// Existing progress is kept, so it can run on new and old saves alike.
void TownManager::LoadResourceGenerator() {
    auto& types = Data->BuildingTypes;
    for (const auto& [id, row] : buildings) {
        // One object serves all buildings of a type, so further rows of that type are passed over.
        // A null entry is replaced.
        if (types.contains(row.BuildingType) && types[row.BuildingType]) continue;
        std::shared_ptr<BuildingType> made;
        if (row.BuildingType == ResourceBuildingType::Salvage) made = std::make_shared<ItemSalvageBuilding>();
        if (row.BuildingType == ResourceBuildingType::Smelting) made = std::make_shared<SmeltingForgeBuilding>();
        if (row.BuildingType == ResourceBuildingType::Mining) made = std::make_shared<ExcavationHubBuilding>();
        // Types without a production class get no entry, and GetBuildingType returns null for
        // them.
        if (!made) continue;
        made->Type = row.BuildingType;
        types[row.BuildingType] = std::move(made);
    }
    for (const auto& [id, row] : generators) {
        BuildingType* type = GetBuildingType(row.ResourceType);
        if (!type) continue;
        auto link = [&](auto& producers) {
            const bool isNew = !producers.contains(id);
            auto& producer = producers[id];
            producer.Id = id;
            producer.StaticData = &row;
            // Just for new entries; otherwise every load would reset what the player has unlocked.
            if (isNew) producer.IsUnlocked = row.IsDefaultUnlocked;
        };
        link(type->ResourceGenerators);
        link(type->ResourceCrafterDatas);
        // Queued jobs carry their own snapshot of the crafter, whose row pointer must be set too.
        // The lookup also creates an empty queue for a new crafter.
        for (ResourceCrafterJob& job : type->ResourceCrafters[id].queue) job.SnapCrafterData.StaticData = &row;
        // The bare lookup creates the entry if it is absent and leaves a saved one alone.
        if (auto* hub = dynamic_cast<ExcavationHubBuilding*>(type)) hub->DepletedMinertrackings[id];
    }
}

// Drops the generated rows of items that no longer exist. The queue notices on its own when their turn comes.
void TownManager::LoadSalvageQueue() {
    auto* salvage = GetBuildingType<ItemSalvageBuilding>(ResourceBuildingType::Salvage);
    if (!salvage) return;
    OrderedMap<std::string, ResourceGeneratorRecord> rows;
    for (ItemSalvageBuilding::Entry& entry : salvage->Queue()) {
        if (!entry.Item1 || !inventory.HaveItem(entry.Item1->Id)) continue;
        // Replaces the loaded item with the one from the inventory, so that the queue refers to
        // the item the player owns.
        entry.Item1 = inventory.GetSpecificItem(entry.Item1->Id);
        auto row = salvage->MappedResourceGeneratorRecords.find(entry.Item2.Id);
        if (row != salvage->MappedResourceGeneratorRecords.end()) rows[row->first] = row->second;
    }
    salvage->MappedResourceGeneratorRecords = std::move(rows);
    // Last, because the map that holds the rows has just been replaced.
    salvage->LinkRows();
}

// ---- Building

void TownManager::AddTown(const std::string& townId, bool isUnlocked) {
    // A town already owned stays as it is, and isUnlocked is then ignored.
    if (Data->Towns.contains(townId)) return;
    const TownRecord& row = towns.GetDataById(townId);
    Town town{townId, isUnlocked, std::vector<BuildingSlot>(static_cast<size_t>(row.MaxBuildingSlots))};
    town.StaticData = &row;
    Data->Towns[townId] = std::move(town);
    if (currentTownId.empty()) currentTownId = townId;
}

// Checks the slot and the requirements, takes payment, then starts the build. The strings are
// passed by value since they are needed after the payment, when a caller's references might be
// gone. It ends silently if the slot is unknown, already building or being paid for.
Task<> TownManager::StartBuildBuilding(std::string townId, int index, std::string buildingId, int level,
                                       bool isIgnoreRequirements, bool isIgnoreCost) {
    const std::pair<std::string, int> plot{townId, index};
    const BuildingSlot* before = GetBuildingSlotFromTown(townId, index);
    if (!before || before->SlotState == SlotState::Building || std::ranges::find(paying, plot) != paying.end())
        co_return;
    if (!isIgnoreRequirements && !ValidateRequirements(buildingId, level)) co_return;
    const BuildingRecord& building = buildings.GetDataById(buildingId);
    const BuildingLevelRecord& row = building.GetLevelRecord(level);
    if (!isIgnoreCost) {
        // Marks the plot while the payment is pending. The slot is not yet in the Building state
        // then, so a second call would otherwise pay again.
        paying.push_back(plot);
        std::exception_ptr failure;
        // The failure is kept until the mark is removed; otherwise the plot could not be built on
        // again. It is then passed to the caller, with the slot unchanged.
        try {
            co_await PayServices::PayOnRequirement(row.Requirements, transactions, building.GetLocation());
        } catch (...) { failure = std::current_exception(); }
        std::erase(paying, plot);
        if (failure) std::rethrow_exception(failure);
    }
    // Looked up again, since the pointer from before the payment may no longer be valid.
    BuildingSlot* slot = GetBuildingSlotFromTown(townId, index);
    if (!slot) co_return; // another save was loaded meanwhile
    slot->StartBuild(buildingId, level, row.TimeToBuild);
    signals.Fire(UpdateBuildingSlotEntitySignal{townId, index});
}

// False if nothing is being built there. The finish time is not compared with the clock here, so
// the caller decides when the build is due.
bool TownManager::FinishBuildBuilding(const std::string& townId, int index) {
    BuildingSlot* slot = GetBuildingSlotFromTown(townId, index);
    if (!slot || slot->SlotState != SlotState::Building) return false;
    slot->FinishBuild();
    const BuildingRecord& building = buildings.GetDataById(slot->BuildingInfo.BuildingBlueprintId);
    // Read after FinishBuild, so that the effects and quests below get the level just reached.
    const int level = slot->BuildingInfo.Level;
    if (building.BuildingType == ResourceBuildingType::Center) {
        // Remembers where the centre stands; GetTownCenterLevel reads the level from this slot.
        Data->CentralCommandModel = {townId, index};
        Data->BuiltCentralBuilding = true;
    }
    signals.Fire(UpdateBuildingSlotEntitySignal{townId, index});
    signals.Fire(BuildingVFXSignal{"Finish", townId, index});
    ReceiveBuildingEffect(building, level);
    const std::string type = EnumText(building.BuildingType);
    // Level 1 counts as a new building, higher levels as an upgrade. OwnBuilding below is reported
    // in both cases.
    Track(level == 1 ? Deed::BuildBuilding : Deed::UpgradeBuilding, type);
    if (building.BuildingType == ResourceBuildingType::Center) {
        Track(level == 1 ? Deed::BuildTownCenter : Deed::UpgradeTowerCenter, type);
        signals.Fire(TownChangeSignal{level});
    }
    Track(Deed::OwnBuilding, type);
    return true;
}

// Grants what the given level adds, without the levels below it, which were granted when they were
// finished.
void TownManager::ReceiveBuildingEffect(const BuildingRecord& building, int level) {
    AssetList effects;
    for (const BuildingEffectRecord& effect : building.GetLevelRecord(level).BuildingEffects)
        effects.push_back(std::make_shared<Asset>(effect.EffectId, effect.EffectValue, effect.EffectType));
    transactions.ReceivePayouts(TransactionResult(building.GetLocation(), std::move(effects))).Forget();
}

// Returns the finish time in ticks, or 0 if seconds is not positive or the slot is unknown. A slot
// that is not building returns its stored time unchanged.
int64_t TownManager::ReduceBuildTime(const std::string& townId, int index, float seconds) {
    BuildingSlot* slot = GetBuildingSlotFromTown(townId, index);
    if (seconds <= 0 || !slot) return 0;
    if (slot->SlotState == SlotState::Building) {
        // At least one second remains: with 40 seconds left, taking off 60 gives a finish one
        // second from now.
        slot->buildFinishTime = std::max((Clock::UtcNow() + TimeSpan::Seconds(1)).Ticks,
                                         slot->buildFinishTime - TimeSpan::Seconds(seconds).Ticks);
    }
    return slot->buildFinishTime;
}

Task<> TownManager::Refund(const BuildingRecord& building, int level, float share) {
    AssetList back;
    for (const RequirementsRecord& paid : building.GetLevelRecord(level).Requirements) {
        if (paid.RequirementType != PaymentTypes::Currency) continue;
        const int amount = ToInt(share * static_cast<float>(paid.RequirementValue));
        back.push_back(std::make_shared<Asset>(paid.RequirementId, static_cast<float>(amount), PaymentTypes::Currency));
    }
    if (!back.empty()) co_await transactions.ReceivePayouts(TransactionResult(building.GetLocation(), std::move(back)));
}

Task<> TownManager::CancelBuildBuilding(std::string townId, int index) {
    BuildingSlot* slot = GetBuildingSlotFromTown(townId, index);
    if (!slot || slot->SlotState != SlotState::Building) co_return;
    const BuildingRecord& building = buildings.GetDataById(slot->BuildingInfo.BuildingBlueprintId);
    // The level under construction, read before CancelBuild changes the slot.
    const int level = slot->buildFinishLevel;
    // The slot is released before the refund is awaited, so a second call finds nothing to cancel
    // and cannot refund twice.
    slot->CancelBuild();
    signals.Fire(UpdateBuildingSlotEntitySignal{townId, index});
    co_await Refund(building, level, 1);
}

Task<> TownManager::DestroyBuilding(std::string townId, int index) {
    BuildingSlot* slot = GetBuildingSlotFromTown(townId, index);
    if (!slot || slot->SlotState != SlotState::Built) co_return;
    const BuildingRecord& building = buildings.GetDataById(slot->BuildingInfo.BuildingBlueprintId);
    const int level = slot->BuildingInfo.Level;
    // Before the refunds, as in CancelBuildBuilding. Building and level were read beforehand
    // because they are needed afterwards.
    slot->Destroy();
    signals.Fire(UpdateBuildingSlotEntitySignal{townId, index});
    signals.Fire(BuildingVFXSignal{"Destroy", townId, index});
    // Each level is refunded at its own rate: costs of 100 and 200 with rates of 0.5 and 0.25
    // return 50 + 50 = 100.
    for (int i = 1; i <= level; ++i) co_await Refund(building, i, building.GetLevelRecord(i).DestroyRefundRate);
    std::vector<CostRecord> effects;
    for (const BuildingEffectRecord& effect : building.GetLevelRecord(level).BuildingEffects)
        effects.push_back({effect.EffectId, effect.EffectValue, effect.EffectType});
    transactions.MakePayments(std::move(effects), building.GetLocation()).Forget();
}

// ---- Queries

Town* TownManager::GetTownById(const std::string& townId) {
    auto found = Data->Towns.find(townId);
    return found == Data->Towns.end() ? nullptr : &found->second;
}

// Null for an unknown town or an index out of range. The lookup may also change the slot, as it
// shortens a finish time that lies too far ahead. The pointer leads into the save, so it should
// not be kept across an await.
BuildingSlot* TownManager::GetBuildingSlotFromTown(const std::string& townId, int index) {
    Town* town = GetTownById(townId);
    if (!town || index < 0 || index >= static_cast<int>(town->BuildingSlots.size())) return nullptr;
    BuildingSlot& slot = town->BuildingSlots[index];
    const BuildingRecord* row = buildings.TryGetValue(slot.BuildingInfo.BuildingBlueprintId);
    // The level is checked before its row is read, since a saved level may not exist in the table.
    if (slot.SlotState == SlotState::Building && row && slot.buildFinishLevel > 0 &&
        slot.buildFinishLevel <= row->GetMaxLevel()) { // at most the full building time, even if the clock was changed
        const float seconds = row->GetLevelRecord(slot.buildFinishLevel).TimeToBuild;
        // If a build takes 600 seconds and the clock was set back by an hour, the finish might lie
        // 4200 seconds ahead; it is brought back to 600. A nearer finish time stays.
        slot.buildFinishTime = std::min(slot.buildFinishTime, (Clock::UtcNow() + TimeSpan::Seconds(seconds)).Ticks);
    }
    return &slot;
}

bool TownManager::ValidateRequirements(const std::string& buildingId, int level) const {
    return requirements.ValidateRequirements(buildings.GetDataById(buildingId).GetLevelRecord(level).Requirements);
}

// Counts in the current town, or in all towns if isGlobal is set.
int TownManager::GetBuildingCount(const std::string& buildingId, bool isGlobal) {
    int count = 0;
    for (const auto& [id, town] : Data->Towns)
        count += isGlobal || id == currentTownId ? town.GetBuildingCount(buildingId) : 0;
    return count;
}

// 0 if no town that counts has the building.
int TownManager::GetMaxLevelOfBuilding(const std::string& buildingId, bool isGlobal) {
    int level = 0;
    for (const auto& [id, town] : Data->Towns)
        level = std::max(level, isGlobal || id == currentTownId ? town.GetMaxLevel(buildingId) : 0);
    return level;
}

ResourceBuildingType TownManager::GetResourceBuildingType(const std::string& townId, int index) {
    const BuildingSlot* slot = GetBuildingSlotFromTown(townId, index);
    const BuildingRecord* row = slot ? buildings.TryGetValue(slot->BuildingInfo.BuildingBlueprintId) : nullptr;
    return row ? row->BuildingType : ResourceBuildingType::Unknown;
}

// Null if the type has no production class. The save keeps ownership.
BuildingType* TownManager::GetBuildingType(ResourceBuildingType type) {
    auto found = Data->BuildingTypes.find(type);
    return found == Data->BuildingTypes.end() ? nullptr : found->second.get();
}

// 0 until a town centre has been finished for the first time.
int TownManager::GetTownCenterLevel() {
    if (!Data->BuiltCentralBuilding) return 0;
    const CentralCommandPlace& place = Data->CentralCommandModel;
    const BuildingSlot* slot = GetBuildingSlotFromTown(place.townId, place.buildingSlotIndex);
    return slot ? slot->BuildingInfo.Level : 0;
}

// Sums the effects of levels 1 to level: 5 at level 1 and 10 at level 2 of the same effect give
// one entry of 15. A level of 0 gives an empty list.
AssetList TownManager::GetAllBonusBuildingId(const std::string& buildingId, int level) const {
    AssetList bonuses;
    for (int i = 1; i <= level; ++i) {
        for (const BuildingEffectRecord& effect : buildings.GetDataById(buildingId).GetLevelRecord(i).BuildingEffects) {
            auto same = std::ranges::find_if(bonuses, [&](const auto& bonus) {
                // Id and type must both match, since the same id under another type is a different
                // bonus.
                return bonus->AssetId == effect.EffectId && bonus->AssetType == effect.EffectType;
            });
            if (same == bonuses.end())
                bonuses.push_back(std::make_shared<Asset>(effect.EffectId, effect.EffectValue, effect.EffectType));
            else
                (*same)->Amount += effect.EffectValue;
        }
    }
    return bonuses;
}

// The effects of this one level, without lower levels and without unlocked collections. Equal
// effects are not merged.
AssetList TownManager::GetSpecificBuildingIdAndLevelBonus(const std::string& buildingId, int level) const {
    AssetList bonuses;
    for (const BuildingEffectRecord& effect : buildings.GetDataById(buildingId).GetLevelRecord(level).BuildingEffects) {
        if (effect.EffectType != StaticValue::PaymentPayoutType::UnlockCollection)
            bonuses.push_back(std::make_shared<Asset>(effect.EffectId, effect.EffectValue, effect.EffectType));
    }
    return bonuses;
}

void TownManager::Track(const char* deed, const std::string& what) const {
    signals.Fire(TrackingQuestSignal{deed, {what}, 1});
}

// Removes the head of the queue and starts the next item. The id guards against removing the wrong
// one: if the head has another item, nothing happens and the result is false. An empty id, or a
// head without an item, skips this check.
bool TownManager::DequeueItemSalvageQueue(const std::string& itemId) {
    auto* salvage = GetBuildingType<ItemSalvageBuilding>(ResourceBuildingType::Salvage);
    if (!salvage || salvage->Queue().empty()) return false;
    auto& queue = salvage->Queue();
    if (!itemId.empty() && queue.front().Item1 && queue.front().Item1->Id != itemId) return false;
    // A copy, since its id and time are needed after the entry is erased.
    const ResourceGenerator done = queue.front().Item2;
    queue.erase(queue.begin());
    salvage->MappedResourceGeneratorRecords.erase(done.Id);
    salvage->LinkRows();
    // An item that was waiting takes over the time set on the old head. RefreshSalvage puts the
    // end of the cycle there, and a removal by the player puts the current time.
    if (!queue.empty() && (queue.front().Item2.IsSequenceWaiting || queue.front().Item2.LastEndCycleTime.Ticks == 0))
        queue.front().Item2.LastEndCycleTime = done.LastEndCycleTime; // the next item starts at this time
    // Restores the rule that the head alone is not waiting, which the test above relies on at the
    // next dequeue.
    for (auto& entry : queue) entry.Item2.IsSequenceWaiting = &entry != &queue.front();
    salvage->CraftState.SetAndNotify(queue.empty() ? CraftState::Idle : CraftState::Crafting);
    return true;
}

} // namespace Game
