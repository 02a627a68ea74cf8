#include "Game/Rules/TownModel/TownModel.h"

#include "Game/Rules/TownModel/MinerManager.h"
#include "Game/Rules/TownModel/ResourceGeneratorManager.h"
#include "Game/Rules/TownModel/Signals.h"

namespace Game {

namespace {

// Resolves the managers on first use, since they pay through the transactions that use this service.
class TownEconomy final : public ITownEconomy {
public:
    TownEconomy(Lazy<TownManager> towns, Lazy<ResourceGeneratorManager> production, Lazy<WorkerManager> workers,
                Lazy<MinerManager> miners)
        : towns(towns), production(production), workers(workers), miners(miners) {}

    // Includes crafters, since most buildings have nothing else.
    std::vector<GeneratorRates*> GetAllResourceGenerator(const std::string& type) override {
        std::vector<GeneratorRates*> rates;
        if (BuildingType* building = towns->GetBuildingType(Kind(type))) {
            for (auto& [id, generator] : building->ResourceGenerators) rates.push_back(&generator);
            for (auto& [id, crafter] : building->ResourceCrafterDatas) rates.push_back(&crafter);
        }
        return rates;
    }
    void UnlockResourceGenerator(const std::string& id) override { production->UnlockResourceGenerator(id); }
    void ReducePeriod(float amount) override { production->ReducePeriod(amount); }
    void IncreaseScrap(float amount) override { production->IncreaseScrap(amount); }
    int GetItemSalvageCap() const override { return production->GetItemSalvageCap(); }
    void IncreaseItemSalvageCap(int amount) override { production->IncreaseItemSalvageCap(amount); }
    void DequeueItemSalvageQueue(const std::string& itemId) override { towns->DequeueItemSalvageQueue(itemId); }
    int GetMaxWorkerCount(const std::string& type) const override { return workers->GetMaxWorkerCount(Kind(type)); }
    void IncreaseWorkerCap(const std::string& type, int amount) override {
        workers->IncreaseWorkerCap(Kind(type), amount);
    }
    void RemoveWorkerWhenDestroyBuilding(const std::string& type, int count) override {
        workers->RemoveWorkerWhenDestroyBuilding(Kind(type), count);
    }
    void AddRandomWorker() override { workers->AddRandomWorker(); }
    void CompleteMinerAndStartCooldown(const std::string& resourceId, int amount, const std::string& minerId) override {
        miners->CompleteMinerAndStartCooldown(resourceId, amount, minerId);
    }
    int GetMaxLevelOfBuilding(const std::string& buildingId) const override {
        return towns->GetMaxLevelOfBuilding(buildingId, false);
    }

private:
    static ResourceBuildingType Kind(const std::string& name) {
        const auto kind = EnumValue(TypeOf<ResourceBuildingType>(), name);
        return kind ? static_cast<ResourceBuildingType>(*kind) : ResourceBuildingType::Unknown;
    }

    Lazy<TownManager> towns;
    Lazy<ResourceGeneratorManager> production;
    Lazy<WorkerManager> workers;
    Lazy<MinerManager> miners;
};

} // namespace

void InstallTownModel(Container& project) {
    // Type names in saves
    Implementations<BuildingType>().Add<SmeltingForgeBuilding>(
        "WayfarWorld.BaseBuilding.Model.SmeltingForgeBuilding, Game.Scripts");
    Implementations<BuildingType>().Add<ExcavationHubBuilding>(
        "WayfarWorld.BaseBuilding.Model.ExcavationHubBuilding, Game.Scripts");
    Implementations<BuildingType>().Add<ItemSalvageBuilding>(
        "WayfarWorld.BaseBuilding.Model.ItemSalvageBuilding, Game.Scripts");
    project.Signals()
        .Declare<UpdateBuildingSlotEntitySignal, BuildingVFXSignal, TownChangeSignal, AnimateBuildingSignal,
                 WorkersPaidSignal>();

    project.Bind<ResourceGenerateService>();
    project.Bind<TownManager>().NonLazy();
    project.Bind<WorkerManager>().NonLazy();
    project.BindInterfacesAndSelf<MinerManager, IMinerManager>().NonLazy();
    project.Bind<ResourceGeneratorManager>().NonLazy();
    project.Bind<ITownEconomy>().To<TownEconomy>();
    InstallTownEconomy(project);
}

} // namespace Game
