/*
 * Describes the machine the game runs on, from uname, the LANG variable and an id that is made
 * once and then remembered. It also holds the build information, one object for the whole process,
 * and local answers for opening an address and downloading a file.
 */
#include "Engine/Outside/Device.h"

#include "Engine/Base/Log.h"

#include <random>
#include <sys/utsname.h>

namespace Engine {

namespace {
BuildInformation& Build() {
    static BuildInformation information;
    return information;
}
} // namespace

const BuildInformation& BuildInformation::Current() { return Build(); }
// Overwrites the shared object in place, so references obtained from Current show the new values.
void BuildInformation::Set(BuildInformation information) { Build() = std::move(information); }

LocalDevice::LocalDevice() {
    utsname machine{};
    ::uname(&machine);
    // Replaces the whole structure, so language, country and id must be filled in afterwards.
    information = {.Model = machine.machine, .Make = "PC", .System = machine.sysname, .SystemVersion = machine.release};
    // "en_US.UTF-8"
    const char* variable = std::getenv("LANG");
    const std::string_view locale = variable ? variable : "";
    // "en_US.UTF-8" gives "en" and "US"; "C" or an unset variable falls back to the same pair. The
    // length is tested first, as it guards the index.
    const bool isNamed = locale.size() >= 5 && locale[2] == '_';
    information.Language = isNamed ? locale.substr(0, 2) : "en";
    information.Country = isNamed ? locale.substr(3, 2) : "US";

    Json state = Recall("device");
    if (state["Id"].AsText().empty()) {
        std::random_device chance; // no two devices may have the same
        state["Id"] = Format("{0:x8}{1:x8}{2:x8}{3:x8}", chance(), chance(), chance(), chance());
        Remember("device", state);
    }
    information.Id = state["Id"].AsText();
}

void LocalBrowser::Open(const std::string& address) {
    Last = address;
    Log::Info("The browser would open {0}", address);
}

Task<std::string> LocalNetwork::Download(std::string address) {
    co_await Reply();
    auto found = Files.find(address);
    if (found == Files.end()) throw ServiceError(404, "There is nothing at " + address);
    co_return found->second;
}

} // namespace Engine
