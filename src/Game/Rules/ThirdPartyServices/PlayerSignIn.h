#pragma once
// Signs the player in and compares the save with its backup. Without a network the game starts signed out and retries
// while it is played, also when the session has expired.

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

    // Ends when the player is signed in, when that is impossible, or after `longest` seconds.
    Task<> SignIn(double longest);
    // Call before records are in use. Waits at most `longest` seconds for the backup's manifest; a newer backup is
    // downloaded completely. Uploads run in the background.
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
    bool isCompared = false; // the save was compared with its backup
    CancelSource lifetime;
};

} // namespace Game
