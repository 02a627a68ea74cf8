/*
 * Declares the manager that owns the town's worker records, their assignments and the worker cap
 * per resource type. Queries scan the saved workers and the cap is a separate number. Assigning
 * doesn't check it, so callers compare GetTotalActiveWorkersCount with GetMaxWorkerCount
 * themselves.
 */
#pragma once
// Workers of the town, each with a fixed skill. Assign them through `ResourceGeneratorManager`, which applies the
// skill.

#include "Game/Rules/TownModel/Types.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Game {

class WorkerManager final : public BaseDataManager<UserWorker> {
public:
    WorkerManager(const WorkerBlueprint& workers, const ResourceGeneratorBlueprint& generators, SignalBus& signals)
        : workers(workers), generators(generators), signals(signals) {}
    void OnDataInitialized() override;

    void AddRandomWorker();
    void AssignWorkerToTask(const std::string& workerId, const std::string& crafterId, ResourceBuildingType type);
    void RemoveWorkerFromTask(const std::string& workerId);
    void RemoveWorker(const std::string& workerId);                             // permanently
    void RemoveWorkerWhenDestroyBuilding(ResourceBuildingType type, int count); // the last ones assigned

    // The id must exist: at() throws for an unknown one. The reference ends with the worker's
    // removal.
    const Worker& GetWorker(const std::string& id) const { return Data->Workers.at(id); }
    std::vector<const Worker*> GetInactiveWorkers() const;
    std::vector<const Worker*> GetWorkersByResourceCrafter(const std::string& crafterId) const;
    int GetTotalWorkersCount() const { return static_cast<int>(Data->Workers.size()); }
    int GetTotalActiveWorkersCount(ResourceBuildingType type) const;
    int GetMaxWorkerCount(ResourceBuildingType type) const;
    void IncreaseWorkerCap(ResourceBuildingType type, int amount);

private:
    // Shared scan behind the filtered queries; `fits` receives the task of a worker, not the
    // worker.
    template<class F> std::vector<const Worker*> Find(F&& fits) const;

    // Held by reference, so both tables and the signal bus must outlive the manager.
    const WorkerBlueprint& workers;
    const ResourceGeneratorBlueprint& generators;
    SignalBus& signals;
};

} // namespace Game
