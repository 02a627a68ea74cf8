#pragma once
// Page that raises an item's stars by using up other items. First the player selects the item, then the material items.
//
//     auto page = container.Create<ItemUpgradeStarBuildingTabPresenter>();
//     page->SetView(*View->starUpgradeStarTabView);
//     page->Show();    // each time it opens; Dispose when it is left

#include "Engine/UI/Image.h"
#include "Game/Screens/HeroScreens/RequirementRows.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"
#include "Game/Screens/InventoryScreens/InventoryTab.h"
#include "Game/Screens/InventoryScreens/ItemPicker.h"
#include "Game/Screens/ItemUpgrades/ItemUpgrading.h"

namespace Game {

// ---- Slot for a material item: filled, or the required synergy

struct ItemSimplifyUpgradeStarModel {
    std::shared_ptr<Item> item; // null: empty slot
    std::string itemType;       // a synergy id
};
class ItemSimplifyUpgradeStarView final : public TViewMono {
public:
    Ref<Image> empty, icon, bg, itemTypeIcon;
    REFLECT(ItemSimplifyUpgradeStarView, empty, icon, bg, itemTypeIcon)
};
class ItemSimplifyUpgradeStarPresenter final
    : public BaseUIItemPresenter<ItemSimplifyUpgradeStarView, ItemSimplifyUpgradeStarModel> {
public:
    explicit ItemSimplifyUpgradeStarPresenter(const SynergyBlueprint& synergies) : synergies(synergies) {}
    void BindData(const ItemSimplifyUpgradeStarModel& model) override;

private:
    const SynergyBlueprint& synergies;
};
class ItemSimplifyUpgradeStarAdapter final
    : public BasicListAdapter<ItemSimplifyUpgradeStarModel, ItemSimplifyUpgradeStarView,
                              ItemSimplifyUpgradeStarPresenter> {};

// The item before and after the upgrade, the material slots, and the price.
class ItemStarUpgraderView final : public TViewMono {
public:
    Ref<ItemSimplifyUpgradeStarAdapter> itemSimplifyUpgradeStarAdapter;
    Ref<HeroUpgradeRequirementAdapter> requirementAdapter;
    Ref<Image> iconBefore, iconAfter;
    Ref<StarMonoController> starMonoControllerBefore, starMonoControllerAfter;
    REFLECT(ItemStarUpgraderView, itemSimplifyUpgradeStarAdapter, requirementAdapter, iconBefore, iconAfter,
            starMonoControllerBefore, starMonoControllerAfter)
};

// ---- Page

class ItemUpgradeStarBuildingTabView final : public TViewMono {
public:
    Ref<ItemSalvageArrangeGridAdapter> upgradeMainPickerAdapter, upgradeFoodPickerAdapter;
    Ref<Object> mainWell, foodWell; // parents of the item lists
    Ref<ItemStarUpgraderView> itemStarUpgraderView;
    Ref<Object> itemStarSelectorView; // explanation, shown until an item is selected
    Ref<Button> cancelButton, confirmButton;
    Ref<ItemUpgradingView> itemUpgradingView;
    Ref<SortingFilterTabController> mainPickerSortingFilterTabController, foodPickerSortingFilterTabController;
    REFLECT(ItemUpgradeStarBuildingTabView, upgradeMainPickerAdapter, upgradeFoodPickerAdapter, mainWell, foodWell,
            itemStarUpgraderView, itemStarSelectorView, cancelButton, confirmButton, itemUpgradingView,
            mainPickerSortingFilterTabController, foodPickerSortingFilterTabController)
};

class ItemUpgradeStarBuildingTabPresenter final : public BaseUIItemPresenter<ItemUpgradeStarBuildingTabView> {
public:
    ItemUpgradeStarBuildingTabPresenter(Container& container, ItemStarUpgradeService& stars,
                                        const WalletManager& wallet, InventoryManager& inventory,
                                        const PayServices& pay, ToastMessageService& toasts)
        : container(container), stars(stars), wallet(wallet), inventory(inventory), pay(pay), toasts(toasts) {}
    void BindData() override; // starts without a selection
    void Dispose() override;

protected:
    void OnViewReady() override;

private:
    using Items = InventoryItemFilterService::Items;

    Items GetTargets() const; // items that can get another star
    Items GetFood() const;    // items that can be used up for the selected one
    void ShowMainPicker();
    void ShowFoodPicker();
    void ShowPage(bool isChosen) const;
    void ShowTargets(const Items& items);
    void ShowFood(const Items& items);
    void RefreshUpgrader() const;
    void RefreshActionButtons() const;

    void ChooseFood(const std::string& itemId);
    void AutoPickMissingFoodItems();
    void OnConfirmButtonClicked();
    void AskForRareFood(); // confirmation popup
    Task<> UpgradeSelectedItem();
    bool IsComplete() const { return static_cast<int>(selectedFoodItemIds.size()) >= requiredFoodItemCount; }
    HeroUpgradeRequirementAdapter::Prices GetPrices() const;
    bool HasEnoughCurrency() const;

    Container& container;
    ItemStarUpgradeService& stars;
    const WalletManager& wallet;
    InventoryManager& inventory;
    const PayServices& pay;
    ToastMessageService& toasts;
    std::shared_ptr<ItemUpgradingPresenter> upgrading;
    std::shared_ptr<Item> selectedMainItem;
    std::optional<ItemStarUpgradePlan> plan;
    int requiredFoodStar = 0, requiredFoodItemCount = 0;
    std::vector<std::string> selectedFoodItemIds; // in order of selection
    bool isUpgrading = false;
    CancelSource lifetime;
};

} // namespace Game
