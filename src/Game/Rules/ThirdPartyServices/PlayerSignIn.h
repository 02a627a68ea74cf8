#pragma once
// Signs the player in, and compares his progress with its backup. Who starts without a network plays all the same, signed
// out; what was not reached is asked again while he plays, and so is who he is when his session has ended.

#include "Engine/Async/Task.h"

namespace Kit {
class IAuthService;
class IBackupService;
class MasterDataManager;
class ScreenManager;
} // namespace Kit

namespace Game {

class PlayerSignIn {
public:
    PlayerSignIn(IAuthService& auth, IBackupService& backups, MasterDataManager& data, ScreenManager& screens)
        : auth(auth), backups(backups), data(data), screens(screens) {}

    // Done when he is signed in, cannot be, or after that many seconds.
    Task<> SignIn(double longest);
    // Before anybody has his record. Waits for the cloud's word no longer than that; if it holds newer progress, until
    // that is here. What goes up needs nobody to wait for it.
    Task<> CompareBackup(double longest);

private:
    Task<> Try();
    Task<> StaySignedIn();
    bool CanCompare() const;

    IAuthService& auth;
    IBackupService& backups;
    MasterDataManager& data;
    ScreenManager& screens;
    Task<> first, later;
    bool isCompared = false; // his progress, with its backup
    CancelSource lifetime;
};

} // namespace Game
