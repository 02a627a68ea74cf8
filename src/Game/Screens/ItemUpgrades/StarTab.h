#pragma once
// Two of a kind become one with a star more. First the player picks the thing, then what goes into it.
//
//     auto page = container.Create<ItemUpgradeStarBuildingTabPresenter>();
//     page->SetView(*View->starUpgradeStarTabView);
//     page->Show();                                    // whenever it is opened; Dispose when it is left

#include "Engine/UI/Image.h"
#include "Game/Screens/HeroScreens/RequirementRows.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"
#include "Game/Screens/InventoryScreens/InventoryTab.h"
#include "Game/Screens/InventoryScreens/ItemPicker.h"
#include "Game/Screens/ItemUpgrades/ItemUpgrading.h"

namespace Game {

// ---- A place for one of the things that go into it: filled, or of which kind it has to be

struct ItemSimplifyUpgradeStarModel {
    std::shared_ptr<Item> item; // none: still missing
    std::string itemType;       // a set of the backpack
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

// The thing as it is and as it will be, what is put together for it, and what that costs.
class ItemStarUpgraderView final : public TViewMono {
public:
    Ref<ItemSimplifyUpgradeStarAdapter> itemSimplifyUpgradeStarAdapter;
    Ref<HeroUpgradeRequirementAdapter> requirementAdapter;
    Ref<Image> iconBefore, iconAfter;
    Ref<StarMonoController> starMonoControllerBefore, starMonoControllerAfter;
    REFLECT(ItemStarUpgraderView, itemSimplifyUpgradeStarAdapter, requirementAdapter, iconBefore, iconAfter,
            starMonoControllerBefore, starMonoControllerAfter)
};

// ---- The page

class ItemUpgradeStarBuildingTabView final : public TViewMono {
public:
    Ref<ItemSalvageArrangeGridAdapter> upgradeMainPickerAdapter, upgradeFoodPickerAdapter;
    Ref<Object> mainWell, foodWell; // in which they lie
    Ref<ItemStarUpgraderView> itemStarUpgraderView;
    Ref<Object> itemStarSelectorView; // somebody who says what this is about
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
                                        ToastMessageService& toasts)
        : container(container), stars(stars), wallet(wallet), inventory(inventory), toasts(toasts) {}
    void BindData() override; // nothing is chosen
    void Dispose() override;

protected:
    void OnViewReady() override;

private:
    using Items = InventoryItemFilterService::Items;

    Items GetTargets() const; // what can get another star
    Items GetFood() const;    // what may be used up for it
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
    void AskForRareFood(); // before it is used up
    Task<> UpgradeSelectedItem();
    bool IsComplete() const { return static_cast<int>(selectedFoodItemIds.size()) >= requiredFoodItemCount; }
    HeroUpgradeRequirementAdapter::Prices GetPrices() const;
    bool HasEnoughCurrency() const;

    Container& container;
    ItemStarUpgradeService& stars;
    const WalletManager& wallet;
    InventoryManager& inventory;
    ToastMessageService& toasts;
    std::shared_ptr<ItemUpgradingPresenter> upgrading;
    std::shared_ptr<Item> selectedMainItem;
    std::optional<ItemStarUpgradePlan> plan;
    int requiredFoodStar = 0, requiredFoodItemCount = 0;
    std::vector<std::string> selectedFoodItemIds; // in the order in which they were chosen
    bool isUpgrading = false;
};

} // namespace Game
