/*
 * Carries building slots through construction, answers lookups over slots and crafters, applies
 * worker skills and fills the salvage queue. StartBuild notes the target level and finish time,
 * and FinishBuild or CancelBuild settles the slot later. Nothing here watches the clock, so the
 * caller decides when a build is over.
 */
#include "Game/Rules/TownModel/Types.h"

#include "Game/Rules/Services/NewId.h"

namespace Game {

void BuildingSlot::StartBuild(const std::string& buildingId, int level, float seconds) {
    // Keeps the old level while the id is set: an upgrade from 2 to 3 stays at Level 2 with
    // buildFinishLevel 3, which lets CancelBuild return to the old building.
    BuildingInfo = {buildingId, BuildingInfo.Level};
    buildFinishLevel = level;
    SlotState = Game::SlotState::Building;
    buildFinishTime = (Clock::UtcNow() + TimeSpan::Seconds(seconds)).Ticks;
}
// Checks neither state nor time; it relies on StartBuild having set buildFinishLevel.
void BuildingSlot::FinishBuild() {
    SlotState = Game::SlotState::Built;
    BuildingInfo.Level = buildFinishLevel;
}
void BuildingSlot::CancelBuild() {
    // Level 0 means the first construction never finished, so the slot opens again.
    SlotState = BuildingInfo.Level > 0 ? Game::SlotState::Built : Game::SlotState::OpenSlot;
}
void BuildingSlot::Destroy() {
    BuildingInfo = {};
    SlotState = Game::SlotState::OpenSlot;
}

int Town::GetBuildingCount(const std::string& buildingId) const {
    return static_cast<int>(std::ranges::count_if(BuildingSlots, [&](const BuildingSlot& slot) {
        return (slot.SlotState == SlotState::Built || slot.SlotState == SlotState::Building) &&
               slot.BuildingInfo.BuildingBlueprintId == buildingId;
    }));
}
// Slots under construction count with their old level: one at 1 and one going from 2 to 3 give 2.
// Without a match the result is 0.
int Town::GetMaxLevel(const std::string& buildingId) const {
    int level = 0;
    for (const BuildingSlot& slot : BuildingSlots) {
        if (slot.BuildingInfo.BuildingBlueprintId == buildingId) level = std::max(level, slot.BuildingInfo.Level);
    }
    return level;
}

ResourceCrafterData ResourceCrafterData::Clone() const {
    ResourceCrafterData clone = *this;
    clone.IsAutoCrafting = false;
    clone.WorkerCount = 0;
    clone.CraftState = Game::CraftState::Idle;
    return clone;
}

bool BuildingType::IsWorking() const {
    // A crafter can have an entry with an empty queue, so the map having entries proves nothing.
    return std::ranges::any_of(ResourceCrafters, [](const auto& jobs) { return !jobs.second.queue.empty(); });
}
std::vector<ResourceCrafterData*> BuildingType::Crafters(bool isUnlocked) {
    std::vector<ResourceCrafterData*> crafters;
    for (auto& [id, crafter] : ResourceCrafterDatas) {
        if (crafter.IsUnlocked == isUnlocked) crafters.push_back(&crafter);
    }
    return crafters;
}
ResourceCrafterData* BuildingType::GetResourceCrafterData(const std::string& id) {
    auto found = ResourceCrafterDatas.find(id);
    return found != ResourceCrafterDatas.end() && found->second.IsUnlocked ? &found->second : nullptr;
}

void BuildingType::ModifyEfficiency(const std::string& crafterId, float value, WorkerModifier modifier, bool isAdd) {
    ResourceCrafterData* crafter = GetResourceCrafterData(crafterId);
    if (!crafter) return;
    const float change = isAdd ? value : -value;
    switch (modifier) {
    // SpeedRate multiplies the period, so more speed means a lower rate: 1 with a change of 0.25
    // gives 0.75. The floor of 0.1 keeps the period from reaching zero or below.
    case WorkerModifier::IncreaseSpeed: crafter->SpeedRate = std::max(crafter->SpeedRate - change, 0.1f); break;
    case WorkerModifier::IncreaseOutput: crafter->IncreaseOutputRate += change; break;
    case WorkerModifier::DecreaseInput: crafter->DecreaseInputRate += change; break;
    }
}

// The first crafter in map order with the resource among its inputs wins, locked ones included.
std::string ExcavationHubBuilding::GetGeneratorCrafterDataId(const std::string& resourceId) const {
    for (const auto& [id, crafter] : ResourceCrafterDatas) {
        if (crafter.StaticData && std::ranges::find(crafter.StaticData->Input, resourceId, &CostRecord::CostAssetId) !=
                                      crafter.StaticData->Input.end())
            return id;
    }
    return {};
}

void ItemSalvageBuilding::AppendResourceGenerator(ResourceGeneratorRecord row, std::shared_ptr<Item> item) {
    // A PeriodBonus of 0.25 turns a period of 40 into 30. Later changes of the bonus leave this
    // row as it is.
    row.DefaultPeriod *= 1 - PeriodBonus;
    ResourceGenerator generator;
    generator.Id = NewGuid();
    generator.IsUnlocked = true;
    generator.IncreaseOutputRate = BonusShardPercentage;
    // Must be read before the push: only an item that finds the queue empty starts without
    // waiting.
    generator.IsSequenceWaiting = !Queue().empty();
    MappedResourceGeneratorRecords[generator.Id] = std::move(row);
    Queue().push_back({std::move(item), std::move(generator)});
    // Adding to the map and the vector may move rows and entries, so all links are renewed before
    // observers hear of the new state.
    LinkRows();
    CraftState.SetAndNotify(Game::CraftState::Crafting);
}

void ItemSalvageBuilding::LinkRows() {
    for (Entry& entry : Queue()) {
        auto row = MappedResourceGeneratorRecords.find(entry.Item2.Id);
        // An entry without a row gets null, which makes its Period 0.
        entry.Item2.StaticData = row == MappedResourceGeneratorRecords.end() ? nullptr : &row->second;
    }
}

} // namespace Game
