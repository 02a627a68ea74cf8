#pragma once
// Base class of managers. Each owns one saved record:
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
// The container registers the manager with the MasterDataManager, which loads the record (a new one when nothing is
// saved) and calls the hooks below. A reload of the game repeats this with the same object: what begins in
// OnDataInitialized must end in Dispose. `subscriptions` end by themselves.

#include "Engine/Base/Subscription.h"
#include "Engine/Inject/Hooks.h"
#include "Kit/DataManager/RecordType.h"

namespace Kit {

class MasterDataManager;

// Also for classes without a record that wait for the tables and the player's data.
class IDataManagerLifecycle {
public:
    virtual ~IDataManagerLifecycle() = default;
    virtual void StartInitialize() {}
    virtual void OnDataInitialized() {} // the design tables and all records are loaded
    void OnConstructed(MasterDataManager& master);

private:
    friend class MasterDataManager;
    virtual const RecordType* GetDataType() const { return nullptr; }
    virtual void InitializeData(std::shared_ptr<void>) {}
    virtual void End() {} // before a reload

    Subscription registration;
};

[[noreturn]] void ThrowNoRecord(std::string_view record);

// Pointer to a manager's record. Access before it is loaded throws an error that names the record.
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

    // The live record; null before it is loaded. Tests may set it directly.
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
