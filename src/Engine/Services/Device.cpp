/*
 * Describes the computer as if it were the player's device, and imitates browser and downloads.
 * LocalDevice collects its information once, in the constructor, and keeps its random id in the
 * stored "device" state, so later starts find it again. LocalNetwork answers from its map first,
 * then from the web folder, and otherwise with 404.
 */
#include "Engine/Services/Device.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"

#include <filesystem>
#include <random>
#include <sys/utsname.h>

namespace Engine {

namespace {
BuildInformation& Build() {
    // Created at first use, so it is ready even during the start of other static objects. Set
    // assigns to this same object, so references from Current see the new values.
    static BuildInformation information;
    return information;
}
} // namespace

const BuildInformation& BuildInformation::Current() { return Build(); }
void BuildInformation::Set(BuildInformation information) { Build() = std::move(information); }

LocalDevice::LocalDevice() {
    utsname machine{};
    ::uname(&machine);
    information = {.Model = machine.machine, .Make = "PC", .System = machine.sysname, .SystemVersion = machine.release};
    // "en_US.UTF-8"
    const char* variable = std::getenv("LANG");
    const std::string_view locale = variable ? variable : "";
    // "de_DE.UTF-8" gives "de" and "DE". "C" is too short and gives "en" and "US"; the length is
    // tested first, so that index 2 exists.
    const bool isNamed = locale.size() >= 5 && locale[2] == '_';
    information.Language = isNamed ? locale.substr(0, 2) : "en";
    information.Country = isNamed ? locale.substr(3, 2) : "US";

    Json state = Recall("device");
    if (state["Id"].AsText().empty()) {
        std::random_device chance; // device ids must be unique
        state["Id"] = Format("{0:x8}{1:x8}{2:x8}{3:x8}", chance(), chance(), chance(), chance());
        try {
            // If storing fails, the new id still serves for this run.
            Remember("device", state);
        } catch (const ServiceError& error) { Log::Warning("This device is a new one next time: {0}", error.what()); }
    }
    information.Id = state["Id"].AsText();
}

void LocalBrowser::Open(const std::string& address) {
    Last = address;
    Log::Info("The browser would open {0}", address);
}

// https://example.org/a.zip is the file "services/web/example.org/a.zip" in the profile folder.
static std::string WebFolder() { return ProfileFolder() + "/services/web"; }

bool LocalNetwork::IsServer() const {
    return Answer != EAnswer::Succeeds || !Files.empty() || std::filesystem::is_directory(WebFolder());
}

Task<std::string> LocalNetwork::Download(std::string address) {
    co_await Reply();
    auto found = Files.find(address);
    if (found != Files.end()) co_return found->second;
    constexpr std::string_view scheme = "https://";
    // Addresses with another scheme are found only in Files.
    if (address.starts_with(scheme)) {
        auto file = ReadFileIfThere(PathInside(WebFolder(), address.substr(scheme.size())));
        if (file) co_return std::move(*file);
    }
    // The same code as a web server's, so callers can treat both networks alike.
    throw ServiceError(404, "There is nothing at " + address);
}

} // namespace Engine
