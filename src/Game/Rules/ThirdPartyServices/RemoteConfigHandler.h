#pragma once
// What the studio has changed since the release, when the game starts: the version of the design tables, and the rules
// of updating.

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
    bool GetFromRemoteConfig = true; // or keep the version below, whatever the studio says
    std::string BlueprintVersion;    // the last one that was taken
    std::string CatalogAddress;      // where it lies; empty: the studio offers no tables
    REFLECT(RemoteConfigData, GetFromRemoteConfig, BlueprintVersion, CatalogAddress)
};

class RemoteConfigHandler {
public:
    RemoteConfigHandler(IHandleLocalDataServices& saves, IRemoteConfig& remote, BlueprintConfig& tables)
        : saves(saves), remote(remote), tables(tables) {}

    // Before the tables are read. Waits for the studio's answer, but no longer than that. Without one the tables that it
    // has offered last stay.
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
