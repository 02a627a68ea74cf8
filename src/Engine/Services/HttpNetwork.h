#pragma once
// Downloads over HTTPS (libcurl), for tables that are newer than the program and for pictures in mails.
//
// As long as the offline fake plays the server, everything comes from there: with a folder "services/web" in the profile,
// or when a test or cheat has set an answer.

#include "Engine/Services/Device.h"

namespace Engine {

class Container;

struct HttpLimits {
    std::string Protocols = "https"; // also after redirections
    size_t Size = size_t(64) << 20;  // bytes
    float ConnectSeconds = 10, Seconds = 600;
    long StallSeconds = 15; // without any data
};

class HttpNetwork final : public INetwork {
public:
    explicit HttpNetwork(LocalNetwork& local) : local(local) {}

    bool IsReachable() const override { return local.IsReachable(); }
    // Certificates are verified. Each download runs on a thread of its own and ends with this object.
    Task<std::string> Download(std::string address) override;

    HttpLimits Limits;

private:
    LocalNetwork& local;
    CancelSource lifetime;
};

// Makes HttpNetwork the game's INetwork. Call it after InstallServices, and never in tests.
void InstallHttpNetwork(Container& container);

} // namespace Engine
