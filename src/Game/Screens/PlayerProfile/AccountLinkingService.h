#pragma once
// Account linking: links the player's account to an external identity, switches to the account of that identity, signs
// out.
//
// Requirement: progress on this device is given up only when the cloud has it, or when the player was told that it will
// be lost and agreed.
// Steps: save and upload; only if that succeeds, change the account; then restore its backup or start empty, and fire
// PlayerChangedSignal, which reloads the game.

#include "Game/Rules/UserData/UserProfile.h"
#include "Kit/Auth/AuthService.h"

namespace Engine {
class IIdentities;
class SignalBus;
} // namespace Engine

namespace Foundation {
class WalletManager;
}

namespace Kit {
class IBackupService;
class IHandleLocalDataServices;
class ScreenManager;
} // namespace Kit

namespace Game {

class InventoryManager;
class ToastMessageService;
class UILoadingOverlayService;
class UserDataManager;

struct PlayerChangedSignal {}; // all loaded data is obsolete: reload the game

// A sign-in provider in the settings.
struct AccountBindingItemModel {
    AuthProvider Type = AuthProvider::Anonymous;
    std::string providerDisplayName;
    bool IsBind = false;
    std::function<void(const AccountBindingItemModel&)> OnClick;
};

class AccountLinkingService {
public:
    static inline bool IsUnlinkAccountEnabled = false;

    AccountLinkingService(IAuthService& auth, IIdentities& identities, IBackupService& backups,
                          IHandleLocalDataServices& saves, UserDataManager& user, InventoryManager& inventory,
                          const WalletManager& wallet, ScreenManager& screens, ToastMessageService& toasts,
                          UILoadingOverlayService& overlay, SignalBus& signals)
        : auth(auth), identities(identities), backups(backups), saves(saves), user(user), inventory(inventory),
          wallet(wallet), screens(screens), toasts(toasts), overlay(overlay), signals(signals) {}

    bool IsSignedIn() const { return auth.IsSignedIn(); }
    bool HasLinkedProviders() const { return auth.IsSignedIn() && !auth.IsAnonymous(); }
    bool IsLocal() const; // no real sign-in service: identities are stored on this device
    std::string PlayerId() const { return auth.IsSignedIn() ? auth.PlayerId() : "Offline"; }

    // Also updates the linked providers in the profile.
    std::vector<AccountBindingItemModel>
    BuildAccountBindingModels(const std::function<void(const AccountBindingItemModel&)>& onClick);

    // Errors are shown to the player. Returns at once while another operation is running. Sign-in pages can be left
    // without an answer, so waiting for one blocks nothing: the next operation abandons it.
    Task<LinkResult> LinkAccountAsync(AuthProvider provider);
    void ShowAlreadyLinkedConfirmation(AuthProvider provider); // call it when linking returned AlreadyLinked
    void ShowUnlinkConfirmation(AuthProvider provider, std::function<void()> onComplete);
    void ShowLogoutConfirmation();
    Task<> ForceSaveAsync();

private:
    class InputBlock;

    // Leaves the open sign-in page, which ends a switch that waits for it. False while another operation is running.
    bool TryBegin();
    Task<std::optional<AuthCredential>> GetProviderCredentialAsync(AuthProvider provider);
    bool HasProgress() const;   // false: a new player, who would lose nothing
    Task<bool> SaveAndBackup(); // true: the cloud has the current progress
    Task<> SwitchToLinkedAccountAsync(AuthProvider provider);
    Task<AuthResult> SignInForSwitch(AuthProvider provider, InputBlock& block);
    Task<> PerformUnlinkAsync(AuthProvider provider, std::function<void()> onComplete);
    Task<> PerformLogoutAsync();

    bool IsProviderLinked(AuthProvider provider) const;
    void UpdateLocalAccountData(AuthProvider provider, bool isBound);
    void ClearPendingCredential(AuthProvider provider);
    // Notification with the texts `text` + "_title" and `text`; `part` is the {0} of the latter.
    void Tell(const std::string& text, std::string_view part = "");
    void Ask(const std::string& text, std::function<void()> ok, std::function<void()> cancel = {},
             std::string_view part = "");

    IAuthService& auth;
    IIdentities& identities;
    IBackupService& backups;
    IHandleLocalDataServices& saves;
    UserDataManager& user;
    InventoryManager& inventory;
    const WalletManager& wallet;
    ScreenManager& screens;
    ToastMessageService& toasts;
    UILoadingOverlayService& overlay;
    SignalBus& signals;
    std::optional<AuthCredential> pendingCredential; // belongs to another account
    bool isBusy = false;                             // an operation is running
    bool isSwitchWaiting = false;                    // a switch waits for the sign-in page
    CancelSource signingIn;                          // the open sign-in page
};

} // namespace Game
