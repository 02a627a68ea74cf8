#pragma once
// A saved profile in a temporary folder, deleted with the test.

#include "Engine/Async/Loop.h"
#include "Engine/Data/Files.h"
#include "Kit/DataManager/DataMigration.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace Kit {

struct ItemData {
    std::string Id;
    int Level = 1;
    REFLECT(ItemData, Id, Level)
};
struct BagData {
    int Turn = 0;
    std::vector<ItemData> Items;
    REFLECT(BagData, Turn, Items)
};
struct WalletData {
    int Turn = 0;
    OrderedMap<std::string, int> Balances;
    REFLECT(WalletData, Turn, Balances)
};
struct DeviceData {
    static constexpr bool BackupExclude = true;
    std::string Language = "en";
    REFLECT(DeviceData, Language)
};

SAVED_RECORD(BagData)
SAVED_RECORD(WalletData)
SAVED_RECORD(DeviceData)

struct Profile : testing::Test {
    Profile() { std::filesystem::remove_all(config.Folder); }
    ~Profile() override { std::filesystem::remove_all(config.Folder); }

    // As the game does when it starts.
    std::unique_ptr<IHandleLocalDataServices> Open() {
        auto data = MakeLocalDataServices(config, version, migrations);
        data->InitializeAsync().Result();
        return data;
    }
    std::string File(std::string_view name) const { return config.Folder + "/default/" + std::string(name); }

    // In memory, where flushing costs nothing: hundreds of saves are made.
    std::string folders = std::filesystem::exists("/dev/shm") ? "/dev/shm/" : testing::TempDir();
    LocalSaveConfig config{folders + "save-" + std::to_string(::getpid())};
    std::string version = "0.5.0";
    std::vector<std::shared_ptr<IDataMigration>> migrations;
    Loop loop;
};

} // namespace Kit
