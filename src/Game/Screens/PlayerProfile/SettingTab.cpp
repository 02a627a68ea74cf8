/*
 * Binds the settings tab to the game settings, the language list and the account service. A tap
 * changes the stored setting first and then redraws from it, so the view holds no state of its own
 * beyond whether the language list is open. Linking and unlinking finish later, when the tab may
 * be gone, so those paths hold a cancel token and test it before they touch the tab again.
 */
#include "Game/Screens/PlayerProfile/SettingTab.h"

#include "Engine/Render/Clipboard.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Kit/Utilities/ApplicationVersionService.h"

namespace Game {

void AccountBindingItemPresenter::BindData(const AccountBindingItemModel& model) {
    View->imgIcon->Sprite = model.providerDisplayName; // sprites are named after the providers
    // The model is captured by copy, because the parameter is a reference and the tap comes after
    // this call has returned.
    subscriptions += View->btnBind->OnClick.Subscribe([model] {
        if (model.OnClick) model.OnClick(model);
    });
    View->imgCheck->Owner().SetActive(model.IsBind);
    if (model.IsBind)
        Localize(View->txtStatus, DefaultTable, Texts::SettingAccountBindingLinked);
    else
        Localize(View->txtStatus, DefaultTable, Texts::SettingAccountBindingSign, model.providerDisplayName);
}

void SettingTabPresenter::OnViewReady() {
    // A button missing from the layout is skipped, so layouts may leave some out.
    auto on = [this](const Ref<Button>& button, std::function<void()> tapped) {
        if (button) subscriptions += button->OnClick.Subscribe(std::move(tapped));
    };
    // The handler outlives this method, so it takes its own copy of `change`. ShowSwitches runs
    // after the change and shows what was stored.
    auto toggle = [this, on](const Ref<Button>& button, std::function<void()> change) {
        on(button, [this, change] {
            change();
            ShowSwitches();
        });
    };
    // Sound and music take a number: a muted one becomes 1, an audible one 0.
    toggle(View->btnSound, [this] { settings.UpdateSoundValue(settings.IsMuteSound() ? 1 : 0); });
    toggle(View->btnMusic, [this] { settings.UpdateMusicValue(settings.IsMuteMusic() ? 1 : 0); });
    // The current mute state is also the new "on" value: muted gives true, which switches
    // vibration on.
    toggle(View->btnVibration, [this] { settings.UpdateVibrationValue(settings.IsMuteVibration()); });
    toggle(View->btnCameraShake, [this] { settings.UpdateCameraShakeValue(settings.IsMuteCameraShake()); });
    toggle(View->btnFloatingText, [this] { settings.UpdateFloatingTextValue(!settings.IsFloatingTextEnabled()); });
    on(View->btnShowDropDown, [this] { ShowDropDown(!isShow); });
    on(View->btnCopyUserId, [this] {
        CopyToClipboard(accounts.PlayerId());
        toasts.ShowText("account_id_copied");
    });
    on(View->btnForceSave, [this] { accounts.ForceSaveAsync().Forget(); });
    on(View->btnLogout, [this] { accounts.ShowLogoutConfirmation(); });
    View->txtGameVersion->Value = version.GetFullVersionText();
}

// Repeats the whole tab from the services and is safe to run again after a language change, since
// isShow keeps the list open or closed as it was.
void SettingTabPresenter::BindData() {
    ShowSwitches();
    ShowDropDown(isShow);
    ShowLanguages();
    ShowAccount();
    Localize(View->txtUserId, DefaultTable, "account_id", accounts.PlayerId());
}

void SettingTabPresenter::ShowSwitches() const {
    auto show = [this](Image& picture, bool isOn) { picture.Sprite = isOn ? View->spOn : View->spOff; };
    show(*View->imgSound, !settings.IsMuteSound());
    show(*View->imgMusic, !settings.IsMuteMusic());
    show(*View->imgVibration, !settings.IsMuteVibration());
    show(*View->imgCameraShake, !settings.IsMuteCameraShake());
    // This setting is stored as enabled, not as muted, hence no negation here.
    show(*View->imgFloatingText, settings.IsFloatingTextEnabled());
}

void SettingTabPresenter::ShowDropDown(bool show) {
    isShow = show;
    View->dropDownBg->SetActive(show);
}

// Closes the list in either case; the result tells the caller whether there was anything to close.
bool SettingTabPresenter::CloseLanguages() {
    const bool wasOpen = isShow;
    ShowDropDown(false);
    return wasOpen;
}

void SettingTabPresenter::ShowLanguages() {
    // Order matters: the language is changed first, so that the rebuilt list marks the new one as
    // selected and shows its name, and then the list is closed.
    auto choose = [this](const SettingLanguageItemModel& chosen) {
        settings.ChangeLanguage(chosen.LanguageInfo);
        ShowLanguages();
        ShowDropDown(false);
    };
    std::vector<SettingLanguageItemModel> languages;
    for (const LanguageInfo& language : localization.GetAvailableLanguages()) {
        const bool isSelected = language.LanguageCode == settings.Language();
        if (isSelected) View->txtCurrentLanguage->Value = language.DisplayName;
        languages.push_back({isSelected, choose, language});
    }
    View->settingLanguageAdapter->InitItemAdapter(std::move(languages));
}

void SettingTabPresenter::ShowAccount() {
    View->accountBindingAdapter->InitItemAdapter(
        accounts.BuildAccountBindingModels([this](const AccountBindingItemModel& account) { OnBindAccount(account); }));
    const bool isLinked = accounts.HasLinkedProviders();
    if (View->btnLogout) View->btnLogout->Owner().SetActive(isLinked);
    if (!View->txtAnonymousWarning) return;
    // The warning stays for a linked account that is kept locally. Not linked: shown with
    // "account_not_linked"; linked and local: shown with "account_saved_here_title"; linked and
    // not local: hidden.
    View->txtAnonymousWarning->Owner().SetActive(!isLinked || accounts.IsLocal());
    Localize(View->txtAnonymousWarning, DefaultTable, isLinked ? "account_saved_here_title" : "account_not_linked");
}

void SettingTabPresenter::OnBindAccount(const AccountBindingItemModel& account) {
    // A linked provider leads to a confirmation before unlinking, an unlinked one starts the
    // sign-in directly. The token is captured by value, so the callback can test it without
    // reading this tab.
    if (account.IsBind)
        accounts.ShowUnlinkConfirmation(account.Type, [this, page = lifetime.Token()] {
            if (!page.IsCancelled() && View) ShowAccount();
        });
    else
        LinkAccount(account.Type).Forget();
}

Task<> SettingTabPresenter::LinkAccount(AuthProvider provider) {
    // Signing in can take minutes: the page may be gone by then.
    const CancelToken page = lifetime.Token();
    // These locals refer to the services themselves, so the code after co_await can use them
    // without going through `this`.
    AccountLinkingService& service = accounts;
    ToastMessageService& messages = toasts;
    const LinkResult result = co_await service.LinkAccountAsync(provider);
    // Shown even if the page is gone, since it needs the service alone.
    if (result == LinkResult::AlreadyLinked) service.ShowAlreadyLinkedConfirmation(provider);
    if (result != LinkResult::Success) co_return;
    // The token is tested first because View is a member: once the page is cancelled, the tab must
    // not be read at all.
    if (!page.IsCancelled() && View) ShowAccount();
    messages.ShowText(service.IsLocal() ? "account_linked_here" : "account_linked");
}

} // namespace Game
