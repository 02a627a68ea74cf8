/*
 * Connects the popup's scene objects to the services behind them. The view classes hold just
 * reflected references, while the popup's presenter keeps the services and one flag of its own,
 * which changes as the language list opens and closes. A language row passes through three types:
 * the model carries the data and a click callback, the item presenter binds that model to the item
 * view, and the adapter joins the three for the list.
 */
#pragma once
// Settings popup: sound, music, vibration, language, the game's version, and the player's id.
//
//     screens.OpenScreen<SettingPopupPresenter>().Forget();

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/Rules/Settings/VibrateServices.h"
#include "Kit/UIModule/Lists/ListAdapter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Kit {
// Forward declarations are enough here, because the presenter keeps one of these by reference and
// the other by pointer.
class ApplicationVersionService;
class IAuthService;
} // namespace Kit

namespace Game {

// One row of the language list.
struct SettingLanguageItemModel {
    bool IsSelected = false;
    // Takes a row model, the same parameter as OnSettingItemClick, so one handler can serve the
    // whole list and read the chosen language from its argument.
    std::function<void(const SettingLanguageItemModel&)> OnClick;
    Kit::LanguageInfo LanguageInfo;
};

class SettingLanguageItemView final : public TViewMono {
public:
    Ref<Object> highlightObj;
    Ref<Button> btnClick;
    Ref<Text> txtLanguage;
    REFLECT(SettingLanguageItemView, highlightObj, btnClick, txtLanguage)
};

class SettingPopupItemPresenter final : public BaseUIItemPresenter<SettingLanguageItemView, SettingLanguageItemModel> {
public:
    void BindData(const SettingLanguageItemModel& model) override;
};

// Has no body of its own: the base learns the model, view and presenter of a row from the template
// arguments.
class SettingLanguageAdapter final
    : public BasicListAdapter<SettingLanguageItemModel, SettingLanguageItemView, SettingPopupItemPresenter> {};

class SettingPopupView final : public BaseView {
public:
    Ref<Text> txtGameVersion;
    Ref<Button> btnClose, btnAccount, btnSetting; // the last two are tabs
    Ref<Object> settingObj, accountObj;           // contents of the tabs
    Ref<Object> objTabOn, objTabOff;              // backgrounds of the tabs' labels
    Name spOn, spOff;                             // sprites of a switch
    Ref<Image> imgSound, imgMusic, imgVibration;
    Ref<Button> btnSound, btnMusic, btnVibration, btnShowDropDown;
    Ref<Object> dropDownBg;
    Ref<SettingLanguageAdapter> settingLanguageAdapter;
    Ref<Text> txtCurrentLanguage, txtAccount;
    REFLECT_DERIVED(SettingPopupView, BaseView, txtGameVersion, btnClose, btnAccount, btnSetting, settingObj,
                    accountObj, objTabOn, objTabOff, spOn, spOff, imgSound, imgMusic, imgVibration, btnSound, btnMusic,
                    btnVibration, btnShowDropDown, dropDownBg, settingLanguageAdapter, txtCurrentLanguage, txtAccount)
};

class SettingPopupPresenter final : public BasePopupPresenter<SettingPopupView> {
public:
    static constexpr PopupInfo Info{.Address = "SettingPopupView", .IsEnableBlur = false};

    // Only stores its arguments and touches no view. The first four are kept as references, so
    // these services must outlive the popup; auth must be checked for null before use.
    SettingPopupPresenter(ApplicationVersionService& version, LocalizationService& localization,
                          GameSettingManager& settings, VibrateServices& vibration, IAuthService* auth)
        : version(version), localization(localization), settings(settings), vibration(vibration), auth(auth) {}

    void OnViewReady() override;
    Task<> BindData() override;

private:
    bool ClosePanel() override;
    void OnSoundClick();
    void OnMusicClick();
    void OnVibrationClick();
    void OnSettingItemClick(const SettingLanguageItemModel& chosen);
    void ShowSwitches() const;
    void SetTab(bool account) const;
    void ShowDropDown(bool show);
    void InitLanguage();
    void SetCurrentLanguageText() const;

    ApplicationVersionService& version;
    LocalizationService& localization;
    GameSettingManager& settings;
    VibrateServices& vibration;
    IAuthService* auth;  // null: no accounts
    bool isShow = false; // whether the language list is open
};

void InstallSettings(Container& container);

} // namespace Game
