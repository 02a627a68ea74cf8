/*
 * Connects the buttons of the settings popup with the stored settings. OnViewReady subscribes the
 * buttons, and BindData brings the view into its starting state. Click handlers change a setting
 * first and then redraw from the settings, so the popup keeps no copy of them; only the state of
 * the drop-down is its own. A click on a language runs from the list item through the callback in
 * its model back to OnSettingItemClick.
 */
#include "Game/Rules/Settings/SettingPopup.h"

#include "Game/Rules/Settings/VibrateServices.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/Utilities/ApplicationVersionService.h"

namespace Game {

void SettingPopupItemPresenter::BindData(const SettingLanguageItemModel& model) {
    View->highlightObj->SetActive(model.IsSelected);
    View->txtLanguage->Value = model.LanguageInfo.DisplayName;
    // The model is captured by value because the click comes long after the reference has ended.
    subscriptions += View->btnClick->OnClick.Subscribe([model] {
        if (model.OnClick) model.OnClick(model);
    });
}

void SettingPopupPresenter::OnViewReady() {
    subscriptions += View->btnSound->OnClick.Subscribe([this] { OnSoundClick(); });
    subscriptions += View->btnMusic->OnClick.Subscribe([this] { OnMusicClick(); });
    subscriptions += View->btnVibration->OnClick.Subscribe([this] { OnVibrationClick(); });
    subscriptions += View->btnAccount->OnClick.Subscribe([this] { SetTab(true); });
    subscriptions += View->btnSetting->OnClick.Subscribe([this] { SetTab(false); });
    subscriptions += View->btnShowDropDown->OnClick.Subscribe([this] { ShowDropDown(!isShow); });
    View->txtGameVersion->Value = version.GetFullVersionText();
}

Task<> SettingPopupPresenter::BindData() {
    ShowSwitches();
    SetTab(false);
    InitLanguage();
    // Also resets isShow, which may be left over from the last time the popup was used.
    ShowDropDown(false);
    SetCurrentLanguageText();
    return {};
}

void SettingPopupPresenter::OnSoundClick() {
    // Switches between 0 and full volume: 0.4 becomes 0, and the next click gives 1, not 0.4.
    settings.UpdateSoundValue(settings.IsMuteSound() ? 1 : 0);
    ShowSwitches();
}

void SettingPopupPresenter::OnMusicClick() {
    settings.UpdateMusicValue(settings.IsMuteMusic() ? 1 : 0);
    ShowSwitches();
}

void SettingPopupPresenter::OnVibrationClick() {
    // "Is muted" is just the new "on" value: a muted vibration turns on, an active one off.
    settings.UpdateVibrationValue(settings.IsMuteVibration());
    vibration.PlayPresetType(IFeatureVibrationPresetType::MediumImpact); // so that the player feels the change
    ShowSwitches();
}

void SettingPopupPresenter::ShowSwitches() const {
    View->imgSound->Sprite = settings.IsMuteSound() ? View->spOff : View->spOn;
    View->imgMusic->Sprite = settings.IsMuteMusic() ? View->spOff : View->spOn;
    View->imgVibration->Sprite = settings.IsMuteVibration() ? View->spOff : View->spOn;
}

void SettingPopupPresenter::SetTab(bool account) const {
    View->accountObj->SetActive(account);
    View->settingObj->SetActive(!account);
    // Without an auth service, signed out or signed in anonymously, the player counts as a guest.
    const bool isLinked = auth && auth->IsSignedIn() && !auth->IsAnonymous();
    Localize(View->txtAccount, DefaultTable, isLinked ? "setting_account_linked" : "setting_account_guest");
    // As the first child the marker is drawn before its siblings, so it lies behind the tab's
    // label. The two markers swap tabs on each change.
    auto layBehind = [](Object& marker, Button& tab) {
        marker.SetParent(&tab.Owner());
        marker.SetAsFirst();
    };
    layBehind(*View->objTabOn, account ? *View->btnAccount : *View->btnSetting);
    layBehind(*View->objTabOff, account ? *View->btnSetting : *View->btnAccount);
}

void SettingPopupPresenter::ShowDropDown(bool show) {
    isShow = show;
    View->dropDownBg->SetActive(show);
}

bool SettingPopupPresenter::ClosePanel() {
    // Read before closing, which clears it. The result tells the caller whether there was an open
    // list to close.
    const bool wasOpen = isShow;
    ShowDropDown(false);
    return wasOpen;
}

void SettingPopupPresenter::InitLanguage() {
    std::vector<SettingLanguageItemModel> languages;
    for (const LanguageInfo& language : localization.GetAvailableLanguages()) {
        // The selection is fixed when the list is built, so a change of language needs a new list.
        languages.push_back({language.LanguageCode == settings.Language(),
                             [this](const SettingLanguageItemModel& chosen) { OnSettingItemClick(chosen); }, language});
    }
    View->settingLanguageAdapter->InitItemAdapter(std::move(languages));
}

void SettingPopupPresenter::OnSettingItemClick(const SettingLanguageItemModel& chosen) {
    // Must come first, as the list and the text below read the language from the settings. Don't
    // use `chosen` after InitLanguage, which replaces the items.
    settings.ChangeLanguage(chosen.LanguageInfo);
    InitLanguage();
    SetCurrentLanguageText();
    ShowDropDown(false);
}

void SettingPopupPresenter::SetCurrentLanguageText() const {
    for (const LanguageInfo& language : localization.GetAvailableLanguages()) {
        // DisplayName serves as a localization key here, while the list items show it as it is. If
        // no language matches, the old text stays.
        if (language.LanguageCode == settings.Language())
            return Localize(View->txtCurrentLanguage, DefaultTable, language.DisplayName);
    }
}

void InstallSettings(Container& container) {
    RegisterComponents<SettingPopupView, SettingLanguageAdapter, SettingLanguageItemView>();
    RegisterScreens<SettingPopupPresenter>();
    container.Bind<GameSettingManager>().NonLazy();
    container.Bind<VibrateServices>();
}

} // namespace Game
