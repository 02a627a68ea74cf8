/*
 * Describes what can be built in a town, where, and who works there. A building holds one record
 * per level, and a town holds records for individual slots, which name the buildings barred from
 * them and the camera state. ResourceBuildingType links buildings to resource generators. The
 * lookups return pointers or references into the loaded tables, so callers must not keep them
 * beyond the life of those records.
 */
#pragma once
// Tables of the town: buildings, building slots, workers and production.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Basics.h"
#include "Game/Data/Constants/Locations.h"

namespace Engine {
// A forward declaration is enough because the header takes Random only by reference; code that
// calls it needs the full include.
class Random;
}

namespace Game {

enum class ResourceBuildingType {
    Mining,
    Smelting,
    Salvage,
    Unknown,
    Center,
    Achievement,
    ItemCollection,
    Bastion,
    MapDevice,
    Expedition
};
// Repeats the enumerators by name, so a new building type has to be added in both places.
REFLECT_ENUM(ResourceBuildingType, Mining, Smelting, Salvage, Unknown, Center, Achievement, ItemCollection, Bastion,
             MapDevice, Expedition)

struct BuildingEffectRecord {
    static constexpr std::string_view CsvKey = "EffectType";

    std::string EffectId, EffectType;
    float EffectValue = 0;
    REFLECT(BuildingEffectRecord, EffectId, EffectType, EffectValue)
};
struct BuildingLevelRecord {
    int Level = 0;
    // One list for both kinds, so code that wants only the price has to pick it out.
    std::vector<RequirementsRecord> Requirements; // conditions and price
    float TimeToBuild = 0;                        // seconds
    float DestroyRefundRate = 0;
    std::string Description, ShortDescription;
    std::vector<BuildingEffectRecord> BuildingEffects;
    std::string BuildingVisualId, IconPath;
    REFLECT(BuildingLevelRecord, Level, Requirements, TimeToBuild, DestroyRefundRate, Description, ShortDescription,
            BuildingEffects, BuildingVisualId, IconPath)
};
struct BuildingRecord {
    std::string Id, Name;
    // A record that sets no type stays Mining, not Unknown.
    ResourceBuildingType BuildingType = ResourceBuildingType::Mining;
    // The position decides the level, not the Level field: entries must be in ascending order
    // without gaps, and their number is the maximum level.
    std::vector<BuildingLevelRecord> LevelToAttributeValue; // level n is the n-th
    std::string BuildingInteractId;
    bool IsGlobalCount = false; // counted over all towns
    int MaxAmount = 0;
    bool CanWorkOn = false; // workers can be assigned
    std::string FeatureId;  // feature that unlocks it; empty: always available
    REFLECT(BuildingRecord, Id, Name, BuildingType, LevelToAttributeValue, BuildingInteractId, IsGlobalCount, MaxAmount,
            CanWorkOn, FeatureId)

    int GetMaxLevel() const { return static_cast<int>(LevelToAttributeValue.size()); }
    // Throws unless level is from 1 to GetMaxLevel(), so check first when asking for the level
    // after the current one.
    const BuildingLevelRecord& GetLevelRecord(int level) const;
    // Location tag of its transactions, for analytics.
    std::string GetLocation() const { return StaticValue::Location::BuildingPrefix + EnumText(BuildingType); }
};
class BuildingBlueprint : public GenericBlueprintReaderByRow<std::string, BuildingRecord> {
public:
    BLUEPRINT_TABLE(BuildingBlueprint, "Building")
    std::string GetBuildingIdByType(ResourceBuildingType type) const; // default: the town centre
    // For a type without a building this looks up the fallback id, and so names the town centre
    // instead of reporting that nothing was found.
    std::string GetBuildingName(ResourceBuildingType type) const { return GetDataById(GetBuildingIdByType(type)).Name; }
    // Types that have at least one building with CanWorkOn set, without duplicates.
    std::vector<ResourceBuildingType> GetCanWorkOnBuildingsType() const;
};

struct RestrictBuilding {
    std::string RestrictBuildingId;
    REFLECT(RestrictBuilding, RestrictBuildingId)
};
struct TownSlotRecord {
    // Slots are found by this value, not by their position in the town's list, so the list may
    // have gaps and any order.
    int SlotIndex = 0;
    std::string CameraStateId;                        // camera state that shows the slot
    std::vector<RestrictBuilding> RestrictBuildingId; // buildings that may not be built here
    REFLECT(TownSlotRecord, SlotIndex, CameraStateId, RestrictBuildingId)
};
struct TownRecord {
    std::string Id, Name, Description;
    int MaxBuildingSlots = 0;
    // Holds whole slot records, camera state included, not building types. A slot needs an entry
    // only if it has a restriction or a camera state.
    std::vector<TownSlotRecord> RestrictBuildingTypes;
    std::string SpeedUpResourceId;
    int SpeedUpCostPerMinute = 0;
    REFLECT(TownRecord, Id, Name, Description, MaxBuildingSlots, RestrictBuildingTypes, SpeedUpResourceId,
            SpeedUpCostPerMinute)

    const TownSlotRecord* GetSlotRecord(int slotIndex) const;
};
class TownBlueprint : public GenericBlueprintReaderByRow<std::string, TownRecord> {
public:
    // True only if the slot's record lists the building; it does not check that the town, the
    // building or the slot exists.
    BLUEPRINT_TABLE(TownBlueprint, "Town")
    bool IsThisBuildingSlotRestricted(std::string_view townId, std::string_view buildingId, int slotIndex) const;
    // The pointer is null when the town or the slot record is missing; a record with an empty
    // camera state still gives a pointer, to an empty string.
    const std::string* GetCameraStateId(std::string_view townId, int slotIndex) const; // null when it has none
};

enum class WorkerModifier { DecreaseInput, IncreaseOutput, IncreaseSpeed };
REFLECT_ENUM(WorkerModifier, DecreaseInput, IncreaseOutput, IncreaseSpeed)

struct WorkerSkill {
    // The member has the same name as the enum and hides it inside the struct, hence the Game::
    // qualifier.
    Game::WorkerModifier WorkerModifier = Game::WorkerModifier::DecreaseInput;
    // x is the lower end of the roll and y the upper; rolls are then rounded to a multiple of
    // ValueStep, so both ends should be multiples too.
    Vector2 ValueRange;
    float ValueStep = 0; // 0: always the lowest value
    REFLECT(WorkerSkill, WorkerModifier, ValueRange, ValueStep)

    float GetRandomValue(Random& random) const;
};
struct WorkerRecord {
    int Level = 0;
    // Candidates for GetRandomWorkerSkill, which picks one entry and throws if there are none.
    std::vector<Game::WorkerSkill> WorkerSkill;
    REFLECT(WorkerRecord, Level, WorkerSkill)

    const Game::WorkerSkill& GetRandomWorkerSkill(Random& random) const;
};
// Keyed by an int, unlike the other town tables, which use string ids.
BLUEPRINT(WorkerBlueprint, "Worker", int, WorkerRecord)

struct ResourceGeneratorRecord {
    std::string Id, ReferenceResourceId;
    // Uses the building enum, so a generator can be matched to buildings by comparing it with
    // their BuildingType.
    ResourceBuildingType ResourceType = ResourceBuildingType::Mining;
    float DefaultPeriod = 0; // seconds of one cycle
    bool IsDefaultUnlocked = false;
    std::vector<CostRecord> Input;
    std::vector<PayoutRecord> Output;
    std::string SpeedUpExchangePackageId, SpeedUpAdsExchangePackageId;
    REFLECT(ResourceGeneratorRecord, Id, ReferenceResourceId, ResourceType, DefaultPeriod, IsDefaultUnlocked, Input,
            Output, SpeedUpExchangePackageId, SpeedUpAdsExchangePackageId)
};
BLUEPRINT(ResourceGeneratorBlueprint, "ResourceGenerator", std::string, ResourceGeneratorRecord)

} // namespace Game
