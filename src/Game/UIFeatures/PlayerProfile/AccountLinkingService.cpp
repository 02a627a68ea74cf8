/*
 * Links the player's account to sign-in providers, moves over to another player's account,
 * unlinks, signs out and saves on demand. When an identity turns out to belong to another player,
 * its credential waits in pendingCredential until the player confirms or declines the switch. The
 * Show methods only ask; the work starts from the popup's callbacks. Linking, switching, signing
 * out and forced saving share isBusy, so a call made while one of them runs does nothing. A
 * completed switch or sign-out ends with PlayerChangedSignal.
 */
#include "Game/UIFeatures/PlayerProfile/AccountLinkingService.h"

#include "Engine/Async/Timeout.h"
#include "Engine/Base/Log.h"
#include "Engine/Outside/Identities.h"
#include "Game/UIFeatures/Toasts/ToastMessageService.h"
#include "Game/UserData/UserDataManager.h"
#include "Kit/Backup/BackupService.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

namespace {

constexpr double LongestSignIn = 300; // seconds; then he has gone away

// For texts that the player reads; logs and the identity lookup use EnumText instead.
std::string GetProviderDisplayName(AuthProvider provider) {
    switch (provider) {
    case AuthProvider::GooglePlayGames: return "Google Play";
    case AuthProvider::EnginePlayerAccount: return "Email";
    case AuthProvider::AppleGameCenter: return "Game Center";
    default: return EnumText(provider);
    }
}

// Holds the flag for one scope, so that it is cleared on each way out of a coroutine: return,
// error or cancellation. It does not test the flag, so callers do that first. A copy would clear
// the flag when it died, while the first holder was still at work, so copying is barred.
struct Busy {
    explicit Busy(bool& flag) : flag(flag) { flag = true; }
    ~Busy() { flag = false; }
    Busy(const Busy&) = delete;
    bool& flag;
};

} // namespace

void AccountLinkingService::Tell(std::string title, std::string content) {
    NotificationPopupModel model{std::move(title), std::move(content)};
    screens.OpenScreen<NotificationPopupPresenter>(std::move(model)).Forget();
}

// Returns at once and the answer comes later through the callbacks, so these must capture by value
// whatever would not outlive the caller.
void AccountLinkingService::Ask(std::string title, std::string content, std::function<void()> ok,
                                std::function<void()> cancel) {
    NotificationPopupModel model{std::move(title), std::move(content), NotificationType::Option};
    model.OkAction = std::move(ok);
    model.CancelAction = std::move(cancel);
    screens.OpenScreen<NotificationPopupPresenter>(std::move(model)).Forget();
}

// ---- What is linked

bool AccountLinkingService::IsProviderLinked(AuthProvider provider) const {
    // A player who is signed out counts as having nothing linked.
    return auth.IsSignedIn() && Contains(auth.LinkedProviders(), provider);
}

void AccountLinkingService::UpdateLocalAccountData(AuthProvider provider, bool isBound) {
    AccountData account;
    // Starts from the stored record, if there is one, so that its other fields survive the write.
    if (const AccountData* known = user.TryGetAccountData(provider)) account = *known;
    account.BindType = provider;
    account.IsBind = isBound;
    user.WriteAccountData(provider, account);
}

// Besides building the rows, this writes the live link state of both providers to the local
// account data, so the two agree each time the list is built.
std::vector<AccountBindingItemModel>
AccountLinkingService::BuildAccountBindingModels(const std::function<void(const AccountBindingItemModel&)>& onClick) {
    std::vector<AccountBindingItemModel> models;
    for (AuthProvider provider : {AuthProvider::EnginePlayerAccount, AuthProvider::GooglePlayGames}) {
        const bool isLinked = IsProviderLinked(provider);
        UpdateLocalAccountData(provider, isLinked);
        models.push_back({provider, GetProviderDisplayName(provider), isLinked, onClick});
    }
    return models;
}

void AccountLinkingService::ClearPendingCredential(AuthProvider provider) {
    // A credential kept for another provider stays.
    if (pendingCredential && pendingCredential->Provider == provider) pendingCredential.reset();
}

// ---- Linking

Task<std::optional<AuthCredential>> AccountLinkingService::GetProviderCredentialAsync(AuthProvider provider) {
    // A provider that is unsupported, not installed or fails to sign in yields nullopt, so callers
    // need only one test. Cancellation is not turned into a result but passed on.
    const std::string name = EnumText(provider);
    if (provider == AuthProvider::Apple || provider == AuthProvider::AppleGameCenter) {
        toasts.ShowText(provider == AuthProvider::Apple ? "toast_mes_coming_soon"
                                                        : "Game Center is not available on this platform.");
        co_return std::nullopt;
    }
    if (provider == AuthProvider::Anonymous) {
        Log::Warning("[AccountLinking] Unsupported provider: {0}", name);
        co_return std::nullopt;
    }
    const bool isPlayGames = provider == AuthProvider::GooglePlayGames;
    if (!identities.IsAvailable(name)) {
        Log::Error("[AccountLinking] {0} is not installed.", name);
        toasts.ShowText(isPlayGames ? "Google Play Games is not available." : "Sign-in is not available.");
        co_return std::nullopt;
    }
    std::string token;
    try {
        // Limited to five minutes and tied to the lifetime token: a sign-in window left unanswered
        // would otherwise keep the caller waiting, and isBusy set, without end.
        token = co_await WithTimeout(identities.SignIn(name), LongestSignIn, lifetime.Token());
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        // The token is still empty here, so an error and an empty answer take the same path below.
        Log::Error("[AccountLinking] {0} sign-in failed: {1}", name, error.what());
    }
    if (token.empty()) {
        if (isPlayGames) toasts.ShowText("Google Play Games sign-in failed.");
        co_return std::nullopt;
    }
    co_return AuthCredential::FromToken(provider, token);
}

Task<LinkResult> AccountLinkingService::LinkAccountAsync(AuthProvider provider) {
    // There is no suspension between this test and the setting of the flag, so a second call on
    // the same thread cannot slip in between.
    if (isBusy) co_return LinkResult::Failed;
    Busy busy(isBusy);
    // What an earlier attempt left is out of date now; only an AlreadyLinked result below sets a
    // new one.
    ClearPendingCredential(provider);
    const std::string name = EnumText(provider);
    try {
        const std::optional<AuthCredential> credential = co_await GetProviderCredentialAsync(provider);
        if (!credential) co_return LinkResult::Failed; // he has seen why
        const LinkResult result = co_await auth.LinkAccountAsync(*credential);
        if (result == LinkResult::Success) {
            Log::Info("[AccountLinking] Account linked with {0}", name);
            UpdateLocalAccountData(provider, true);
            // Not awaited: the link stands whatever becomes of the backup, and the caller gets the
            // result without waiting for the upload.
            backups.BackupCurrentProfileAsync().Forget();
        } else if (result == LinkResult::AlreadyLinked) {
            Log::Warning("[AccountLinking] {0} already linked to another player", name);
            // Kept for SignInForSwitch, in case the player agrees to go over to the account that
            // has this identity.
            pendingCredential = credential;
        } else {
            Log::Error("[AccountLinking] Failed to link with {0}", name);
            Tell("Link Failed", "Failed to link account. Please check your connection and try again.");
        }
        co_return result;
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Error("[AccountLinking] Link error: {0}", error.what());
        Tell("Error", Format("An error occurred: {0}", error.what()));
    }
    // Reached only after a caught error; the other paths have returned or thrown.
    co_return LinkResult::Failed;
}

// ---- Going over to the player who has that identity

void AccountLinkingService::ShowAlreadyLinkedConfirmation(AuthProvider provider) {
    // Agreeing starts the switch, which clears the credential at its end; declining clears it
    // here, so that it does not linger for a later switch.
    auto go = [this, provider] { SwitchToLinkedAccountAsync(provider).Forget(); };
    auto stay = [this, provider] { ClearPendingCredential(provider); };
    // A guest has no provider to sign back in with, so he gets the sterner warning. The two
    // actions are the same in both cases.
    if (auth.IsAnonymous())
        Ask("⚠ Data Loss Risk",
            "This account is linked to another player.\n\n"
            "<color=red><b>⚠ IMPORTANT:</b> Your current account is NOT linked to any provider. If you switch, your "
            "current progress will be PERMANENTLY LOST because there is no way to sign back into an anonymous "
            "account.</color>\n\n"
            "We strongly recommend linking your current account first before switching.\n\nSwitch anyway?",
            go, stay);
    else
        Ask("Account Already Linked",
            "This account is linked to another player.\n\n"
            "<b>Warning:</b> Switching will replace your current progress with the linked account's saved data.\n\n"
            "Your current data will be backed up first and can be recovered by signing back into your current linked "
            "account.\n\nWould you like to switch?",
            go, stay);
}

Task<AuthResult> AccountLinkingService::SignInForSwitch(AuthProvider provider) {
    // Trying the credential from the failed link first can spare the player a second sign-in
    // window. If it is refused, the provider is asked for a fresh one, and only that second answer
    // counts.
    if (pendingCredential && pendingCredential->Provider == provider) {
        AuthResult result = co_await auth.SignInWithProviderAsync(*pendingCredential);
        if (result.IsSuccess) co_return result;
        Log::Warning("[AccountLinking] Sign-in with cached {0} credential failed: {1}. Requesting a fresh credential.",
                     EnumText(provider), result.ErrorMessage);
    }
    const std::optional<AuthCredential> fresh = co_await GetProviderCredentialAsync(provider);
    if (!fresh) co_return AuthResult::Failure("Provider credential is unavailable.");
    co_return co_await auth.SignInWithProviderAsync(*fresh);
}

Task<> AccountLinkingService::SwitchToLinkedAccountAsync(AuthProvider provider) {
    if (isBusy) co_return;
    Busy busy(isBusy);
    try {
        if (HasLinkedProviders()) { // a guest has agreed to lose his progress
            toasts.ShowText("Saving current data...");
            Log::Info("[AccountLinking] Backing up current data before account switch...");
            // This has to come before the sign-out, while the account that owns the progress is
            // still signed in. A failed backup throws, which leaves the player signed in where he
            // was.
            if (!co_await SaveAndBackup()) throw Error("The current progress is not in the cloud");
        }
        toasts.ShowText("Switching account...");
        co_await auth.SignOutAsync();
        const AuthResult result = co_await SignInForSwitch(provider);
        if (result.IsSuccess) {
            Log::Info("[AccountLinking] Switched to linked account. PlayerId: {0}", result.PlayerId);
            toasts.ShowText("Restoring data...");
            // Without a copy of his own he must not get that of the player before him.
            if (!co_await backups.RestoreProfileAsync("default")) co_await saves.DeleteCurrentProfile();
            toasts.ShowText("Reloading game...");
            // Fired last, when the local data is that of the new player; a listener that reloads
            // earlier would read the old player's progress.
            signals.Fire(PlayerChangedSignal{});
        } else {
            Log::Error("[AccountLinking] Switch failed: {0}", result.ErrorMessage);
            Tell("Switch Failed", "Failed to switch account. Please try again.");
        }
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Error("[AccountLinking] Switch error: {0}", error.what());
        toasts.ShowText("Account switch failed. Please try again.");
    }
    // Runs after success and after a reported failure alike, so that the next attempt does not
    // begin with a used credential.
    ClearPendingCredential(provider);
}

// ---- Unlinking

void AccountLinkingService::ShowUnlinkConfirmation(AuthProvider provider, std::function<void()> onComplete) {
    if (!IsUnlinkAccountEnabled) return toasts.ShowText("Unlink account is temporarily unavailable.");
    // The popup answers after this method has returned, so the callback is captured as a copy.
    auto go = [this, provider, onComplete] { PerformUnlinkAsync(provider, onComplete).Forget(); };
    // The count still includes the provider to be unlinked: with two linked, one way to sign in
    // remains; with one, the player becomes a guest.
    if (auth.LinkedProviders().size() > 1)
        Ask("Unlink Account",
            Format("Are you sure you want to unlink your {0} account?\n\nYou can still sign in with your other linked "
                   "accounts.",
                   GetProviderDisplayName(provider)),
            go);
    else
        Ask("⚠ Last Linked Account",
            "<color=red><b>⚠ WARNING:</b> This is your only linked account.</color>\n\n"
            "Unlinking it will make your account anonymous (guest). If you uninstall the game or switch devices after "
            "this, your progress may be permanently lost.\n\nAre you sure you want to unlink?",
            go);
}

// Success is judged by asking the auth service again whether the provider is still linked, and
// only then is the local record changed. The saved progress is not touched, and onComplete may be
// empty.
Task<> AccountLinkingService::PerformUnlinkAsync(AuthProvider provider, std::function<void()> onComplete) {
    co_await auth.UnlinkAccountAsync(provider);
    if (IsProviderLinked(provider)) co_return toasts.ShowText("Unlink failed. Please try again.");
    UpdateLocalAccountData(provider, false);
    Log::Info("[AccountLinking] Unlinked {0}. Local data preserved.", EnumText(provider));
    if (onComplete) onComplete();
    toasts.ShowText(GetProviderDisplayName(provider) + " account unlinked.");
}

// ---- Saving and signing out

Task<bool> AccountLinkingService::SaveAndBackup() {
    // Saved locally first, so that the backup takes up the latest progress.
    co_await saves.SaveCurrentProfile();
    const ProfileMetadata* profile = saves.GetCurrentProfileMetadata();
    // Kept as a plain number, because the backup may change the metadata; without a profile the
    // count starts from 0.
    const int version = profile ? profile->BackupVersion : 0;
    bool isReplaced = false; // another device's progress was chosen instead, and the game starts anew with it
    // Listens only for the length of this call. It is declared after isReplaced and so is
    // destroyed before the flag that its callback writes to.
    Subscription recovery = backups.OnRecoveryCompleted.Subscribe(
        [&isReplaced](const RecoveryResult& result) { isReplaced |= result.HasNewData; });
    co_await backups.BackupCurrentProfileAsync();
    // Fetched again, since the earlier pointer may not have survived the backup.
    profile = saves.GetCurrentProfileMetadata();
    // A finished call alone does not prove an upload, so the version must also have risen: from 4
    // to 5 counts, still 4 does not. A recovery with new data, a status other than Idle or a
    // missing profile means false as well.
    co_return profile && !isReplaced && backups.Status() == BackupStatus::Idle && profile->BackupVersion > version;
}

void AccountLinkingService::ShowLogoutConfirmation() {
    Ask("Sign Out",
        "Are you sure you want to sign out?\n\n"
        "Your local data will be <b>cleared</b> after sign out. Your progress is safely backed up to the cloud.\n\n"
        "To recover your data, sign back in with your linked account.",
        [this] { PerformLogoutAsync().Forget(); });
}

Task<> AccountLinkingService::PerformLogoutAsync() {
    if (isBusy) co_return;
    Busy busy(isBusy);
    try {
        if (auth.IsSignedIn()) {
            Log::Info("[AccountLinking] Backing up data before sign-out...");
            // Throwing here skips both the sign-out and the deletion below, so progress that did
            // not reach the cloud stays on the device.
            if (!co_await SaveAndBackup()) throw Error("The progress is not in the cloud");
        }
        co_await auth.SignOutAsync();
        Log::Info("[AccountLinking] Signed out. Wiping local data...");
        toasts.ShowText("Clearing local data...");
        // Comes after the sign-out, so that a sign-out that throws leaves the local data in place.
        co_await saves.DeleteCurrentProfile();
        Log::Info("[AccountLinking] Local data cleared. Reloading game...");
        toasts.ShowText("Reloading game...");
        signals.Fire(PlayerChangedSignal{});
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Error("[AccountLinking] Logout failed: {0}", error.what());
        toasts.ShowText("Sign out failed. Please try again.");
    }
}

// There are three outcomes. Uploaded with a linked provider needs only a toast; uploaded as a
// guest still brings a warning, because he could not sign in elsewhere to fetch the copy; not
// uploaded names the reason, by whether he is signed in.
Task<> AccountLinkingService::ForceSaveAsync() {
    if (isBusy) co_return;
    Busy busy(isBusy);
    try {
        const bool isUploaded = co_await SaveAndBackup();
        if (isUploaded && HasLinkedProviders())
            toasts.ShowText("Data saved and backed up!");
        else if (isUploaded)
            Tell("⚠ Data Saved (Not Secure)",
                 "Your data has been saved, but your account is <b>not linked</b> to any provider.\n\n"
                 "If you uninstall the game or switch devices, <color=red>your progress may be permanently "
                 "lost.</color>\n\nPlease link an account (Email, Google or Apple) to keep your data safe.");
        else
            Tell("⚠ Saved Locally Only",
                 Format("Your data has been saved on this device only.\n\n{0}\n\n<color=red>If you uninstall the game "
                        "or switch devices, your progress will be lost.</color>",
                        auth.IsSignedIn()
                            ? "The cloud could not be reached, so your data is <b>not backed up</b> yet."
                            : "You are not signed in, so your data is <b>not backed up</b> to the cloud."));
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Error("[AccountLinking] Force save failed: {0}", error.what());
        toasts.ShowText("Save failed. Please try again.");
    }
}

} // namespace Game
