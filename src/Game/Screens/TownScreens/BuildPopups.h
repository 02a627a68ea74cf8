#pragma once
// From an empty plot to a house, and from one level to the next: which house, what it takes, and how long it still lasts.
//
//     screens.OpenScreen<BuildScreenPresenter>(BuildingPlotModel{"1", 0}).Forget();
//     AskToBuild({"1", 0}, "Town_Center", [this] { CloseView(); });            // the next level of what stands there

#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Screens/BaseBuilding/BuildingCells.h"
#include "Game/Screens/BaseBuilding/BuildingFrame.h"

namespace Game {

class MiscParam;
class UnlockManager;

// ---- Which house shall stand here?

struct BuildingItemModel {
    const BuildingRecord* Building = nullptr;
    bool IsSelected = false;
    std::function<void()> BuildAction; // it was tapped
};
class BuildingItemView final : public TViewMono {
public:
    Ref<Image> BuildingIcon, SelectedBackground, UnselectedBackground, SelectedMark;
    Ref<Text> BuildingName;
    Ref<Button> BuildingButton;
    REFLECT(BuildingItemView, BuildingIcon, SelectedBackground, UnselectedBackground, SelectedMark, BuildingName,
            BuildingButton)
};
class BuildingItemPresenter final : public BaseUIItemPresenter<BuildingItemView, BuildingItemModel> {
public:
    void BindData(const BuildingItemModel& model) override;
};
class BuildingListItemAdapter final
    : public BasicListAdapter<BuildingItemModel, BuildingItemView, BuildingItemPresenter> {};

class BuildScreenView final : public FunctionBuildingView {
public:
    Ref<BuildingListItemAdapter> buildingListAdapter;
    Ref<Button> buildButton;
    Ref<Text> buildingDescription, tapToCloseButton;
    Ref<Object> plot; // while there is nothing to build
    float tapToCloseDuration = 2;
    REFLECT_DERIVED(BuildScreenView, FunctionBuildingView, buildingListAdapter, buildButton, buildingDescription,
                    tapToCloseButton, plot, tapToCloseDuration)
};
class BuildScreenPresenter final : public FunctionBuildingPresenter<BuildScreenView, BuildingPlotModel> {
public:
    BuildScreenPresenter(const BuildingBlueprint& buildings, const TownBlueprint& rows, TownManager& towns,
                         const UnlockManager& unlocks)
        : buildings(buildings), rows(rows), towns(towns), unlocks(unlocks) {}
    Task<> BindData(const BuildingPlotModel& plot) override;
    void Dispose() override { blinking.Kill(); }

private:
    std::vector<const BuildingRecord*> Offers(const BuildingPlotModel& plot) const;
    void Show(const BuildingPlotModel& plot, const std::string& selectedId);

    const BuildingBlueprint& buildings;
    const TownBlueprint& rows;
    TownManager& towns;
    const UnlockManager& unlocks;
    Tween blinking;
};

// ---- What it brings, and what it takes

struct BuildingModel {
    int level = 0; // as it is now; 0: nothing stands there yet
    const BuildingRecord* buildingRecord = nullptr;
    std::function<void()> buildAction;
};
class BuildOrUpgradeBuildingView final : public FunctionBuildingView {
public:
    Ref<BuildingRequirementOrBonusAdapter> requireListAdapter, bonusListAdapter;
    Ref<Text> buildTimeText, buildButtonText;
    Ref<HeaderBuildingView> headerView;
    Ref<Button> buildButton;
    REFLECT_DERIVED(BuildOrUpgradeBuildingView, FunctionBuildingView, requireListAdapter, bonusListAdapter,
                    buildTimeText, buildButtonText, headerView, buildButton)
};
class BuildOrUpgradeBuildingPresenter final
    : public FunctionBuildingPresenter<BuildOrUpgradeBuildingView, BuildingModel> {
public:
    BuildOrUpgradeBuildingPresenter(const TownManager& towns, const RequirementService& requirements)
        : towns(towns), requirements(requirements) {}
    Task<> BindData(const BuildingModel& model) override;

private:
    const TownManager& towns;
    const RequirementService& requirements;
    std::shared_ptr<HeaderBuildingPresenter> headerBuildingPresenter;
};

// Shows it for the next level of a house on that plot. `then` is called when it is open.
void AskToBuild(const BuildingPlotModel& plot, const std::string& buildingId, std::function<void()> then);
// The button that makes a house larger; hidden when it cannot grow any more.
[[nodiscard]] Subscription BindUpgradeButton(Button& button, const BuildingPlotModel& plot, std::function<void()> then);

// ---- The same in small, for views that show several houses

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
    bool isConfirmPanel = false; // it builds at once
    REFLECT(UpgradeBuildingItemView, nextLevelBonus, levelText, buttonText, upgradeButton, isConfirmPanel)
};
class UpgradeBuildingItemPresenter final
    : public BaseUIItemPresenter<UpgradeBuildingItemView, UpgradeBuildingItemModel> {
public:
    UpgradeBuildingItemPresenter(const TownManager& towns, ScreenManager& screens) : towns(towns), screens(screens) {}
    void BindData(const UpgradeBuildingItemModel& model) override;

private:
    const TownManager& towns;
    ScreenManager& screens;
};

// ---- People are at work on it

class InBuildView final : public FunctionBuildingView {
public:
    Ref<BuildingRequirementOrBonusAdapter> bonusListAdapter;
    Ref<PurchaseButton> fastFinishButton, watchAdsButton;
    Ref<HeaderBuildingView> headerView;
    Ref<Text> finishTimeText;
    Ref<Image> filledTimeBar;
    REFLECT_DERIVED(InBuildView, FunctionBuildingView, bonusListAdapter, fastFinishButton, watchAdsButton, headerView,
                    finishTimeText, filledTimeBar)
};
// It closes when the house stands.
class InBuildPresenter final : public FunctionBuildingPresenter<InBuildView, BuildingPlotModel> {
public:
    InBuildPresenter(TownManager& towns, ShopManager& shop, const MiscParam& params, ToastMessageService& toasts)
        : towns(towns), shop(shop), params(params), toasts(toasts) {}
    Task<> BindData(const BuildingPlotModel& plot) override;

private:
    const BuildingSlot* Site() const; // none when nobody works there any more
    void ShowTime();
    void SellTimeOf(double left);

    TownManager& towns;
    ShopManager& shop;
    const MiscParam& params;
    ToastMessageService& toasts;
    std::shared_ptr<HeaderBuildingPresenter> headerBuildingPresenter;
    int64_t shownSecond = 0;
};

// The work on a plot is done, and everybody hears of it. False when it was done before.
bool FinishBuilding(TownManager& towns, ToastMessageService& toasts, const BuildingPlotModel& plot);

void RegisterBuildPopups();

} // namespace Game
