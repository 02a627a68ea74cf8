/*
 * Decides at startup which version of the design tables the game reads and from which address, and
 * writes both into the shared BlueprintConfig. SetupConfig waits for the remote answer or the time
 * limit. After an answer TakeVersion and ChooseCatalog update the saved record before Apply copies
 * it to the tables. Without an answer Apply works from the record of an earlier run, so the record
 * links one start to the next.
 */
#include "Game/Rules/ThirdPartyServices/RemoteConfigHandler.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Kit/DataManager/Blueprints.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Platform/RemoteConfig/RemoteConfig.h"

namespace Game {

SAVED_RECORD(RemoteConfigData)

namespace {
constexpr std::string_view Environment = "production";

// Published versions of the design tables, with their addresses.
struct BlueprintWorkFlowModel {
    std::string blueprintVersion, rootUrlVersion, rootUrl;
    REFLECT(BlueprintWorkFlowModel, blueprintVersion, rootUrlVersion, rootUrl)
};
struct BlueprintWrappedModel {
    std::vector<BlueprintWorkFlowModel> blueprintWorkFlowModels;
    REFLECT(BlueprintWrappedModel, blueprintWorkFlowModels)
};
} // namespace

Task<> RemoteConfigHandler::SetupConfig(double timeout) {
    // Works without a save, too, since an update rule may fix the reason why saves can't be read.
    std::shared_ptr<RemoteConfigData> data =
        saves.IsInitialized() ? saves.LoadData<RemoteConfigData>() : std::make_shared<RemoteConfigData>();
    // A config that has already arrived needs no wait, and Initialize is not called again for it.
    if (!remote.IsConfigFetchedSucceed()) {
        remote.Initialize();
        Task<> answer = remote.WhenAnswered();
        // The delay carries the lifetime token, so the wait can be cancelled before the timeout
        // ends.
        Task<> late = RunTask([this, timeout]() -> Task<> { co_await Delay(timeout, lifetime.Token()); });
        co_await WhenAny(answer, late);
        // Leaves here when the lifetime was cancelled during the wait, before the record or the
        // tables are touched.
        lifetime.Token().ThrowIfCancelled();
    }
    if (remote.IsConfigFetchedSucceed()) {
        TakeVersion(*data);
        Apply(*data);
    } else {
        Log::Warning("RemoteConfigHandler: There is no remote config yet.");
        // With GetFromRemoteConfig set to false the pinned version always applies. Otherwise the
        // saved version counts only together with a saved address; without one the tables keep the
        // version they have.
        if (!data->GetFromRemoteConfig || !data->CatalogAddress.empty()) Apply(*data);
    }
}

void RemoteConfigHandler::TakeVersion(RemoteConfigData& data) {
    if (!data.GetFromRemoteConfig) {
        Log::Warning("RemoteConfigHandler: Using BlueprintVersion = {0} from RemoteConfigData because "
                     "GetFromRemoteConfig is false.",
                     data.BlueprintVersion);
        return;
    }
    // A reference, but the value behind it changes only in Apply, so the log below still shows the
    // version from before the update.
    const std::string& current = tables.currentBlueprintVersion;
    data.BlueprintVersion = remote.GetRemoteConfigStringValue("BlueprintVersion", current);
    Log::Info(
        "RemoteConfigHandler: Fetched BlueprintVersion = {0} from remote config, current blueprint version = {1}.",
        data.BlueprintVersion, current);
    // Runs after the version is stored, because an accepted offer replaces that version with its
    // own.
    ChooseCatalog(data);
}

// The version becomes part of a URL and a folder name, so it must be a plain name.
void RemoteConfigHandler::ChooseCatalog(RemoteConfigData& data) {
    // Cleared first, so that each early exit below leaves no address. Apply then sets just the
    // version and keeps the address the tables already have.
    data.CatalogAddress.clear();
    const std::string key = Format("blueprint_{0}", Environment);
    const std::string offers = remote.GetRemoteConfigStringValue(key, "");
    if (offers.empty()) return;
    // The key here is "blueprint_production_version"; it is compared with rootUrlVersion, not with
    // blueprintVersion.
    const std::string chosen = remote.GetRemoteConfigStringValue(key + "_version", "v1");
    try {
        const auto models =
            ReadJson<BlueprintWrappedModel>(offers, {.RefuseUnknown = true, .Name = key}).blueprintWorkFlowModels;
        auto model = std::ranges::find(models, chosen, &BlueprintWorkFlowModel::rootUrlVersion);
        if (model == models.end())
            return Log::Warning("No tables are offered as version {0}; the old ones stay", chosen);
        // Both names are checked before either is written to the record, so a refused offer can't
        // leave half of its values there. "v1" passes; "../v1", ".v1" and an empty name are
        // refused.
        for (const std::string& name : {model->rootUrlVersion, model->blueprintVersion}) {
            if (name.empty() || name.find_first_of("/\\") != std::string::npos || name.starts_with('.'))
                throw Error("\"{0}\" is no name of a version", name);
        }
        // Version "v1" under root R becomes R/production/android/v1.
        data.CatalogAddress = Format("{0}/{1}/android/{2}", model->rootUrl, Environment, model->rootUrlVersion);
        data.BlueprintVersion = model->blueprintVersion;
    } catch (const std::exception& error) { Log::Error("The offered tables can't be understood: {0}", error.what()); }
}

void RemoteConfigHandler::Apply(const RemoteConfigData& data) {
    // A version of nothing but white space counts as missing, and then the address isn't applied
    // either.
    if (data.BlueprintVersion.find_first_not_of(" \t\r\n") == std::string::npos) {
        Log::Warning("RemoteConfigHandler: No blueprint version found. Keeping current blueprint version = {0}.",
                     tables.currentBlueprintVersion);
        return;
    }
    tables.currentBlueprintVersion = data.BlueprintVersion;
    if (!data.CatalogAddress.empty()) tables.CatalogAddress = data.CatalogAddress;
}

} // namespace Game
