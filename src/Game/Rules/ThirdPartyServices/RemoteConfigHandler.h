#pragma once
// Applies the remote configuration at the start: version and address of the design tables, rules of the update prompt.

#include "Engine/Async/Task.h"
#include "Engine/Base/Reflect.h"

namespace Kit {
struct BlueprintConfig;
class IHandleLocalDataServices;
} // namespace Kit
namespace Platform {
class IRemoteConfig;
}

namespace Game {

struct RemoteConfigData {
    // The record is saved while the game loads, before the player has any progress.
    static constexpr bool BackupExclude = true;

    bool GetFromRemoteConfig = true; // false: keep the version below
    std::string BlueprintVersion;    // version of the current tables
    std::string CatalogAddress;      // its address; empty: no published tables
    REFLECT(RemoteConfigData, GetFromRemoteConfig, BlueprintVersion, CatalogAddress)
};

class RemoteConfigHandler {
public:
    RemoteConfigHandler(IHandleLocalDataServices& saves, IRemoteConfig& remote, BlueprintConfig& tables)
        : saves(saves), remote(remote), tables(tables) {}

    // Call before the tables are read. Waits at most `timeout` seconds. Without an answer the previous configuration
    // stays.
    Task<> SetupConfig(double timeout = 5);

private:
    void TakeVersion(RemoteConfigData& data);
    void ChooseCatalog(RemoteConfigData& data);
    void Apply(const RemoteConfigData& data);

    IHandleLocalDataServices& saves;
    IRemoteConfig& remote;
    BlueprintConfig& tables;
    CancelSource lifetime;
};

} // namespace Game
