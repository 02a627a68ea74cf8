#pragma once
// Identities that the player has elsewhere, such as an account for his e-mail address. He signs in there, and the game gets
// a token that proves to the cloud platform who he is.

#include "Engine/Services/StandIn.h"

namespace Engine {

class IIdentities {
public:
    virtual ~IIdentities() = default;
    virtual bool IsAvailable(const std::string& provider) const = 0; // "GooglePlayGames"
    // He may take his time. Empty when he has given up.
    virtual Task<std::string> SignIn(std::string provider) = 0;
};

class LocalIdentities final : public IIdentities, public StandIn {
public:
    std::unordered_set<std::string> Missing; // providers that this device does not have
    std::string Token = "local-player";      // who he is there

    bool IsAvailable(const std::string& provider) const override { return !Missing.contains(provider); }
    Task<std::string> SignIn(std::string) override {
        co_await Reply();
        co_return Token;
    }
};

} // namespace Engine
