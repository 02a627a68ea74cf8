#pragma once
// Brings the game's data to life when it starts: first the design tables, then the player's records, then the managers
// that own them.
//
//     co_await master.Initialize();                              // opens the save
//     co_await master.InitializeAllRegisteredDataManagers();     // …and MasterDataReadySignal is fired
//     auto wallet = co_await master.Get<WalletData>();           // from anywhere, as soon as it is there
//
// First all managers get their records, then all are told: in OnDataInitialized every other manager can be used. One
// that is made later is ready at once.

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

    // A save that cannot be opened is logged here; the next step then fails with the reason.
    Task<> Initialize();
    Task<> InitializeAllRegisteredDataManagers();
    bool IsReady() const { return ready.IsDone(); }

    // All managers start anew from what is saved: after a cloud save was taken over, for instance. What has changed is
    // saved before.
    Task<> ReloadAllDataManager();
    // The same from nothing.
    Task<> ClearAndReloadAllDataManager();

    template<class T> Task<std::shared_ptr<T>> Get() {
        co_await ready.AsTask();
        co_return data.LoadData<T>();
    }
    Task<> SaveAllData() { return data.SaveCurrentProfile(); }

    // The container does it with every manager that it makes. It ends with the subscription.
    [[nodiscard]] Subscription Register(IDataManagerLifecycle& manager);

private:
    Task<> Load();
    void EndAll();
    void GiveRecord(IDataManagerLifecycle& manager);

    IHandleLocalDataServices& data;
    BlueprintService& tables;
    SignalBus& bus;

    using Managers = std::vector<IDataManagerLifecycle*>; // in the order in which they came; null when one has gone
    std::shared_ptr<Managers> managers = std::make_shared<Managers>();
    CompletionSource<> ready;
    Task<> loading;
    bool tablesLoaded = false, recordsGiven = false;
    CancelSource lifetime;
};

} // namespace Kit
