#pragma once
// The player's account, as he manages it himself: he links it to an identity that he has elsewhere, goes over to the player
// who has that identity already, saves, and signs out.
//
// What it must do: progress on this device is only given up when the cloud is known to have it, or when the player was told
//   that it will be lost and agreed.
// How it goes: what is here is saved and uploaded; only when that has succeeded, the account changes; then the other
//   player's copy comes, or a clean start, and PlayerChangedSignal begins the game anew.

#include "Game/Rules/UserData/UserProfile.h"
#include "Kit/Auth/AuthService.h"

namespace Engine {
class IIdentities;
class SignalBus;
} // namespace Engine

namespace Kit {
class IBackupService;
class IHandleLocalDataServices;
class ScreenManager;
} // namespace Kit

namespace Game {

class ToastMessageService;
class UserDataManager;

struct PlayerChangedSignal {}; // nothing that was loaded is true any more

// A way to sign in, in the list of the settings.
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
                          IHandleLocalDataServices& saves, UserDataManager& user, ScreenManager& screens,
                          ToastMessageService& toasts, SignalBus& signals)
        : auth(auth), identities(identities), backups(backups), saves(saves), user(user), screens(screens),
          toasts(toasts), signals(signals) {}

    bool IsSignedIn() const { return auth.IsSignedIn(); }
    bool HasLinkedProviders() const { return auth.IsSignedIn() && !auth.IsAnonymous(); }
    std::string PlayerId() const { return auth.IsSignedIn() ? auth.PlayerId() : "Offline"; }

    // Also notes in the profile what is linked.
    std::vector<AccountBindingItemModel>
    BuildAccountBindingModels(const std::function<void(const AccountBindingItemModel&)>& onClick);

    // The player is told what goes wrong. A second wish is ignored while one is carried out.
    Task<LinkResult> LinkAccountAsync(AuthProvider provider);
    void ShowAlreadyLinkedConfirmation(AuthProvider provider); // after a link that has ended so
    void ShowUnlinkConfirmation(AuthProvider provider, std::function<void()> onComplete);
    void ShowLogoutConfirmation();
    Task<> ForceSaveAsync();

private:
    Task<std::optional<AuthCredential>> GetProviderCredentialAsync(AuthProvider provider);
    Task<bool> SaveAndBackup(); // true: the cloud has all that is here
    Task<> SwitchToLinkedAccountAsync(AuthProvider provider);
    Task<AuthResult> SignInForSwitch(AuthProvider provider);
    Task<> PerformUnlinkAsync(AuthProvider provider, std::function<void()> onComplete);
    Task<> PerformLogoutAsync();

    bool IsProviderLinked(AuthProvider provider) const;
    void UpdateLocalAccountData(AuthProvider provider, bool isBound);
    void ClearPendingCredential(AuthProvider provider);
    // A text with its title; the part is its {0}.
    void Tell(const std::string& text, std::string_view part = "");
    void Ask(const std::string& text, std::function<void()> ok, std::function<void()> cancel = {},
             std::string_view part = "");

    IAuthService& auth;
    IIdentities& identities;
    IBackupService& backups;
    IHandleLocalDataServices& saves;
    UserDataManager& user;
    ScreenManager& screens;
    ToastMessageService& toasts;
    SignalBus& signals;
    std::optional<AuthCredential> pendingCredential; // leads to another player
    bool isBusy = false;
    CancelSource lifetime;
};

} // namespace Game
