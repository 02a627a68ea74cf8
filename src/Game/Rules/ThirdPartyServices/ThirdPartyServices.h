#pragma once
// Installs the game's side of external services: remote configuration, cloud code, account linking, store,
// advertisements.

#include "Engine/Async/Task.h"

namespace Engine {
class Container;
}

namespace Game {

// Tokens of the player's accounts with external sign-in providers; empty without one.
class ILoginServices {
public:
    virtual ~ILoginServices() = default;
    virtual Task<std::pair<std::string, std::string>> SignIn() = 0;
    virtual void ClearSession() = 0;
};

void InstallThirdPartyServices(Container& project);

} // namespace Game
