#pragma once
// A manager owns one saved record: the wallet its balances, the inventory its items.
//
//     struct TowerData {
//         int Floor = 1;
//         REFLECT(TowerData, Floor)
//     };
//     class TowerManager : public BaseDataManager<TowerData> {
//     public:
//         void Climb() { ++Data->Floor; }            // saved with the profile
//     };
//     SAVED_RECORD(TowerData)                        // in a source file
//     container.Bind<TowerManager>();
//
// The container makes it known to the MasterDataManager, which loads the record (a new one when nothing is saved) and
// calls the steps below. A reload of the game does that again with the same manager: whatever it has begun ends in
// Dispose and starts anew in OnDataInitialized. What is in `subscriptions` ends by itself.

#include "Engine/Base/Subscription.h"
#include "Engine/Inject/Hooks.h"
#include "Kit/DataManager/RecordType.h"

namespace Kit {

class MasterDataManager;

// Also for classes without a record of their own that wait for the tables and the player's data.
class IDataManagerLifecycle {
public:
    virtual ~IDataManagerLifecycle() = default;
    virtual void StartInitialize() {}
    virtual void OnDataInitialized() {} // tables and all managers' records are there
    void OnConstructed(MasterDataManager& master);

private:
    friend class MasterDataManager;
    virtual const RecordType* GetDataType() const { return nullptr; }
    virtual void InitializeData(std::shared_ptr<void>) {}
    virtual void End() {} // before a reload

    Subscription registration;
};

[[noreturn]] void ThrowNoRecord(std::string_view record);

// A manager's record. Whoever uses it before it is loaded is told which one is missing.
template<class T> struct LiveRecord : std::shared_ptr<T> {
    using std::shared_ptr<T>::operator=;
    T& operator*() const {
        if (!*this) ThrowNoRecord(TypeName<T>());
        return *this->get();
    }
    T* operator->() const { return &**this; }
};

template<class T> class BaseDataManager : public IDataManagerLifecycle, public IDisposable {
public:
    void Dispose() override {}

    // The live record; none before it is loaded. A test may simply set it.
    LiveRecord<T> Data;

protected:
    Subscriptions subscriptions;

private:
    const RecordType* GetDataType() const override { return &RecordTypeOf<T>(); }
    void InitializeData(std::shared_ptr<void> record) override { Data = std::static_pointer_cast<T>(record); }
    void End() override {
        Dispose();
        subscriptions.Clear();
    }
};

} // namespace Kit
