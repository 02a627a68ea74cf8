#include "Engine/Outside/Device.h"

#include "Engine/Base/Log.h"

namespace Engine {

namespace {
BuildInformation& Build() {
    static BuildInformation information;
    return information;
}
} // namespace

const BuildInformation& BuildInformation::Current() { return Build(); }
void BuildInformation::Set(BuildInformation information) { Build() = std::move(information); }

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
