/*
 * Keeps the town's workers in saved data and ties each one to at most one crafter at a time. A
 * worker's own task record says where it works, while a log per resource type holds worker ids in
 * the order of assignment. Assigning writes both and tells the quests through signals; taking a
 * worker off its task updates both again. Removing a worker, or the workers of a destroyed
 * building, goes through that same step, so record and log change together.
 */
#include "Game/Rules/TownModel/WorkerManager.h"

#include "Engine/Base/Random.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/NewId.h"

namespace Game {

SAVED_RECORD(UserWorker)

namespace Deed = StaticValue::RequirementQuestStaticValue;

void WorkerManager::OnDataInitialized() {
    // Indexing creates the entry if it is absent and leaves a loaded cap as it is. The other cap
    // methods only look types up, so a type has to be entered here first.
    for (const auto& [id, row] : generators) Data->MaxWorkerResourceTypes[row.ResourceType]; // starts at 0
}

void WorkerManager::AddRandomWorker() {
    Random& chance = Random::Shared();
    Worker worker{NewGuid(), chance.NextInt(1, 3)};
    // The level selects the table row, so each level that can be rolled needs a row in the
    // blueprint.
    const WorkerSkill& skill = workers.GetDataById(worker.Level).GetRandomWorkerSkill(chance);
    worker.Modifier = skill.WorkerModifier;
    worker.ModifierValue = skill.GetRandomValue(chance);
    // Fires before the worker is in the map; the second signal follows the insertion.
    signals.Fire(TrackingQuestSignal{Deed::OwnWorker, {std::string()}, 1});
    const std::string id = worker.Id;
    Data->Workers[id] = std::move(worker);
    signals.Fire(TrackingQuestSignal{Deed::SaveWorker, {std::string()}, 1});
}

void WorkerManager::AssignWorkerToTask(const std::string& workerId, const std::string& crafterId,
                                       ResourceBuildingType type) {
    Data->Workers.at(workerId).WorkerTask = {crafterId, type, TaskState::Assigned};
    Data->WorkerAssignLog[type].push_back(workerId);
    signals.Fire(TrackingQuestSignal{Deed::AssignJobForWorker, {EnumText(type)}, 1});
    signals.Fire(TrackingQuestSignal{Deed::AssignSpecificJobForWorker, {crafterId}, 1});
    if (type == ResourceBuildingType::Mining)
        signals.Fire(TrackingQuestSignal{Deed::EquipWorkerOnMining, {crafterId}, 1});
}

void WorkerManager::RemoveWorkerFromTask(const std::string& workerId) {
    // A reference, so the state change below lands in the saved worker. Crafter and type stay in
    // the record, which is why queries test the state first.
    WorkerTask& task = Data->Workers.at(workerId).WorkerTask;
    // A worker without a task leaves the log untouched, so repeated calls do no harm.
    if (task.TaskState == TaskState::NotAssigned) return;
    task.TaskState = TaskState::NotAssigned;
    auto& log = Data->WorkerAssignLog[task.ResourceType];
    if (auto found = std::ranges::find(log, workerId); found != log.end()) log.erase(found);
}

void WorkerManager::RemoveWorker(const std::string& workerId) {
    if (!Data->Workers.contains(workerId)) return;
    RemoveWorkerFromTask(workerId);
    Data->Workers.erase(workerId);
}

void WorkerManager::RemoveWorkerWhenDestroyBuilding(ResourceBuildingType type, int count) {
    // A copy, since RemoveWorkerFromTask erases from the log while this loop walks it.
    const std::vector<std::string> log = Data->WorkerAssignLog[type];
    // Clamps the count to 0 and the log's length. With 5 entries and a count of 2, the loop visits
    // indexes 3 and 4.
    const size_t last = std::min(log.size(), static_cast<size_t>(std::max(count, 0)));
    for (size_t i = log.size() - last; i < log.size(); ++i) RemoveWorkerFromTask(log[i]);
}

// The pointers refer to workers inside the saved map, so don't keep them after a worker is
// removed.
template<class F> std::vector<const Worker*> WorkerManager::Find(F&& fits) const {
    std::vector<const Worker*> found;
    for (const auto& [id, worker] : Data->Workers) {
        if (fits(worker.WorkerTask)) found.push_back(&worker);
    }
    return found;
}

std::vector<const Worker*> WorkerManager::GetInactiveWorkers() const {
    return Find([](const WorkerTask& task) { return task.TaskState == TaskState::NotAssigned; });
}
std::vector<const Worker*> WorkerManager::GetWorkersByResourceCrafter(const std::string& crafterId) const {
    return Find([&](const WorkerTask& task) {
        return task.TaskState == TaskState::Assigned && task.ResourceCrafterId == crafterId;
    });
}
int WorkerManager::GetTotalActiveWorkersCount(ResourceBuildingType type) const {
    return static_cast<int>(Find([&](const WorkerTask& task) {
                                return task.TaskState == TaskState::Assigned && task.ResourceType == type;
                            }).size());
}

int WorkerManager::GetMaxWorkerCount(ResourceBuildingType type) const {
    auto found = Data->MaxWorkerResourceTypes.find(type);
    return found == Data->MaxWorkerResourceTypes.end() ? 0 : found->second;
}
void WorkerManager::IncreaseWorkerCap(ResourceBuildingType type, int amount) {
    auto found = Data->MaxWorkerResourceTypes.find(type);
    // A type without an entry is ignored, and GetMaxWorkerCount keeps returning 0 for it.
    if (found != Data->MaxWorkerResourceTypes.end()) found->second += amount;
}

} // namespace Game
