#include "Engine/Services/StandIn.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"

namespace Engine {

Task<> StandIn::Reply() const {
    const EAnswer answer = Answer; // the setting at the time of the call
    const ServiceError failure = Failure;
    Task<> never = silence.AsTask();
    if (answer == EAnswer::NeverComes) co_await never;
    co_await NextFrame(lifetime.Token());
    if (answer == EAnswer::Fails) throw failure;
}

static std::string cloudFolder;
void SetCloudFolder(std::string folder) { cloudFolder = std::move(folder); }

std::string StandIn::DeviceFile(std::string_view name) {
    return Format("{0}/services/{1}.json", ProfileFolder(), name);
}
std::string StandIn::CloudFile(std::string_view name) {
    return Format("{0}/{1}.json", cloudFolder.empty() ? ProfileFolder() + "/services/cloud" : cloudFolder, name);
}

Json StandIn::Read(const std::string& path) {
    std::optional<std::string> text;
    try {
        text = ReadFileIfThere(path);
        if (text) return Json::Parse(*text, path);
    } catch (const Error& error) { Log::Warning("A service begins anew: {0}", error.what()); }
    if (text) std::rename(path.c_str(), (path + ".broken").c_str()); // kept, since it may have been edited by hand
    return Json::Object();
}

// A full disk makes the service fail, not the game.
void StandIn::Write(const std::string& path, const Json& state) {
    try {
        WriteFileWhole(path, state.ToText(true));
    } catch (const Error& error) { throw ServiceError(ServiceError::Unreachable, error.what()); }
}

} // namespace Engine
