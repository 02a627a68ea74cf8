/*
 * Pairs the view of each popup, which holds widget references and layout settings, with a
 * presenter that fills it in BindData. A BuildingPlotModel names the slot for the choice screen
 * and for the construction site, while the requirements popup gets a BuildingModel with a record,
 * a level and a callback. AskToBuild and BindUpgradeButton take the same slot and lead from other
 * screens to the requirements of the next level. Presenters keep references to managers and
 * tables, not copies, so these must outlive every open popup.
 */
#pragma once
// Popups for building and upgrading: choice of building, requirements, remaining time.
//
//     screens.OpenScreen<BuildScreenPresenter>(BuildingPlotModel{"1", 0}).Forget();

#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Screens/BaseBuilding/BuildingCells.h"
#include "Game/Screens/BaseBuilding/BuildingFrame.h"

namespace Game {

class MiscParam;
class UnlockManager;

// ---- Choice of building

struct BuildingItemModel {
    // Borrowed, and null until set; the record has to outlive the model.
    const BuildingRecord* Building = nullptr;
    bool IsSelected = false;
    std::function<void()> BuildAction; // called for a tap
};
class BuildingItemView final : public TViewMono {
public:
    Ref<Image> BuildingIcon, SelectedBackground, UnselectedBackground, SelectedMark;
    Ref<Text> BuildingName;
    Ref<Button> BuildingButton;
    // Lists the fields by name for reflection, so a widget added above has to be added here as
    // well.
    REFLECT(BuildingItemView, BuildingIcon, SelectedBackground, UnselectedBackground, SelectedMark, BuildingName,
            BuildingButton)
};
class BuildingItemPresenter final : public BaseUIItemPresenter<BuildingItemView, BuildingItemModel> {
public:
    void BindData(const BuildingItemModel& model) override;
};
// Ties model, view and presenter together under one name, which lets BuildScreenView hold a
// reference to the list.
class BuildingListItemAdapter final
    : public BasicListAdapter<BuildingItemModel, BuildingItemView, BuildingItemPresenter> {};

class BuildScreenView final : public FunctionBuildingView {
public:
    Ref<BuildingListItemAdapter> buildingListAdapter;
    Ref<Button> buildButton;
    Ref<Text> buildingDescription, tapToCloseButton;
    Ref<Object> plot; // shown when nothing can be built
    float tapToCloseDuration = 2;
    // Names the base class too, so that the widgets of FunctionBuildingView stay reflected
    // together with these.
    REFLECT_DERIVED(BuildScreenView, FunctionBuildingView, buildingListAdapter, buildButton, buildingDescription,
                    tapToCloseButton, plot, tapToCloseDuration)
};
// Of its four dependencies, the town manager alone is not const: this screen can read the tables
// and the unlocks but changes nothing except the town.
class BuildScreenPresenter final : public FunctionBuildingPresenter<BuildScreenView, BuildingPlotModel> {
public:
    BuildScreenPresenter(const BuildingBlueprint& buildings, const TownBlueprint& rows, TownManager& towns,
                         const UnlockManager& unlocks)
        : buildings(buildings), rows(rows), towns(towns), unlocks(unlocks) {}
    Task<> BindData(const BuildingPlotModel& plot) override;
    // The tween would otherwise go on changing a view that is no longer shown.
    void Dispose() override { blinking.Kill(); }

private:
    // Returns borrowed pointers to records in a new vector, so the caller may reorder or filter
    // the list freely.
    std::vector<const BuildingRecord*> Offers(const BuildingPlotModel& plot) const;
    // The selection comes in as an id and is not kept in a field, so whoever shows the screen
    // again has to pass it again.
    void Show(const BuildingPlotModel& plot, const std::string& selectedId);

    const BuildingBlueprint& buildings;
    const TownBlueprint& rows;
    TownManager& towns;
    const UnlockManager& unlocks;
    Tween blinking;
};

// ---- Requirements and bonuses of the next level

struct BuildingModel {
    // With 0 the popup is about level 1, with 3 it is about level 4.
    int level = 0; // the current level; 0: not built yet
    const BuildingRecord* buildingRecord = nullptr;
    std::function<void()> buildAction;
};
class BuildOrUpgradeBuildingView final : public FunctionBuildingView {
public:
    // Requirements and bonuses share one adapter type, so their rows have the same form and differ
    // in content.
    Ref<BuildingRequirementOrBonusAdapter> requireListAdapter, bonusListAdapter;
    Ref<Text> buildTimeText, buildButtonText;
    Ref<HeaderBuildingView> headerView;
    Ref<Button> buildButton;
    REFLECT_DERIVED(BuildOrUpgradeBuildingView, FunctionBuildingView, requireListAdapter, bonusListAdapter,
                    buildTimeText, buildButtonText, headerView, buildButton)
};
// Sees the town through a const reference and so cannot start the construction itself; that is
// left to the buildAction of the model.
class BuildOrUpgradeBuildingPresenter final
    : public FunctionBuildingPresenter<BuildOrUpgradeBuildingView, BuildingModel> {
public:
    BuildOrUpgradeBuildingPresenter(const TownManager& towns, const RequirementService& requirements)
        : towns(towns), requirements(requirements) {}
    Task<> BindData(const BuildingModel& model) override;

private:
    const TownManager& towns;
    const RequirementService& requirements;
    // Presenter for the nested headerView. It is a member so that it lives as long as the popup,
    // and it is empty before the first bind.
    std::shared_ptr<HeaderBuildingPresenter> headerBuildingPresenter;
};

// Opens the popup for the next level of a building on that slot. `then` is called when it is open.
void AskToBuild(TownManager& towns, ScreenManager& screens, const BuildingPlotModel& plot,
                const std::string& buildingId, std::function<void()> then);
// Binds an upgrade button; it is hidden at the highest level.
[[nodiscard]] Subscription BindUpgradeButton(Button& button, TownManager& towns, ScreenManager& screens,
                                             const BuildingPlotModel& plot, std::function<void()> then);

// ---- Compact version, for views that show several buildings

struct UpgradeBuildingItemModel {
    const BuildingRecord* buildingRecord = nullptr;
    int level = 0;
    std::function<void()> closeView, buildAction;
    bool isViewFromUpgradePanel = false;
};
class UpgradeBuildingItemView final : public TViewMono {
public:
    Ref<BuildingRequirementOrBonusAdapter> nextLevelBonus;
    Ref<Text> levelText, buttonText;
    Ref<Button> upgradeButton;
    // Belongs to the view and not to the model, so one presenter serves both kinds of panel.
    bool isConfirmPanel = false; // a tap builds at once, without another popup
    REFLECT(UpgradeBuildingItemView, nextLevelBonus, levelText, buttonText, upgradeButton, isConfirmPanel)
};
// The town is read-only here too, so building goes through the model's buildAction. The screen
// manager serves the panels in which a tap opens another popup first.
class UpgradeBuildingItemPresenter final
    : public BaseUIItemPresenter<UpgradeBuildingItemView, UpgradeBuildingItemModel> {
public:
    UpgradeBuildingItemPresenter(const TownManager& towns, ScreenManager& screens) : towns(towns), screens(screens) {}
    void BindData(const UpgradeBuildingItemModel& model) override;

private:
    const TownManager& towns;
    ScreenManager& screens;
};

// ---- Construction site

class InBuildView final : public FunctionBuildingView {
public:
    Ref<BuildingRequirementOrBonusAdapter> bonusListAdapter;
    // Both are purchase buttons, so finishing early goes through the shop whether the player pays
    // or watches a film.
    Ref<PurchaseButton> fastFinishButton, watchAdsButton;
    Ref<HeaderBuildingView> headerView;
    Ref<Text> finishTimeText;
    Ref<Image> filledTimeBar;
    REFLECT_DERIVED(InBuildView, FunctionBuildingView, bonusListAdapter, fastFinishButton, watchAdsButton, headerView,
                    finishTimeText, filledTimeBar)
};
// Closes when the building is finished.
class InBuildPresenter final : public FunctionBuildingPresenter<InBuildView, BuildingPlotModel> {
public:
    InBuildPresenter(TownManager& towns, ShopManager& shop, const MiscParam& params, ToastMessageService& toasts)
        : towns(towns), shop(shop), params(params), toasts(toasts) {}
    Task<> BindData(const BuildingPlotModel& plot) override;

private:
    // No slot pointer is kept in a field. The construction can end while the popup is open, so
    // callers have to look the site up again and check for null.
    const BuildingSlot* Site() const; // null when the building is finished
    void ShowTime();
    void SellTimeOf(double left);

    TownManager& towns;
    ShopManager& shop;
    const MiscParam& params;
    ToastMessageService& toasts;
    std::shared_ptr<HeaderBuildingPresenter> headerBuildingPresenter;
    int64_t shownSecond = 0;
};

// Finishes the construction on a slot and shows a toast. Returns false when it was finished before.
bool FinishBuilding(TownManager& towns, ToastMessageService& toasts, const BuildingPlotModel& plot);

void RegisterBuildPopups();

} // namespace Game
