#pragma once
// Sign-in with other identity providers, such as an e-mail account. The resulting token proves the player's identity to
// the account service.

#include "Engine/Services/StandIn.h"

namespace Engine {

class IIdentities {
public:
    virtual ~IIdentities() = default;
    virtual bool IsAvailable(const std::string& provider) const = 0; // "GooglePlayGames"
    // May take minutes. Empty if the player cancels.
    virtual Task<std::string> SignIn(std::string provider) = 0;
};

class LocalIdentities final : public IIdentities, public StandIn {
public:
    std::unordered_set<std::string> Missing; // providers that this device lacks
    std::string Token = "local-player";      // result of SignIn

    bool IsAvailable(const std::string& provider) const override { return !Missing.contains(provider); }
    Task<std::string> SignIn(std::string) override {
        co_await Reply();
        co_return Token;
    }
};

} // namespace Engine
