#pragma once
// Saves the hash of the downloaded tables, so that unchanged tables are not downloaded again.

#include "Engine/Async/Task.h"
#include "Game/Rules/UserData/Progress.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Game {

class BlueprintWorkFlowDataManager : public BaseDataManager<BlueprintWorkFlowData> {
public:
    void OnDataInitialized() override { loaded.Set(); }

    // Waits until saves are loaded. Empty if nothing was downloaded from that address.
    Task<std::string> GetLocalCatalogHash(std::string hashUrl) {
        co_await loaded.AsTask();
        auto found = Data->HashUrlToLocalHash.find(hashUrl);
        co_return found == Data->HashUrlToLocalHash.end() ? "" : found->second;
    }
    void SetLocalCatalogHash(const std::string& hashUrl, const std::string& remoteHash) {
        Data->HashUrlToLocalHash[hashUrl] = remoteHash;
    }
    const std::string& GetLocalVersion() const { return Data->Version; }
    void SetVersion(const std::string& version) { Data->Version = version; }

private:
    CompletionSource<> loaded;
};

} // namespace Game
