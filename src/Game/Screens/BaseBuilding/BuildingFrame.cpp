/*
 * Drives the frame around a building screen: the bar with exit button and tabs, and the header
 * with name, picture and info popup. The bar first works out which tabs it really has, then
 * highlights one, and from then on reports clicks to the callback of its model. Later selections
 * by code go through SelectFooterTab. The header picks text and picture from the building's level
 * and from whether it is a construction site.
 */
#include "Game/Screens/BaseBuilding/BuildingFrame.h"

#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Screens/BaseBuilding/BuildingCells.h"
#include "Game/Screens/ClaimReward/AssetCells.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/Effects/LoadImageHelper.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

// ---- Close button and tabs

void BuildingFooterTabView::Show(bool isSelected) {
    // Backgrounds and icon are optional, so a tab can mark its selection with any of them. Scale
    // and position are set in both states, which undoes an earlier selection.
    if (selectedBackground) selectedBackground->SetActive(isSelected);
    if (unselectedBackground) unselectedBackground->SetActive(!isSelected);
    if (!icon) return;
    const float scale = isSelected ? selectedScale : 1;
    icon->Owner().SetLocalScale({scale, scale, scale});
    icon->AnchoredPosition = isSelected ? offset : Vector2();
}

void BuildingNavigationBarPresenter::BindData(const BuildingNavigationBarModel& model) {
    onSelected = model.OnFooterTabSelected;
    if (View->exitButton) subscriptions += View->exitButton->OnClick.Subscribe(model.ExitView);
    // Must come before the loop and the selection below, as both work on activeFooterTabs.
    FindTabs();
    for (BuildingFooterTabView* tab : activeFooterTabs) {
        if (!tab->changeTabButton) continue;
        subscriptions += tab->changeTabButton->OnClick.Subscribe([this, tab] {
            // A tab without selectOnClick leaves the highlight where it is but still reports the
            // click; the receiver can move the highlight with SelectFooterTab.
            if (tab->selectOnClick) Select(tab->tabKey);
            if (onSelected) onSelected(tab->tabKey);
        });
    }
    // Highlights without calling onSelected, so the opener has to show the matching content
    // itself.
    Select(ResolveSelectedFooterTabKey(model.SelectedFooterTabKey));
}

// A tab that is not below the bar is replaced by the bar's own tab with the same key.
void BuildingNavigationBarPresenter::FindTabs() {
    activeFooterTabs.clear();
    const auto below = View->Owner().GetAllInChildren<BuildingFooterTabView>(true);
    for (const auto& named : View->footerTabs) {
        if (!named || named->tabKey == BuildingFooterTabKey::None) continue;
        auto tab = std::ranges::find(below, named.Get());
        // The first tab below the bar with that key stands in. Two named tabs can thus end at the
        // same one, so the next line adds it only once.
        if (tab == below.end()) tab = std::ranges::find(below, named->tabKey, &BuildingFooterTabView::tabKey);
        if (tab != below.end() && !Contains(activeFooterTabs, *tab)) activeFooterTabs.push_back(*tab);
    }
    // Tabs below the bar that no entry of footerTabs led to are hidden. The active ones keep the
    // order of footerTabs.
    for (BuildingFooterTabView* tab : below) tab->Owner().SetActive(Contains(activeFooterTabs, tab));
}

BuildingFooterTabKey BuildingNavigationBarPresenter::ResolveSelectedFooterTabKey(BuildingFooterTabKey wanted) const {
    const auto& tabs = activeFooterTabs;
    if (std::ranges::find(tabs, wanted, &BuildingFooterTabView::tabKey) != tabs.end()) return wanted;
    // Tried in order: the first tab marked as default, then the first that can be selected by a
    // click. With tabs A (click only) and B (default), an absent key gives B.
    for (auto isFirst : {&BuildingFooterTabView::selectedByDefault, &BuildingFooterTabView::selectOnClick}) {
        if (auto tab = std::ranges::find(tabs, true, isFirst); tab != tabs.end()) return (*tab)->tabKey;
    }
    // No active tab has this key, so Select then shows all of them as unselected.
    return BuildingFooterTabKey::None;
}

void BuildingNavigationBarPresenter::Select(BuildingFooterTabKey key) {
    for (BuildingFooterTabView* tab : activeFooterTabs) tab->Show(tab->tabKey == key);
}

// Returns false for a key that is not in the bar, and then changes and reports nothing. With
// isTold false the highlight moves without a call to onSelected, for a caller that already knows
// of the change.
bool BuildingNavigationBarPresenter::SelectFooterTab(BuildingFooterTabKey key, bool isTold) {
    if (std::ranges::find(activeFooterTabs, key, &BuildingFooterTabView::tabKey) == activeFooterTabs.end())
        return false;
    Select(key);
    if (isTold && onSelected) onSelected(key);
    return true;
}

// ---- Header

void HeaderBuildingPresenter::BindData(const HeaderBuildingModel& model) {
    const BuildingRecord& building = buildings.GetDataById(model.BuildingId);
    // Level 0 means not built yet and has no record of its own, so the data of level 1 stand in;
    // the title below still uses the real level.
    const BuildingLevelRecord& level = building.GetLevelRecord(std::max(1, model.Level));
    const std::string name = Localized(building.Name);
    if (model.Level < 1)
        Localize(View->buildingName, DefaultTable, Texts::InBuildTitleFormat, name);
    else
        Localize(View->buildingName, DefaultTable, Texts::BuildingTitleFormat, name, model.Level);

    // A new building's site has its own picture; an upgrade shows a scaffold.
    std::string picture = level.IconPath;
    const bool isNew = model.IsSite && model.Level < 1 && picture.ends_with("_1");
    // Swaps the final digit, so "Hut_1" becomes "Hut_Site". A new site whose picture does not end
    // in "_1" keeps it and gets the scaffold instead.
    if (isNew) picture.replace(picture.size() - 1, 1, "Site");
    if (View->picture) View->picture->Sprite = LoadImageHelper::LoadLocalSprite(picture);
    if (View->scaffold) View->scaffold->SetActive(model.IsSite && !isNew);

    // Building and level are captured by reference, so the table must outlive the subscription.
    // The popup shows the level's own icon, not the site picture.
    subscriptions += View->infoButton->OnClick.Subscribe([this, &building, &level] {
        AssetInfoPopupModel info{building.Name, EnumText(building.BuildingType), level.Description};
        info.IconPath = level.IconPath;
        screens.OpenScreen<AssetInfoPopupPresenter>(std::move(info)).Forget();
    });
}

// ---- Popup

void CloseMainScreen(const ScreenManager& screens) {
    const auto& front = screens.CurrentActiveScreen.Get();
    // Hides the front screen only if it is a main play screen. With no active screen the cast
    // gives null and nothing happens.
    if (dynamic_cast<IMainPlayScreen*>(front.get())) front->HideView();
}

void RegisterBaseBuilding() {
    // Includes the views and adapters of BuildingCells.h; presenters and models are not components
    // and stay out.
    RegisterComponents<BuildingFooterTabView, BuildingMaterialItemView, BuildingNavigationBarView,
                       BuildingRequirementOrBonusAdapter, BuildingRequirementOrBonusGridAdapter,
                       BuildingRequirementOrBonusItemView, ExcavationMaterialListAdapter, HeaderBuildingView,
                       RequireItemView, RequireListAdapter>();
}

} // namespace Game
