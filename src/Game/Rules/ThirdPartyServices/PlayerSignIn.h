#pragma once
// Signs the player in. Who starts without a network plays all the same, signed out; he is signed in as soon as there is
// one, and his progress is then compared with its backup as at the start.

#include "Engine/Async/Task.h"

namespace Kit {
class IAuthService;
class IBackupService;
class MasterDataManager;
} // namespace Kit

namespace Game {

class PlayerSignIn {
public:
    PlayerSignIn(IAuthService& auth, IBackupService& backups, MasterDataManager& data)
        : auth(auth), backups(backups), data(data) {}

    // Done when he is signed in, cannot be, or after that many seconds.
    Task<> SignIn(double longest);

private:
    Task<> Try();
    Task<> TryLater();

    IAuthService& auth;
    IBackupService& backups;
    MasterDataManager& data;
    Task<> first, later;
    CancelSource lifetime;
};

} // namespace Game
