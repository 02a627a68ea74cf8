#pragma once
// Implementation of `IBackupService`. Requirements and steps: BackupService.h.

#include "Engine/Inject/Hooks.h"
#include "Engine/Inject/SignalBus.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/Backup/BackupProvider.h"
#include "Kit/Backup/BackupService.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Engine {
class IDevice;
class INetwork;
} // namespace Engine

namespace Kit {

class ApplicationService;

class BackupManager final : public IBackupService, public IDisposable {
public:
    BackupManager(IBackupProvider& provider, IHandleLocalDataServices& data, IAuthService& auth, BackupConfig& config,
                  ILogService& log, SignalBus& bus, INetwork& network, IDevice& device)
        : provider(provider), data(data), auth(auth), config(config), log(log), bus(bus), network(network),
          device(device) {}

    BackupStatus Status() const override { return status; }
    Task<> BackupCurrentProfileAsync(bool isLeaving) override;
    Task<RecoveryResult> CheckAndRecoverAsync(double longest = LongestAnswer) override;
    Task<bool> RestoreProfileAsync(std::string profileId) override;
    void Dispose() override { lifetime.Cancel(); } // the local save closes after this

private:
    // Asynchronous mutex: runs one operation at a time. Destroying the `Turn` releases it.
    struct Turn {
        CompletionSource<> Over;
        ~Turn() { Over.Set(); }
    };
    Task<> Wait(Turn& turn);
    // Cancels a task when this object is destroyed, and fails when the signed-in player has changed: one player's
    // progress is never saved as another's.
    template<class T> Task<T> Own(Task<T> task) {
        co_await DoneOrCancelled(task, lifetime.Token());
        RequireSamePlayer();
        co_return co_await std::move(task);
    }
    void RequireSamePlayer() const;

    Task<RecoveryResult> Compare(bool isLeaving, bool mustUpload, double longest);
    Task<RecoveryResult> Settle(const ProfileMetadata& cloud, bool isLeaving);
    Task<> Upload(std::optional<BackupManifest> manifest);
    Task<int> Restore(std::string profileId, std::optional<ProfileMetadata> cloud);
    Task<std::optional<ConflictChoice>> Ask(ConflictInfo info);
    Task<> TellOfUpdate(std::string gameVersion);
    template<class T> Task<bool> IsAnswered(Task<T> answer);

    BackupOrigin OriginOf(const ProfileMetadata& cloud) const;
    bool Knows(const ProfileMetadata& cloud) const;
    void Fail(std::string_view what, const std::exception& error);

    IBackupProvider& provider;
    IHandleLocalDataServices& data;
    IAuthService& auth;
    BackupConfig& config;
    ILogService& log;
    SignalBus& bus;
    INetwork& network;
    IDevice& device;

    BackupStatus status = BackupStatus::Idle;
    bool isBackingUp = false, hasToldOfUpdate = false;
    std::string player; // PlayerId at the beginning of the current operation
    Task<> lastTurn;
    CancelSource lifetime;
};

// Backs up when the game is paused, and checks for newer backups when it is resumed.
class BackupLifecycleHandler : public IInitializable {
public:
    BackupLifecycleHandler(IBackupService& backup, IHandleLocalDataServices& data, ApplicationService& application)
        : backup(backup), data(data), application(application) {}
    void Initialize() override;

private:
    Task<> SaveThenBackup();

    IBackupService& backup;
    IHandleLocalDataServices& data;
    ApplicationService& application;
    Subscription following;
    CancelSource lifetime;
};

} // namespace Kit
