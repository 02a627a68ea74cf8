/*
 * Runs the two-tab page and registers the feature with the container. The screen creates one tab
 * controller, which creates the profile and settings presenters once its own view is ready.
 * Showing the screen leads to OpenTab, which keeps the index twice: currentTab for what is on
 * display, page for what to reopen. Dispose clears the first and keeps the second, unless the
 * screen has been closed.
 */
#include "Game/Screens/PlayerProfile/PlayerProfileScreen.h"

#include "Game/Screens/PlayerProfile/AccountLinkingService.h"
#include "Game/Screens/PlayerProfile/CodePopups.h"
#include "Game/Screens/PlayerProfile/CommunityPopup.h"
#include "Game/Screens/PlayerProfile/LevelBonusPopup.h"
#include "Game/Screens/PlayerProfile/RatingManager.h"
#include "Game/Screens/Widgets/Widgets.h"

namespace Game {

// ---- Tabs

void PlayerProfileBottomControllerItemPresenter::OnViewReady() {
    subscriptions += View->tabs->OnChange.Subscribe([this](const Tab& tab) { OpenTab(tab.Owner().SiblingIndex()); });
    profile = container.Create<ProfileTabPresenter>();
    profile->SetView(*View->profileTabView);
    settings = container.Create<SettingTabPresenter>();
    settings->SetView(*View->settingTabView);
}

void PlayerProfileBottomControllerItemPresenter::OpenTab(int index) {
    // exchange stores the new index before Open is called, so an OnChange raised for the same tab
    // ends here instead of showing the tab twice. After Dispose currentTab is -1, so reopening
    // page 1 compares -1 with 1 and goes on.
    if (index == std::exchange(currentTab, index)) return;
    page = index;
    View->tabs->Open(index);
    index == 0 ? profile->Show() : settings->Show();
}

void PlayerProfileBottomControllerItemPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    if (profile) profile->Dispose();
    if (settings) settings->Dispose();
    currentTab = -1;
}

// ---- Screen

void PlayerProfileScreenPresenter::OnViewReady() {
    pages = container.Create<PlayerProfileBottomControllerItemPresenter>();
    pages->SetView(*View->bottomControllerItemView);
}

Task<> PlayerProfileScreenPresenter::BindData() {
    pages->Show();
    return {};
}

void PlayerProfileScreenPresenter::Dispose() {
    // pages is null until OnViewReady has run.
    if (!pages) return;
    pages->Dispose();
    // With another status the page is kept, so a reload returns to the same tab.
    if (ScreenStatus() == ScreenStatus::Closed) pages->ForgetPage();
}

void InstallPlayerProfile(Container& project) {
    project.DeclareSignal<PlayerChangedSignal>();
    project.Bind<UILoadingOverlayService>();
    project.Bind<AccountLinkingService>();
    // Created at once, because it has to be listening before the first success signal is sent.
    project.Bind<RatingManager>().NonLazy();
    RegisterWidgets();
    RegisterComponents<AccountBindingAdapter, AccountBindingItemView, CommunityLinkItemView, CommunityLinkListAdapter,
                       CommunityPopupView, InviteFriendPopupView, ItemTypeToSynergy, LevelBonusMilestoneAdapter,
                       LevelBonusMilestoneItemView, LevelBonusPopupView, PlayerProfileBottomControllerItemView,
                       PlayerProfileScreenView, ProfileTabView, RatingPopupView, RedemCodePopupView, SettingTabView>();
    RegisterScreens<CommunityPopupPresenter, InviteFriendPopupPresenter, LevelBonusPopupPresenter,
                    PlayerProfileScreenPresenter, RatingPopupPresenter, RedemCodePopupPresenter>();
}

} // namespace Game
