#pragma once
// Start sequence of the game's data: design tables, saved records, managers.
//
//     co_await master.Initialize();                              // opens the save
//     co_await master.InitializeAllRegisteredDataManagers();     // …and MasterDataReadySignal is fired
//     auto wallet = co_await master.Get<WalletData>();           // from anywhere, as soon as it is there
//
// All managers get their records before the first OnDataInitialized is called, so each may use all others there. A
// manager that is created later is initialised at once.

#include "Engine/Inject/SignalBus.h"
#include "Kit/DataManager/BaseDataManager.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Kit {

class BlueprintService;

struct MasterDataReadySignal {};

class MasterDataManager {
public:
    MasterDataManager(IHandleLocalDataServices& data, BlueprintService& tables, SignalBus& bus)
        : data(data), tables(tables), bus(bus) {}

    // An error while opening the save is logged here; the next step then throws it.
    Task<> Initialize();
    Task<> InitializeAllRegisteredDataManagers();
    bool IsReady() const { return ready.IsDone(); }

    // Saves and ends all managers, then reloads all records and managers, for instance after a cloud backup was restored.
    // The records are read after `sceneChange`: the old scene's screens and services would react to them.
    Task<> ReloadAllDataManager(Task<> sceneChange = {});
    // Deletes the save, then reloads.
    Task<> ClearAndReloadAllDataManager();

    template<class T> Task<std::shared_ptr<T>> Get() {
        co_await ready.AsTask();
        co_return data.LoadData<T>();
    }
    Task<> SaveAllData() { return data.SaveCurrentProfile(); }

    // Called by the container for every manager that it creates. Valid as long as the subscription.
    [[nodiscard]] Subscription Register(IDataManagerLifecycle& manager);

private:
    Task<> Load(Task<> sceneChange = {});
    void EndAll();
    void GiveRecord(IDataManagerLifecycle& manager);

    IHandleLocalDataServices& data;
    BlueprintService& tables;
    SignalBus& bus;

    using Managers = std::vector<IDataManagerLifecycle*>; // in order of registration; null: destroyed during a walk
    std::shared_ptr<Managers> managers = std::make_shared<Managers>();
    CompletionSource<> ready;
    Task<> loading;
    bool tablesLoaded = false, recordsGiven = false;
    CancelSource lifetime;
};

} // namespace Kit
