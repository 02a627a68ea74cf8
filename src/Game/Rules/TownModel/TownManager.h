#pragma once
// Owns the saved towns. Only this class changes a building slot.
//
//     towns.StartBuildBuilding("1", 0, "Town_Center", 1).Forget();       // checks and pays the requirements
//     towns.FinishBuildBuilding("1", 0);                                 // after its time; grants the bonuses

#include "Foundation/ToolsCollection/Requirements.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/TownModel/Types.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Game {

class InventoryManager;

class TownManager final : public BaseDataManager<UserTown> {
public:
    TownManager(const TownBlueprint& towns, const BuildingBlueprint& buildings,
                const ResourceGeneratorBlueprint& generators, RequirementService& requirements,
                TransactionManager& transactions, InventoryManager& inventory, SignalBus& signals)
        : towns(towns), buildings(buildings), generators(generators), requirements(requirements),
          transactions(transactions), inventory(inventory), signals(signals) {}
    void OnDataInitialized() override;

    std::string currentTownId; // the current town, or the last one visited

    // ---- Building
    void AddTown(const std::string& townId, bool isUnlocked);
    Task<> StartBuildBuilding(std::string townId, int index, std::string buildingId, int level,
                              bool isIgnoreRequirements = false, bool isIgnoreCost = false);
    bool FinishBuildBuilding(const std::string& townId, int index);               // false: nothing to finish
    int64_t ReduceBuildTime(const std::string& townId, int index, float seconds); // new finish time
    Task<> CancelBuildBuilding(std::string townId, int index);
    Task<> DestroyBuilding(std::string townId, int index);

    // ---- Queries
    Town* GetTownById(const std::string& townId);
    BuildingSlot* GetBuildingSlotFromTown(const std::string& townId, int index); // null: no such slot
    OrderedMap<std::string, Town>& GetAllTown() { return Data->Towns; }
    const BuildingRecord& GetBuildingRecord(const std::string& id) const { return buildings.GetDataById(id); }
    bool ValidateRequirements(const std::string& buildingId, int level) const;
    int GetBuildingCount(const std::string& buildingId, bool isGlobal); // includes buildings under construction
    int GetMaxLevelOfBuilding(const std::string& buildingId, bool isGlobal);
    ResourceBuildingType GetResourceBuildingType(const std::string& townId, int index);
    BuildingType* GetBuildingType(ResourceBuildingType type); // null: produces nothing
    template<class T> T* GetBuildingType(ResourceBuildingType type) { return dynamic_cast<T*>(GetBuildingType(type)); }
    OrderedMap<ResourceBuildingType, std::shared_ptr<BuildingType>>& GetBuildingTypes() { return Data->BuildingTypes; }
    bool IsBuiltCentralBuilding() const { return Data->BuiltCentralBuilding; }
    int GetTownCenterLevel();
    AssetList GetAllBonusBuildingId(const std::string& buildingId, int level) const; // of all levels up to it
    // Bonuses of that level, without the collection, which has no amount.
    AssetList GetSpecificBuildingIdAndLevelBonus(const std::string& buildingId, int level) const;

    void Track(const char* deed, const std::string& what) const; // reports a deed to the quests
    bool DequeueItemSalvageQueue(const std::string& itemId);     // only the first one; empty: whichever it is

private:
    void LoadResourceGenerator();
    void LoadSalvageQueue();
    void ReceiveBuildingEffect(const BuildingRecord& building, int level);
    Task<> Refund(const BuildingRecord& building, int level, float share);

    const TownBlueprint& towns;
    const BuildingBlueprint& buildings;
    const ResourceGeneratorBlueprint& generators;
    RequirementService& requirements;
    TransactionManager& transactions;
    InventoryManager& inventory;
    SignalBus& signals;
    std::vector<std::pair<std::string, int>> paying; // slots with a running payment
};

} // namespace Game
