/*
 * Brings up the save, the design tables and the managers in that order, and takes the managers
 * down again for a reload. Load hands out the records in one walk over the list, calls
 * OnDataInitialized in a second one, and only then sets the ready state that Get waits for.
 * Register puts managers into that list at any time and serves a latecomer itself, guided by
 * recordsGiven.
 */
#include "Kit/DataManager/MasterDataManager.h"

#include "Engine/Base/Log.h"
#include "Kit/DataManager/Blueprints.h"

namespace Kit {

void IDataManagerLifecycle::OnConstructed(MasterDataManager& master) { registration = master.Register(*this); }

Subscription MasterDataManager::Register(IDataManagerLifecycle& manager) {
    managers->push_back(&manager);
    // Leaves null instead of erasing, so positions hold still during a walk. The weak pointer lets
    // a subscription outlive this object.
    Subscription registration([managers = std::weak_ptr(managers), &manager] {
        if (auto list = managers.lock())
            std::replace(list->begin(), list->end(), &manager, (IDataManagerLifecycle*)nullptr);
    });
    // A manager that is created later is ready at once.
    if (recordsGiven) {
        GiveRecord(manager);
        manager.OnDataInitialized();
    }
    return registration;
}

void MasterDataManager::GiveRecord(IDataManagerLifecycle& manager) {
    manager.StartInitialize();
    if (const RecordType* type = manager.GetDataType()) manager.InitializeData(data.LoadRecord(*type));
}

Task<> MasterDataManager::Initialize() {
    if (data.IsInitialized()) co_return;
    try {
        co_await data.InitializeAsync();
    } catch (const std::exception& error) { Log::Error("The player's data can't be opened: {0}", error.what()); }
}

Task<> MasterDataManager::InitializeAllRegisteredDataManagers() {
    if (IsReady()) return Task<>();
    // Calls during a running load share its task, so no record is given out twice.
    if (loading.IsDone()) loading = Load();
    return loading;
}

Task<> MasterDataManager::Load(Task<> sceneChange) {
    try {
        co_await WithCancel(std::move(sceneChange), lifetime.Token());
        if (!data.IsInitialized()) co_await WithCancel(data.InitializeAsync(), lifetime.Token());
        if (!tablesLoaded) co_await WithCancel(tables.LoadAll(), lifetime.Token());
        tablesLoaded = true;

        // Hooks may create and destroy managers.
        size_t count = 0;
        // The size is read anew each turn: a manager registered by a hook gets its record here,
        // since recordsGiven is still false.
        for (; count < managers->size(); ++count) {
            if (auto* manager = managers->at(count)) GiveRecord(*manager);
        }
        recordsGiven = true;
        // Stops at count, because Register has already initialised the managers added after
        // recordsGiven was set.
        for (size_t i = 0; i < count; ++i) {
            if (auto* manager = managers->at(i)) manager->OnDataInitialized();
        }
    } catch (const Cancelled&) {
        throw; // Cancelled: the program ends
    } catch (...) {
        EndAll();
        throw;
    }
    ready.Set();
    bus.Fire(MasterDataReadySignal{});
}

void MasterDataManager::EndAll() {
    // First, so that a manager created while others end waits for the next Load.
    recordsGiven = false;
    if (ready.IsDone()) ready = {};
    std::erase(*managers, nullptr);
    for (size_t i = managers->size(); i-- > 0;) {
        if (auto* manager = managers->at(i)) manager->End();
    }
}

Task<> MasterDataManager::ReloadAllDataManager(Task<> sceneChange) {
    if (loading.IsDone()) {
        data.Close(); // first: if saving fails, the game goes on unchanged
        EndAll();
        loading = Load(std::move(sceneChange));
    }
    co_await loading;
}

Task<> MasterDataManager::ClearAndReloadAllDataManager() {
    if (!loading.IsDone()) co_await loading;
    EndAll();
    co_await data.DeleteCurrentProfile();
    loading = Load();
    co_await loading;
}

} // namespace Kit
