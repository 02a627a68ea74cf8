#pragma once
// Page that raises an item's rarity: added material raises the chance, and is used up either way.
//
//     auto page = container.Create<ItemUpgradeRarityBuildingTabPresenter>();
//     page->SetView(*View->rarityUpgradeStarTabView);
//     page->Show();    // each time it opens; Dispose when it is left

#include "Engine/UI/InputField.h"
#include "Engine/UI/Slider.h"
#include "Game/Screens/HeroScreens/RequirementRows.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"
#include "Game/Screens/InventoryScreens/InventoryTab.h"
#include "Game/Screens/InventoryScreens/ItemPicker.h"
#include "Game/Screens/ItemUpgrades/ItemUpgrading.h"

namespace Game {

// ---- Amount of one material

struct ResourceSettingUpgradeRarityModel {
    struct Amount {
        int value = 0;
        int maxValue = 0;          // useful amount without other materials
        int effectiveMaxValue = 0; // useful amount beside the selected other materials
        bool interactable = true;
    };
    std::string resourceId;
    std::function<Amount()> amount; // current values
    std::function<void(int)> changeAmountAction;
};
class ResourceSettingUpgradeRarityView final : public TViewMono {
public:
    Ref<InputField> amountInputField;
    Ref<Slider> amountSlider;
    Ref<Button> addButton, minusButton;
    Ref<Image> resourceIcon;
    Ref<Text> resourceNameText;
    REFLECT(ResourceSettingUpgradeRarityView, amountInputField, amountSlider, addButton, minusButton, resourceIcon,
            resourceNameText)
};
class ResourceSettingUpgradeRarityPresenter final
    : public BaseUIItemPresenter<ResourceSettingUpgradeRarityView, ResourceSettingUpgradeRarityModel> {
public:
    explicit ResourceSettingUpgradeRarityPresenter(const AssetService& assets) : assets(assets) {}
    void BindData(const ResourceSettingUpgradeRarityModel& model) override;

private:
    const AssetService& assets;
};
class ResourceSettingUpgradeRarityAdapter final
    : public BasicListAdapter<ResourceSettingUpgradeRarityModel, ResourceSettingUpgradeRarityView,
                              ResourceSettingUpgradeRarityPresenter> {};

// The item, its chance, and the total of the added material.
class ItemRarityUpgraderView final : public TViewMono {
public:
    Ref<Text> chanceText, upgradeSuccessText, currentRarityText;
    Ref<Image> itemIcon;
    Ref<HeroUpgradeRequirementAdapter> requirementAdapter;
    Ref<Button> cancelButton, confirmButton;
    REFLECT(ItemRarityUpgraderView, chanceText, upgradeSuccessText, currentRarityText, itemIcon, requirementAdapter,
            cancelButton, confirmButton)
};

// ---- Page

class ItemUpgradeRarityBuildingTabView final : public TViewMono {
public:
    Ref<ItemSalvageArrangeGridAdapter> upgradeMainPickerAdapter;
    Ref<Object> mainWell; // parent of the item list
    Ref<ResourceSettingUpgradeRarityAdapter> resourceSettingUpgradeRarityAdapter;
    Ref<Object> itemRaritySelectorView; // explanation, shown until an item is selected
    Ref<ItemRarityUpgraderView> itemRarityUpgraderView;
    Ref<ItemUpgradingView> itemUpgradingView;
    Ref<SortingFilterTabController> mainPickerSortingFilterTabController;
    REFLECT(ItemUpgradeRarityBuildingTabView, upgradeMainPickerAdapter, mainWell, resourceSettingUpgradeRarityAdapter,
            itemRaritySelectorView, itemRarityUpgraderView, itemUpgradingView, mainPickerSortingFilterTabController)
};

class ItemUpgradeRarityBuildingTabPresenter final : public BaseUIItemPresenter<ItemUpgradeRarityBuildingTabView> {
public:
    ItemUpgradeRarityBuildingTabPresenter(Container& container, ItemRarityUpgradeService& rarities,
                                          const RarityToAttributeBlueprint& rarityRows, const WalletManager& wallet,
                                          InventoryManager& inventory)
        : container(container), rarities(rarities), rarityRows(rarityRows), wallet(wallet), inventory(inventory) {}
    void BindData() override; // starts without a selection
    void Dispose() override;

protected:
    void OnViewReady() override;

private:
    using Items = InventoryItemFilterService::Items;

    Items GetTargets() const; // items whose rarity can be raised
    void ShowPage(bool isChosen) const;
    void ShowMainPicker();
    void ShowTargets(const Items& items);
    void ShowDetail(); // without any material
    void RefreshUpgrader();
    std::string Coloured(Rarity rarity) const;

    const ItemRarityUpgradeCostRecord& CostOf(const std::string& id) const;
    ResourceSettingUpgradeRarityModel::Amount AmountOf(const std::string& id) const;
    void SetResourceAmount(const std::string& id, int amount);
    void ClampSelectedAmounts(); // to what the player owns
    Task<> UpgradeSelectedItem();

    Container& container;
    ItemRarityUpgradeService& rarities;
    const RarityToAttributeBlueprint& rarityRows;
    const WalletManager& wallet;
    InventoryManager& inventory;
    std::shared_ptr<ItemUpgradingPresenter> upgrading;
    std::shared_ptr<Item> selectedMainItem;
    std::optional<ItemRarityUpgradePlan> currentUpgradePlan;
    ItemRarityUpgradeService::SelectedAmounts selectedAmounts;
    bool isUpgrading = false;
    CancelSource lifetime;
};

} // namespace Game
