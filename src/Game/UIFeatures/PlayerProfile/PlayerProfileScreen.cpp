/*
 * Runs a screen with two pages, profile and settings, one of them active at a time. The screen
 * creates the page controller when its view is ready, and showing it opens the profile page; from
 * then on the tab buttons call OpenTab. The controller owns the two page presenters and passes
 * Dispose on to them. Installing also declares the signal for a changed player and binds the
 * services behind the pages.
 */
#include "Game/UIFeatures/PlayerProfile/PlayerProfileScreen.h"

#include "Game/UIFeatures/CommonUIs/Widgets/Widgets.h"
#include "Game/UIFeatures/PlayerProfile/AccountLinkingService.h"
#include "Game/UIFeatures/PlayerProfile/CodePopups.h"
#include "Game/UIFeatures/PlayerProfile/CommunityPopup.h"
#include "Game/UIFeatures/PlayerProfile/LevelBonusPopup.h"
#include "Game/UIFeatures/PlayerProfile/RatingManager.h"

namespace Game {

// ---- The pages

void PlayerProfileBottomControllerItemPresenter::OnViewReady() {
    subscriptions += View->btnProfileTab->OnClick.Subscribe([this] { OpenTab(ProfileTab); });
    subscriptions += View->btnSettingTab->OnClick.Subscribe([this] { OpenTab(SettingTab); });
    profile = container.Create<ProfileTabPresenter>();
    profile->SetView(*View->profileTabView);
    settings = container.Create<SettingTabPresenter>();
    settings->SetView(*View->settingTabView);
}

void PlayerProfileBottomControllerItemPresenter::OpenTab(ETab tab) {
    // A tap on the open tab does nothing. The first opening gets through because currentTab starts
    // as None.
    if (tab == currentTab) return;
    currentTab = tab;
    const bool isProfile = tab == ProfileTab;
    profile->SetActiveView(isProfile);
    settings->SetActiveView(!isProfile);
    ChangeBg(*View->btnProfileTab, *View->imgProfileTab, isProfile);
    ChangeBg(*View->btnSettingTab, *View->imgSettingTab, !isProfile);
    isProfile ? profile->Show() : settings->Show();
}

// The measures come from the view: with its defaults an open tab is 128 high and a closed one 120,
// both at y 0.
void PlayerProfileBottomControllerItemPresenter::ChangeBg(Button& button, Image& ground, bool isOn) const {
    ground.Sprite = isOn ? View->tabOnImg : View->tabOffImg;
    auto& place = button.Owner().Require<RectTransform>();
    place.AnchoredPosition.y = static_cast<float>(isOn ? View->tabOnY : View->tabOffY);
    place.SizeDelta.y = static_cast<float>(isOn ? View->tabOnHeight : View->tabOffHeight);
}

void PlayerProfileBottomControllerItemPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    // Both are missing if the view never became ready.
    if (profile) profile->Dispose();
    if (settings) settings->Dispose();
    // Without this reset, a later BindData would find the profile page still current and return
    // before showing it.
    currentTab = None;
}

// ---- The screen

void PlayerProfileScreenPresenter::OnViewReady() {
    View->BtnClose->OnClick.Add([this] { CloseView(); });
    pages = container.Create<PlayerProfileBottomControllerItemPresenter>();
    pages->SetView(*View->bottomControllerItemView);
}

Task<> PlayerProfileScreenPresenter::BindData() {
    pages->Show();
    return {};
}

void PlayerProfileScreenPresenter::Dispose() {
    if (pages) pages->Dispose();
}

void InstallPlayerProfile(Container& project) {
    // AccountLinkingService fires this after a switch or a sign-out, so it is declared along with
    // the service.
    project.DeclareSignal<PlayerChangedSignal>();
    project.Bind<AccountLinkingService>();
    // Created at once and not on first request, unlike the service above.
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
