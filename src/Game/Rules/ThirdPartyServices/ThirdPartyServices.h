#pragma once
// The game's side of the services outside: what the studio changes from afar, functions of the game's own server, sign-in
// with other accounts, crash reports.

#include "Engine/Async/Task.h"

namespace Engine {
class Container;
}

namespace Game {

// The two tokens that a player's account elsewhere gives; empty ones where there is none.
class ILoginServices {
public:
    virtual ~ILoginServices() = default;
    virtual Task<std::pair<std::string, std::string>> SignIn() = 0;
    virtual void ClearSession() = 0;
};

void InstallThirdPartyServices(Container& project);

} // namespace Game
