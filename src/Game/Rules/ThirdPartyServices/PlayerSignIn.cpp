/*
 * Signs the player in without holding up the caller for longer than it allows, and compares the
 * save with its backup. SignIn waits for one attempt; when time is up it goes on, and StaySignedIn
 * awaits the same attempt in the background. That loop also makes up for a comparison that is
 * still due, as isCompared tells, and tries again when the player isn't signed in.
 */
#include "Game/Rules/ThirdPartyServices/PlayerSignIn.h"

#include "Engine/Async/Timeout.h"
#include "Engine/Base/Log.h"
#include "Engine/Services/NextTry.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/Backup/BackupService.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

Task<> PlayerSignIn::SignIn(double longest) {
    isCompared = false;
    // An attempt that is still running is awaited again instead of starting a second one beside
    // it.
    if (first.IsDone()) first = Try();
    try {
        co_await WithTimeout(first, longest, lifetime.Token());
    } catch (const TimedOut&) { Log::Warning("[GameInit] Auth failed: no answer yet. Continuing offline."); }
    if (later.IsDone()) later = StaySignedIn();
}

Task<> PlayerSignIn::Try() {
    try {
        AuthResult result = co_await WithCancel(auth.InitializeAsync(), lifetime.Token());
        if (auth.IsSignedIn()) {
            Log::Info("[GameInit] Auth session restored. PlayerId: {0}", result.PlayerId);
            co_return;
        }
        // After an error there is no anonymous sign-in, and the warning below shows the message of
        // InitializeAsync.
        if (auth.State() != AuthState::Error)
            result = co_await WithCancel(auth.SignInAnonymouslyAsync(), lifetime.Token());
        if (result.IsSuccess)
            Log::Info("[GameInit] Anonymous auth complete. PlayerId: {0}", result.PlayerId);
        else
            Log::Warning("[GameInit] Auth failed: {0}. Continuing offline.", result.ErrorMessage);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Warning("[GameInit] Auth exception (non-fatal): {0}. Continuing offline.", error.what());
    }
}

Task<> PlayerSignIn::CompareBackup(double longest) {
    if (!auth.IsSignedIn()) {
        Log::Info("[GameInit] Backup not available or not authenticated. Skipping.");
        co_return;
    }
    Task<RecoveryResult> check = backups.CheckAndRecoverAsync(longest);
    // BackingUp also ends the wait: the comparison is over by then, and the upload needn't hold up
    // the caller.
    auto isSettled = [this, check] { return check.IsDone() || backups.Status() == BackupStatus::BackingUp; };
    co_await Until(isSettled, lifetime.Token());
    isCompared = true;
    if (!check.IsDone()) co_return;
    const RecoveryResult result = check.Result();
    Log::Info("[GameInit] Backup check result: {0}", EnumText(result.Outcome));
    if (result.Outcome != RecoveryOutcome::Failed) co_return;
    Log::Warning("[GameInit] Backup check failed (non-fatal): {0}", result.ErrorMessage);
    // Leaves the comparison to StaySignedIn, which repeats it once CanCompare allows.
    isCompared = false;
}

// Only while the game is played, since a downloaded backup reloads the game, and a conflict asks the player. An upload
// on leaving the game doesn't compare.
bool PlayerSignIn::CanCompare() const {
    const ScreenManager::AnyScreen& front = screens.CurrentActiveScreen.Get();
    const bool isPlaying = data.IsReady() && front && front->ScreenId().ends_with("/MainScreenView");
    return isPlaying && backups.Status() != BackupStatus::BackingUp && backups.Status() != BackupStatus::Restoring;
}

Task<> PlayerSignIn::StaySignedIn() {
    while (true) {
        // Awaits a copy, so assigning a new attempt to first doesn't replace the task being
        // awaited.
        Task<> answer = first;
        co_await WithCancel(answer, lifetime.Token());
        if (auth.IsSignedIn() && !isCompared) {
            auto canCompare = [this] { return CanCompare(); };
            co_await Until(canCompare, lifetime.Token());
            const RecoveryResult result = co_await WithCancel(backups.CheckAndRecoverAsync(), lifetime.Token());
            // After a failed or offline check the comparison stays due, and the next round repeats
            // it.
            isCompared = result.Outcome != RecoveryOutcome::Failed && result.Outcome != RecoveryOutcome::Offline;
        }
        co_await NextTry(lifetime.Token());
        const bool hasLeft = auth.State() == AuthState::SignedOut; // the player signed out, so don't sign in again
        // SignIn may have started an attempt during the wait, so a new one begins only if first is
        // done.
        if (!auth.IsSignedIn() && !hasLeft && first.IsDone()) first = Try();
    }
}

} // namespace Game
