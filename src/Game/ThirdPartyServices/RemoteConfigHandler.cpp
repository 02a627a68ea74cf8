/*
 * Settles which blueprint version the tables use. SetupConfig waits a limited time for the remote
 * config; after a fetch TakeVersion puts the answer into RemoteConfigData, and Apply copies it to
 * tables.currentBlueprintVersion. A save with GetFromRemoteConfig off keeps its own version on
 * both paths.
 */
#include "Game/ThirdPartyServices/RemoteConfigHandler.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Kit/DataManager/Blueprints.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Platform/RemoteConfig/RemoteConfig.h"

namespace Game {

Task<> RemoteConfigHandler::SetupConfig(double timeout) {
    // Without a save, too: the rules of updating may be what helps whoever can't open his.
    std::shared_ptr<RemoteConfigData> data =
        saves.IsInitialized() ? saves.LoadData<RemoteConfigData>() : std::make_shared<RemoteConfigData>();
    if (!remote.IsConfigFetchedSucceed()) {
        remote.Initialize();
        Task<> answer = remote.WhenFetched();
        // The delay runs beside the fetch and WhenAny resumes at whichever ends first, so a silent
        // server holds the caller no longer than timeout.
        Task<> late = RunTask([this, timeout]() -> Task<> { co_await Delay(timeout, lifetime.Token()); });
        co_await WhenAny(answer, late);
        lifetime.Token().ThrowIfCancelled();
    }
    if (remote.IsConfigFetchedSucceed()) {
        TakeVersion(*data);
        Apply(*data);
    } else {
        Log::Error("RemoteConfigHandler: Remote config fetch timed out.");
        // After a timeout only a version pinned by the save is applied; otherwise the current one
        // stays.
        if (!data->GetFromRemoteConfig) Apply(*data);
    }
}

void RemoteConfigHandler::TakeVersion(RemoteConfigData& data) {
    if (!data.GetFromRemoteConfig) {
        Log::Warning("RemoteConfigHandler: Using BlueprintVersion = {0} from RemoteConfigData because "
                     "GetFromRemoteConfig is false.",
                     data.BlueprintVersion);
        return;
    }
    const std::string& current = tables.currentBlueprintVersion;
    data.BlueprintVersion = remote.GetRemoteConfigStringValue("BlueprintVersion", current);
    Log::Info(
        "RemoteConfigHandler: Fetched BlueprintVersion = {0} from remote config, current blueprint version = {1}.",
        data.BlueprintVersion, current);
    // Without an open profile, data is the temporary object from SetupConfig, and there is nothing
    // to save.
    if (saves.IsInitialized()) saves.SaveCurrentProfile().Forget();
}

void RemoteConfigHandler::Apply(const RemoteConfigData& data) {
    // True for an empty string and for one of blanks only, such as " \n".
    if (data.BlueprintVersion.find_first_not_of(" \t\r\n") == std::string::npos) {
        Log::Warning("RemoteConfigHandler: No blueprint version found. Keeping current blueprint version = {0}.",
                     tables.currentBlueprintVersion);
        return;
    }
    tables.currentBlueprintVersion = data.BlueprintVersion;
}

} // namespace Game
