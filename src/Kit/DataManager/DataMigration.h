#pragma once
// Save migrations: steps that convert the records of older versions.
//
//     struct Migration_0_2_0_CurrencyRemap final : BaseDataMigration<WalletData> {
//         Migration_0_2_0_CurrencyRemap() : BaseDataMigration("0.1.0", "0.2.0", "Old shards become those of Arthur") {}
//         Task<> Migrate(WalletData& wallet, std::string_view json, IMigrationContext& context) override { … }
//     };
//     InjectionUtils::BindAll<IDataMigration, Migration_0_2_0_CurrencyRemap, …>(container);
//
// A step runs once, if the record exists and was last written by a version below ToVersion; order: versions, then
// priorities. The record is saved together with the note that the step is done. An error stops the migration: the
// profile is not opened, and the next start repeats the step.

#include "Engine/Async/Task.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Kit {

class IMigrationContext {
public:
    virtual ~IMigrationContext() = default;
    virtual IHandleLocalDataServices& DataServices() = 0; // access to the profile's other records
    virtual void Log(std::string_view message) = 0;
};

class MigrationContext final : public IMigrationContext {
public:
    explicit MigrationContext(IHandleLocalDataServices& data) : data(data) {}
    IHandleLocalDataServices& DataServices() override { return data; }
    void Log(std::string_view message) override;

    std::vector<std::string> Lines; // "[08:15:00] …", in UTC

private:
    IHandleLocalDataServices& data;
};

class IDataMigration {
public:
    IDataMigration(std::string_view fromVersion, std::string_view toVersion, std::string_view description, int priority)
        : FromVersion(fromVersion), ToVersion(toVersion), Description(description), Priority(priority) {}
    virtual ~IDataMigration() = default;

    const std::string FromVersion, ToVersion, Description;
    const int Priority; // lower ones run first

    virtual const RecordType& TargetType() const = 0;
    virtual Task<> MigrateRecord(void* record, std::string_view json, IMigrationContext& context) = 0;
};

template<class T> class BaseDataMigration : public IDataMigration {
public:
    BaseDataMigration(std::string_view fromVersion, std::string_view toVersion, std::string_view description,
                      int priority = 0)
        : IDataMigration(fromVersion, toVersion, description, priority) {}
    // `json` is the stored text, including members that the class no longer has.
    virtual Task<> Migrate(T& record, std::string_view json, IMigrationContext& context) = 0;

    const RecordType& TargetType() const override { return RecordTypeOf<T>(); }
    Task<> MigrateRecord(void* record, std::string_view json, IMigrationContext& context) override {
        return Migrate(*static_cast<T*>(record), json, context);
    }
};

} // namespace Kit
