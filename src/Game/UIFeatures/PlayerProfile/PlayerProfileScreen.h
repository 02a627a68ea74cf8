/*
 * Declares the profile screen in two layers: an outer screen with a close button, and inside it a
 * controller that switches between the profile and settings pages. Each layer creates the
 * presenters of the one below from the container in OnViewReady, and disposes of them in its own
 * Dispose.
 */
#pragma once
// Who the player is, what he owns, and how he likes it: a screen of two pages, his own and that of the settings.
//
//     screens.OpenScreen<PlayerProfileScreenPresenter>().Forget();

#include "Game/UIFeatures/PlayerProfile/ProfileTab.h"
#include "Game/UIFeatures/PlayerProfile/SettingTab.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class PlayerProfileBottomControllerItemView final : public TViewMono {
public:
    Name tabOnImg = "tab_on", tabOffImg = "tab_off"; // behind the buttons, by which page is open
    // By default the open tab stands out by height alone, 8 more than the closed one, as both
    // offsets are 0.
    int tabOnHeight = 128, tabOffHeight = 120, tabOnY = 0, tabOffY = 0;
    Ref<Button> btnProfileTab, btnSettingTab;
    Ref<Image> imgProfileTab, imgSettingTab;
    Ref<ProfileTabView> profileTabView;
    Ref<SettingTabView> settingTabView;
    REFLECT(PlayerProfileBottomControllerItemView, tabOnImg, tabOffImg, tabOnHeight, tabOffHeight, tabOnY, tabOffY,
            btnProfileTab, btnSettingTab, imgProfileTab, imgSettingTab, profileTabView, settingTabView)
};

class PlayerProfileBottomControllerItemPresenter final
    : public BaseUIItemPresenter<PlayerProfileBottomControllerItemView> {
public:
    explicit PlayerProfileBottomControllerItemPresenter(Container& container) : container(container) {}
    // Showing the controller starts at the profile page, whichever page was open before the last
    // Dispose.
    void BindData() override { OpenTab(ProfileTab); }
    void Dispose() override;

private:
    // None means that no page has been opened yet; it differs from both tabs, so OpenTab does not
    // take the first call for a repeat.
    enum ETab { None, ProfileTab, SettingTab };
    void OnViewReady() override;
    void OpenTab(ETab tab);
    void ChangeBg(Button& button, Image& ground, bool isOn) const;

    Container& container;
    // Empty until OnViewReady, so OpenTab must not be called before it.
    std::shared_ptr<ProfileTabPresenter> profile;
    std::shared_ptr<SettingTabPresenter> settings;
    ETab currentTab = None;
};

class PlayerProfileScreenView final : public BaseView {
public:
    Ref<Button> BtnClose;
    Ref<PlayerProfileBottomControllerItemView> bottomControllerItemView;
    REFLECT_DERIVED(PlayerProfileScreenView, BaseView, BtnClose, bottomControllerItemView)
};

class PlayerProfileScreenPresenter final : public BaseScreenPresenter<PlayerProfileScreenView> {
public:
    explicit PlayerProfileScreenPresenter(Container& container) : container(container) {}
    void OnViewReady() override;
    Task<> BindData() override;
    void Dispose() override;

private:
    Container& container;
    // Disposing of this one also disposes of both pages.
    std::shared_ptr<PlayerProfileBottomControllerItemPresenter> pages;
};

void InstallPlayerProfile(Container& project);

} // namespace Game
