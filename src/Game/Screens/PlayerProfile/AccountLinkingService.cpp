/*
 * Runs the account operations: link a provider, switch to the account of an identity, unlink, save
 * and sign out. Linking, switching, saving and signing out enter through TryBegin and hold isBusy
 * while they change anything, so they exclude each other. When a link fails because the identity
 * belongs to another player, its credential stays in pendingCredential, and a confirmed switch
 * tries it before it opens a sign-in page again. Switch and sign-out use SaveAndBackup as a gate
 * before they touch the account, hold an InputBlock meanwhile, and fire PlayerChangedSignal on
 * success.
 */
#include "Game/Screens/PlayerProfile/AccountLinkingService.h"

#include "Engine/Async/Timeout.h"
#include "Engine/Async/Timers.h"
#include "Engine/Base/Log.h"
#include "Engine/Services/Identities.h"
#include "Engine/UI/EventSystem.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/Widgets/LoadingOverlay.h"
#include "Kit/Backup/BackupService.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

namespace {

constexpr double LongestSignIn = 300; // seconds, then the sign-in counts as abandoned

std::string GetProviderDisplayName(AuthProvider provider) {
    switch (provider) {
    case AuthProvider::GooglePlayGames: return "Google Play";
    case AuthProvider::EnginePlayerAccount: return "Email";
    case AuthProvider::AppleGameCenter: return "Game Center";
    // Providers without a case above, such as Apple, appear under their enum text.
    default: return EnumText(provider);
    }
}

// Holds a flag at true for one scope, so that a return, an exception or a cancelled coroutine all
// reset it. The destructor writes false rather than the earlier value, so a second guard on the
// same flag would clear it too early: check the flag before creating one. A copy would do the
// same, hence no copying.
struct Busy {
    explicit Busy(bool& flag) : flag(flag) { flag = true; }
    ~Busy() { flag = false; }
    Busy(const Busy&) = delete;
    bool& flag;
};

} // namespace

// Blocks all input while the progress is uploaded and replaced: what the player earned meanwhile would be lost. Only the
// popups of the backup can be tapped.
class AccountLinkingService::InputBlock {
public:
    // Starts blocked. The backup may ask the player something while the block is held; without
    // these subscriptions its popup could not be answered and the operation would wait forever.
    InputBlock(UILoadingOverlayService& overlay, SignalBus& signals) : overlay(overlay) {
        Begin();
        popups += signals.Subscribe<BackupConflictSignal>([this](const auto& signal) { WaitFor(signal.Resolution); });
        popups += signals.Subscribe<BackupNeedsUpdateSignal>([this](const auto& signal) { WaitFor(signal.Seen); });
    }
    ~InputBlock() { End(); }
    InputBlock(const InputBlock&) = delete;

    void Begin() {
        // isBlocked makes Begin and End repeatable: each Show is paired with one Hide, even when
        // SignInForSwitch has already lifted the block and the destructor calls End again.
        if (std::exchange(isBlocked, true)) return;
        overlay.Show();
        keys = EventSystem::Current().Lock();
    }
    void End() {
        if (!std::exchange(isBlocked, false)) return;
        overlay.Hide();
        keys.End();
    }

private:
    // Lifts the block until the popup is answered, then restores it. The answer is polled once per
    // frame, and the callback returns false as soon as it has called Begin. The completion source
    // is captured by value because the signal is only passed by reference and may be gone by the
    // next frame.
    template<class T> void WaitFor(const CompletionSource<T>& tap) {
        End();
        answer = Timer::EveryFrame([this, tap] {
            if (tap.IsDone()) Begin();
            return !tap.IsDone();
        });
    }

    UILoadingOverlayService& overlay;
    bool isBlocked = false;
    Subscription keys, answer;
    Subscriptions popups;
};

void AccountLinkingService::Tell(const std::string& text, std::string_view part) {
    NotificationPopupModel model{Localized(Format("{0}_title", text)), Localized(text, part)};
    screens.OpenScreen<NotificationPopupPresenter>(std::move(model)).Forget();
}

// Returns before the player has answered. The choice arrives through one of the callbacks, so
// whatever depends on it belongs there and not after the call.
void AccountLinkingService::Ask(const std::string& text, std::function<void()> ok, std::function<void()> cancel,
                                std::string_view part) {
    NotificationPopupModel model{Localized(Format("{0}_title", text)), Localized(text, part), NotificationType::Option};
    model.OkAction = std::move(ok);
    model.CancelAction = std::move(cancel);
    screens.OpenScreen<NotificationPopupPresenter>(std::move(model)).Forget();
}

// ---- Linked providers

bool AccountLinkingService::IsLocal() const { return dynamic_cast<const StandIn*>(&identities) != nullptr; }

// Signed out counts as not linked, whatever providers were linked before.
bool AccountLinkingService::IsProviderLinked(AuthProvider provider) const {
    return auth.IsSignedIn() && Contains(auth.LinkedProviders(), provider);
}

void AccountLinkingService::UpdateLocalAccountData(AuthProvider provider, bool isBound) {
    AccountData account;
    // Starts from the stored record so that its other fields survive; only the type and the bound
    // flag are overwritten.
    if (const AccountData* known = user.TryGetAccountData(provider)) account = *known;
    account.BindType = provider;
    account.IsBind = isBound;
    user.WriteAccountData(provider, account);
}

// Writes the current link state of each listed provider to the profile while building the models,
// so calling it has a side effect beyond the returned list.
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
    // A credential kept for another provider stays untouched.
    if (pendingCredential && pendingCredential->Provider == provider) pendingCredential.reset();
}

// ---- Linking

Task<std::optional<AuthCredential>> AccountLinkingService::GetProviderCredentialAsync(AuthProvider provider) {
    const std::string name = EnumText(provider);
    if (provider == AuthProvider::Apple || provider == AuthProvider::AppleGameCenter) {
        toasts.ShowText(provider == AuthProvider::Apple ? Texts::ToastMesComingSoon : "account_no_game_center");
        co_return std::nullopt;
    }
    if (provider == AuthProvider::Anonymous) {
        Log::Warning("[AccountLinking] Unsupported provider: {0}", name);
        co_return std::nullopt;
    }
    const bool isPlayGames = provider == AuthProvider::GooglePlayGames;
    if (!identities.IsAvailable(name)) {
        Log::Error("[AccountLinking] {0} is not installed.", name);
        toasts.ShowText(isPlayGames ? "account_no_play_games" : "account_no_sign_in");
        co_return std::nullopt;
    }
    std::string token;
    try {
        // The token of signingIn lets TryBegin end this wait from another operation. Cancelled
        // must pass through to unwind the caller; any other error is logged and leaves the token
        // empty, which is handled below like a sign-in without a result.
        token = co_await WithTimeout(identities.SignIn(name), LongestSignIn, signingIn.Token());
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Failure(error, "[AccountLinking] {0} sign-in failed: {1}", name);
    }
    if (token.empty()) {
        if (isPlayGames) toasts.ShowText("account_play_games_failed");
        co_return std::nullopt;
    }
    co_return AuthCredential::FromToken(provider, token);
}

bool AccountLinkingService::TryBegin() {
    // Read before signingIn is replaced: ending the sign-in can unwind the waiting switch, whose
    // guard then resets isSwitchWaiting, and the player would not be told that the switch was
    // dropped.
    const bool endsSwitch = isSwitchWaiting;
    signingIn = {};
    if (endsSwitch) toasts.ShowText("account_switch_error");
    // Tested last for the same reason: a switch that has just been unwound no longer holds isBusy,
    // so the new operation may start. One that is past its sign-in page still holds it and wins.
    return !isBusy;
}

Task<LinkResult> AccountLinkingService::LinkAccountAsync(AuthProvider provider) {
    if (!TryBegin()) co_return LinkResult::Failed;
    ClearPendingCredential(provider);
    const std::string name = EnumText(provider);
    try {
        const std::optional<AuthCredential> credential = co_await GetProviderCredentialAsync(provider);
        // isBusy is not held while the sign-in page is open, so it is tested again here: another
        // operation may have started in the meantime.
        if (!credential || isBusy) co_return LinkResult::Failed; // the provider has shown an error
        Busy busy(isBusy);
        if (!auth.IsSignedIn()) co_await auth.SignInAnonymouslyAsync(); // a switch has failed
        const LinkResult result = co_await auth.LinkAccountAsync(*credential);
        if (result == LinkResult::Success) {
            Log::Info("[AccountLinking] Account linked with {0}", name);
            UpdateLocalAccountData(provider, true);
            // Not awaited: the caller gets Success before the upload has finished.
            backups.BackupCurrentProfileAsync().Forget();
        } else if (result == LinkResult::AlreadyLinked) {
            Log::Warning("[AccountLinking] {0} already linked to another player", name);
            // Kept for SignInForSwitch, in case the player agrees to switch to that account.
            pendingCredential = credential;
        } else {
            Log::Warning("[AccountLinking] Failed to link with {0}", name);
            Tell("account_link_failed");
        }
        co_return result;
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Failure(error, "[AccountLinking] Link error: {0}");
        Tell("account_error", error.what());
    }
    co_return LinkResult::Failed;
}

// ---- Switching to the linked account

void AccountLinkingService::ShowAlreadyLinkedConfirmation(AuthProvider provider) {
    // Both callbacks decide the fate of the pending credential: going on uses it, staying drops
    // it. The text depends on what is at stake: a linked account, a guest's progress, or nothing.
    auto go = [this, provider] { SwitchToLinkedAccountAsync(provider).Forget(); };
    auto stay = [this, provider] { ClearPendingCredential(provider); };
    if (!auth.IsAnonymous())
        Ask("account_switch", go, stay);
    else if (HasProgress())
        Ask("account_switch_guest", go, stay);
    else
        Ask("account_switch_new", go, stay);
}

bool AccountLinkingService::HasProgress() const {
    // One sign of play is enough: a level above 1, some experience, an item that was not a start
    // item, or a currency above its default. With a default of 100, a balance of 100 or 40 does
    // not count, but 101 does. A currency without static data has the default 0.
    return user.PlayerLevelValue() > 1 || user.GetCurrentExp() > 0 ||
           std::ranges::any_of(inventory.GetStorageItems(),
                               [](const auto& item) { return item.second->FromSource != "StartItem"; }) ||
           std::ranges::any_of(wallet.GetAllBalances(), [](const auto& balance) {
               const Currency& currency = *balance.second;
               return currency.Get() > (currency.StaticData ? currency.StaticData->DefaultValue : 0);
           });
}

Task<AuthResult> AccountLinkingService::SignInForSwitch(AuthProvider provider, InputBlock& block) {
    // The credential from the failed link comes first. If it is refused, for instance because it
    // has expired, the player signs in once more below.
    if (pendingCredential && pendingCredential->Provider == provider) {
        AuthResult result = co_await auth.SignInWithProviderAsync(*pendingCredential);
        if (result.IsSuccess) co_return result;
        Log::Warning("[AccountLinking] Sign-in with cached {0} credential failed: {1}. Requesting a fresh credential.",
                     EnumText(provider), result.ErrorMessage);
    }
    std::optional<AuthCredential> fresh;
    {
        block.End(); // the player may leave the sign-in page without an answer
        // Marks the wait for TryBegin, which may end it although isBusy is held by the switch. The
        // braces limit the mark to the wait itself: afterwards the account is being changed and
        // the switch must not be reported as dropped.
        Busy waiting(isSwitchWaiting);
        fresh = co_await GetProviderCredentialAsync(provider);
    }
    // Blocks again before the result is looked at, since signing in and restoring must not overlap
    // with play.
    block.Begin();
    if (!fresh) co_return AuthResult::Failure("Provider credential is unavailable.");
    co_return co_await auth.SignInWithProviderAsync(*fresh);
}

Task<> AccountLinkingService::SwitchToLinkedAccountAsync(AuthProvider provider) {
    // Everything up to the sign-out can fail without consequences: the old account stays signed in
    // and the local progress stays as it is. Later failures leave the player signed out, and the
    // next link then starts with an anonymous sign-in.
    if (!TryBegin()) co_return;
    Busy busy(isBusy);
    InputBlock block(overlay, signals);
    try {
        if (HasLinkedProviders()) { // a guest has agreed to lose his progress
            toasts.ShowText("account_saving");
            Log::Info("[AccountLinking] Backing up current data before account switch...");
            // Must come before SignOutAsync, while the old account is still signed in to receive
            // the upload.
            const bool isSafe = co_await SaveAndBackup();
            if (!isSafe) throw Error("The current progress is not in the cloud");
        }
        toasts.ShowText("account_switching");
        co_await auth.SignOutAsync();
        const AuthResult result = co_await SignInForSwitch(provider, block);
        if (result.IsSuccess) {
            Log::Info("[AccountLinking] Switched to linked account. PlayerId: {0}", result.PlayerId);
            toasts.ShowText("account_restoring");
            const bool hasCopy = co_await backups.RestoreProfileAsync("default");
            // Without this the new account would go on with the progress of the previous one.
            if (!hasCopy) co_await saves.DeleteCurrentProfile(); // start empty
            toasts.ShowText("account_reloading");
            signals.Fire(PlayerChangedSignal{});
        } else {
            Log::Warning("[AccountLinking] Switch failed: {0}", result.ErrorMessage);
            Tell("account_switch_failed");
        }
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Failure(error, "[AccountLinking] Switch error: {0}");
        toasts.ShowText("account_switch_error");
    }
    ClearPendingCredential(provider);
}

// ---- Unlinking

void AccountLinkingService::ShowUnlinkConfirmation(AuthProvider provider, std::function<void()> onComplete) {
    if (!IsUnlinkAccountEnabled) return toasts.ShowText("account_no_unlink");
    auto go = [this, provider, onComplete] { PerformUnlinkAsync(provider, onComplete).Forget(); };
    // With two linked providers, removing one leaves another way into the account. Removing the
    // last one gets its own warning.
    if (auth.LinkedProviders().size() > 1)
        Ask("account_unlink", go, {}, GetProviderDisplayName(provider));
    else
        Ask("account_unlink_last", go);
}

Task<> AccountLinkingService::PerformUnlinkAsync(AuthProvider provider, std::function<void()> onComplete) {
    co_await auth.UnlinkAccountAsync(provider);
    // Success is judged by asking for the linked providers again, not by a result of the call. The
    // profile is updated only after that, and before onComplete, so the callback finds the new
    // state.
    if (IsProviderLinked(provider)) co_return toasts.ShowText("account_unlink_failed");
    UpdateLocalAccountData(provider, false);
    Log::Info("[AccountLinking] Unlinked {0}. Local data preserved.", EnumText(provider));
    if (onComplete) onComplete();
    toasts.ShowText("account_unlinked", GetProviderDisplayName(provider));
}

// ---- Saving and signing out

Task<bool> AccountLinkingService::SaveAndBackup() {
    co_await saves.SaveCurrentProfile();
    // The version before the upload is the yardstick: 4 before and 5 after means that this save
    // arrived, 4 again means that it did not. Without a profile it counts as 0.
    const ProfileMetadata* profile = saves.GetCurrentProfileMetadata();
    const int version = profile ? profile->BackupVersion : 0;
    bool isReplaced = false; // the player chose another device's progress, and the game reloads with it
    // The handler writes to a local variable by reference. Being declared later, the subscription
    // is destroyed first, so it cannot outlive that variable.
    Subscription recovery = backups.OnRecoveryCompleted.Subscribe(
        [&isReplaced](const RecoveryResult& result) { isReplaced |= result.HasNewData; });
    co_await backups.BackupCurrentProfileAsync();
    // Fetched again because the backup may have changed or replaced the metadata.
    profile = saves.GetCurrentProfileMetadata();
    co_return profile && !isReplaced && backups.Status() == BackupStatus::Idle && profile->BackupVersion > version;
}

void AccountLinkingService::ShowLogoutConfirmation() {
    Ask(IsLocal() ? "account_sign_out_here" : "account_sign_out", [this] { PerformLogoutAsync().Forget(); });
}

Task<> AccountLinkingService::PerformLogoutAsync() {
    if (!TryBegin()) co_return toasts.ShowText("account_saving");
    Busy busy(isBusy);
    InputBlock block(overlay, signals);
    try {
        if (auth.IsSignedIn()) {
            Log::Info("[AccountLinking] Backing up data before sign-out...");
            // A failed upload throws before the sign-out, so the player keeps both the account and
            // the local progress.
            const bool isSafe = co_await SaveAndBackup();
            if (!isSafe) throw Error("The progress is not in the cloud");
        }
        co_await auth.SignOutAsync();
        Log::Info("[AccountLinking] Signed out. Wiping local data...");
        toasts.ShowText("account_clearing");
        // Deleted only after the sign-out has succeeded; an exception there skips the deletion.
        co_await saves.DeleteCurrentProfile();
        Log::Info("[AccountLinking] Local data cleared. Reloading game...");
        toasts.ShowText("account_reloading");
        signals.Fire(PlayerChangedSignal{});
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Failure(error, "[AccountLinking] Logout failed: {0}");
        toasts.ShowText("account_sign_out_failed");
    }
}

// Takes no InputBlock, unlike switch and sign-out, because it neither changes the account nor
// deletes progress, so play can go on.
Task<> AccountLinkingService::ForceSaveAsync() {
    if (!TryBegin()) co_return;
    Busy busy(isBusy);
    try {
        const bool isUploaded = co_await SaveAndBackup();
        // An upload for a guest gets a popup instead of a toast. When the upload is not confirmed,
        // the popup's text includes a reason that depends on whether the player is signed in.
        if (isUploaded && HasLinkedProviders())
            toasts.ShowText(IsLocal() ? "account_linked_here" : "account_saved");
        else if (isUploaded)
            Tell("account_saved_guest");
        else
            Tell("account_saved_here", Localized(auth.IsSignedIn() ? "account_no_cloud" : "account_no_backup"));
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Failure(error, "[AccountLinking] Force save failed: {0}");
        toasts.ShowText("account_save_failed");
    }
}

} // namespace Game
