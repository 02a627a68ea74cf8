#pragma once
// Remembers which downloaded tables the player has, so that equal ones are not fetched again.

#include "Engine/Async/Task.h"
#include "Game/Rules/UserData/Progress.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Game {

class BlueprintWorkFlowDataManager : public BaseDataManager<BlueprintWorkFlowData> {
public:
    void OnDataInitialized() override { loaded.Set(); }

    // Waits for the player's data. Empty when nothing was ever fetched from there.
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
