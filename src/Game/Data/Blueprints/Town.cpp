/*
 * Implements the lookups and random rolls on the town tables. Lookups scan the records in order
 * and take the first match. A missing slot or town gives null or false, while a missing building
 * level or an empty skill list throws.
 */
#include "Game/Data/Blueprints/Town.h"

#include "Engine/Base/Random.h"

namespace Game {

BLUEPRINT_READER(BuildingBlueprint)
BLUEPRINT_READER(TownBlueprint)
BLUEPRINT_READER(WorkerBlueprint)
BLUEPRINT_READER(ResourceGeneratorBlueprint)

const BuildingLevelRecord& BuildingRecord::GetLevelRecord(int level) const {
    // Levels count from 1 and the vector from 0: with 3 entries, level 3 reads index 2, and levels
    // 0 and 4 throw.
    if (level < 1 || level > GetMaxLevel()) throw Error("The building {0} has no level {1}", Id, level);
    return LevelToAttributeValue[level - 1];
}
std::string BuildingBlueprint::GetBuildingIdByType(ResourceBuildingType type) const {
    for (const auto& [id, building] : *this) {
        if (building.BuildingType == type) return id;
    }
    // Fallback when no building has the type, so callers get an id in either case.
    return "Town_Center";
}
std::vector<ResourceBuildingType> BuildingBlueprint::GetCanWorkOnBuildingsType() const {
    std::vector<ResourceBuildingType> types;
    for (const auto& [id, building] : *this) {
        // Several buildings can share a type; the search keeps each type once, in table order.
        if (building.CanWorkOn && std::ranges::find(types, building.BuildingType) == types.end())
            types.push_back(building.BuildingType);
    }
    return types;
}

const TownSlotRecord* TownRecord::GetSlotRecord(int slotIndex) const {
    auto found = std::ranges::find(RestrictBuildingTypes, slotIndex, &TownSlotRecord::SlotIndex);
    return found == RestrictBuildingTypes.end() ? nullptr : &*found;
}
bool TownBlueprint::IsThisBuildingSlotRestricted(std::string_view townId, std::string_view buildingId,
                                                 int slotIndex) const {
    const TownRecord* town = TryGetValue(std::string(townId));
    // An unknown town, or a slot without a record, counts as unrestricted.
    return town && std::ranges::any_of(town->RestrictBuildingTypes, [&](const TownSlotRecord& slot) {
               return slot.SlotIndex == slotIndex &&
                      std::ranges::find(slot.RestrictBuildingId, buildingId, &RestrictBuilding::RestrictBuildingId) !=
                          slot.RestrictBuildingId.end();
           });
}
const std::string* TownBlueprint::GetCameraStateId(std::string_view townId, int slotIndex) const {
    const TownRecord* town = TryGetValue(std::string(townId));
    const TownSlotRecord* slot = town ? town->GetSlotRecord(slotIndex) : nullptr;
    return slot ? &slot->CameraStateId : nullptr;
}

float WorkerSkill::GetRandomValue(Random& random) const {
    // A step of 0 would divide by zero below.
    if (ValueStep == 0) return ValueRange.x;
    // Rounds the roll to a multiple of the step: with step 0.5, a roll of 1.3 gives 2.6 steps,
    // rounded to 3, so 1.5.
    return ValueStep * std::nearbyint(random.NextFloat(ValueRange.x, ValueRange.y) / ValueStep);
}
const Game::WorkerSkill& WorkerRecord::GetRandomWorkerSkill(Random& random) const {
    if (WorkerSkill.empty()) throw Error("Workers of level {0} have no skills", Level);
    return WorkerSkill[random.NextInt(0, static_cast<int>(WorkerSkill.size()))];
}

} // namespace Game
