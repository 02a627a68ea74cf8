/*
 * Links a screen, a tab controller and two tab presenters in a chain, where showing, disposing and
 * closing a panel pass from the outer presenter to the inner ones. The inner presenters are
 * created when the view is ready and are null before that, so BindData and ClosePanel rely on
 * OnViewReady having run. A tab's index is its sibling position in the tab group: 0 is player, 1
 * is settings.
 */
#pragma once
// Profile screen with two tabs: player and settings.
//
//     screens.OpenScreen<PlayerProfileScreenPresenter>().Forget();

#include "Game/Screens/PlayerProfile/ProfileTab.h"
#include "Game/Screens/PlayerProfile/SettingTab.h"
#include "Game/Screens/Widgets/Tabs.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class PlayerProfileBottomControllerItemView final : public TViewMono {
public:
    Ref<TabGroup> tabs; // player, settings
    Ref<ProfileTabView> profileTabView;
    Ref<SettingTabView> settingTabView;
    REFLECT(PlayerProfileBottomControllerItemView, tabs, profileTabView, settingTabView)
};

class PlayerProfileBottomControllerItemPresenter final
    : public BaseUIItemPresenter<PlayerProfileBottomControllerItemView> {
public:
    explicit PlayerProfileBottomControllerItemPresenter(Container& container) : container(container) {}
    void BindData() override { OpenTab(page); }
    void Dispose() override;
    // Has to be called before the next BindData, which opens whatever page holds.
    void ForgetPage() { page = 0; }
    // True if the language list was open and has now been closed. On the player tab the test stops
    // at page, so the settings are left alone.
    bool ClosePanel() { return page == 1 && settings->CloseLanguages(); }

private:
    void OnViewReady() override;
    void OpenTab(int index);

    Container& container;
    std::shared_ptr<ProfileTabPresenter> profile;
    std::shared_ptr<SettingTabPresenter> settings;
    int currentTab = -1, page = 0; // `page` survives a reload of the screen, such as after a change of language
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
    bool ClosePanel() override { return pages->ClosePanel(); }

    Container& container;
    std::shared_ptr<PlayerProfileBottomControllerItemPresenter> pages;
};

void InstallPlayerProfile(Container& project);

} // namespace Game
