/*
 * Declares the settings tab, with a list of sign-in providers and a list of languages inside it.
 * Each provider cell gets its state and its tap callback from a model, so the cell knows nothing
 * of the account service; the callback leads back to the tab presenter, which links or unlinks and
 * then rebuilds the list. The switches work without models: the presenter writes their sprites
 * directly.
 */
#pragma once
// Settings tab: sound, vibration, language, linked accounts.

#include "Game/Rules/Settings/SettingPopup.h"
#include "Game/Screens/PlayerProfile/AccountLinkingService.h"

namespace Game {

// Cell of a sign-in provider.
class AccountBindingItemView final : public TViewMono {
public:
    // One button for both directions: the tap links or unlinks according to the model's IsBind.
    Ref<Button> btnBind;
    Ref<Image> imgCheck, imgIcon;
    Ref<Text> txtStatus;
    REFLECT(AccountBindingItemView, btnBind, imgCheck, imgIcon, txtStatus)
};
class AccountBindingItemPresenter final : public BaseUIItemPresenter<AccountBindingItemView, AccountBindingItemModel> {
public:
    void BindData(const AccountBindingItemModel& model) override;
};
// Adds nothing to the base, but gives the combination of model, view and presenter a name that can
// be registered as a component.
class AccountBindingAdapter final
    : public BasicListAdapter<AccountBindingItemModel, AccountBindingItemView, AccountBindingItemPresenter> {};

class SettingTabView final : public TViewMono {
public:
    Ref<Text> txtGameVersion;
    Name spOn = "switch_on", spOff = "switch_off"; // switch sprites
    Ref<Image> imgSound, imgMusic, imgVibration, imgCameraShake, imgFloatingText;
    Ref<Button> btnSound, btnMusic, btnVibration, btnCameraShake, btnFloatingText;
    Ref<Button> btnShowDropDown;
    Ref<Object> dropDownBg;
    Ref<SettingLanguageAdapter> settingLanguageAdapter;
    Ref<Text> txtCurrentLanguage;
    Ref<Game::AccountBindingAdapter> accountBindingAdapter;
    // The warning text may be absent from the layout; the user id text is required.
    Ref<Text> txtUserId, txtAnonymousWarning;
    Ref<Button> btnCopyUserId, btnForceSave, btnLogout;
    REFLECT(SettingTabView, txtGameVersion, spOn, spOff, imgSound, imgMusic, imgVibration, imgCameraShake,
            imgFloatingText, btnSound, btnMusic, btnVibration, btnCameraShake, btnFloatingText, btnShowDropDown,
            dropDownBg, settingLanguageAdapter, txtCurrentLanguage, accountBindingAdapter, txtUserId,
            txtAnonymousWarning, btnCopyUserId, btnForceSave, btnLogout)
};

class SettingTabPresenter final : public BaseUIItemPresenter<SettingTabView> {
public:
    SettingTabPresenter(ApplicationVersionService& version, LocalizationService& localization,
                        GameSettingManager& settings, AccountLinkingService& accounts, ToastMessageService& toasts)
        : version(version), localization(localization), settings(settings), accounts(accounts), toasts(toasts) {}
    void BindData() override;
    // Closes the language list and returns true if it was open.
    bool CloseLanguages(); // false: the list is not open

private:
    void OnViewReady() override;
    void ShowSwitches() const;
    void ShowDropDown(bool show);
    void ShowLanguages();
    void ShowAccount();
    void OnBindAccount(const AccountBindingItemModel& account);
    // Returns at once to the caller and finishes when the sign-in does, so it must not rely on the
    // tab after its wait.
    Task<> LinkAccount(AuthProvider provider);

    ApplicationVersionService& version;
    LocalizationService& localization;
    GameSettingManager& settings;
    AccountLinkingService& accounts;
    ToastMessageService& toasts;
    // Kept across BindData, which applies it to the view again.
    bool isShow = false; // the language list is open
    // Source of the tokens that tell late callbacks whether the tab is still there.
    CancelSource lifetime;
};

} // namespace Game
