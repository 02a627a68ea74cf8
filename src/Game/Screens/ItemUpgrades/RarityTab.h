#pragma once
// Tea with Bram: a thing hangs in the steam, and what the player puts into the pot makes it likelier that it comes out
// better. What was put in is gone either way.
//
//     auto page = container.Create<ItemUpgradeRarityBuildingTabPresenter>();
//     page->SetView(*View->rarityUpgradeStarTabView);
//     page->Show();                                    // whenever it is opened; Dispose when it is left

#include "Engine/UI/InputField.h"
#include "Engine/UI/Slider.h"
#include "Game/Screens/HeroScreens/RequirementRows.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"
#include "Game/Screens/InventoryScreens/InventoryTab.h"
#include "Game/Screens/InventoryScreens/ItemPicker.h"
#include "Game/Screens/ItemUpgrades/ItemUpgrading.h"

namespace Game {

// ---- How much of something goes into the pot

struct ResourceSettingUpgradeRarityModel {
    struct Amount {
        int value = 0;
        int maxValue = 0;          // as much as could help alone
        int effectiveMaxValue = 0; // as much as helps beside the others
        bool interactable = true;
    };
    std::string resourceId;
    std::function<Amount()> amount; // as it is now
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

// The thing, its chance, and what goes into the pot in all.
class ItemRarityUpgraderView final : public TViewMono {
public:
    Ref<Text> chanceText, upgradeSuccessText, currentRarityText;
    Ref<Image> itemIcon;
    Ref<HeroUpgradeRequirementAdapter> requirementAdapter;
    Ref<Button> cancelButton, confirmButton;
    REFLECT(ItemRarityUpgraderView, chanceText, upgradeSuccessText, currentRarityText, itemIcon, requirementAdapter,
            cancelButton, confirmButton)
};

// ---- The page

class ItemUpgradeRarityBuildingTabView final : public TViewMono {
public:
    Ref<ItemSalvageArrangeGridAdapter> upgradeMainPickerAdapter;
    Ref<Object> mainWell; // in which it lies
    Ref<ResourceSettingUpgradeRarityAdapter> resourceSettingUpgradeRarityAdapter;
    Ref<Object> itemRaritySelectorView; // somebody who says what this is about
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
    void BindData() override; // nothing is chosen
    void Dispose() override;

protected:
    void OnViewReady() override;

private:
    using Items = InventoryItemFilterService::Items;

    Items GetTargets() const; // what can become rarer
    void ShowPage(bool isChosen) const;
    void ShowMainPicker();
    void ShowTargets(const Items& items);
    void ShowDetail(); // with an empty pot
    void RefreshUpgrader();
    std::string Coloured(Rarity rarity) const;

    const ItemRarityUpgradeCostRecord& CostOf(const std::string& id) const;
    ResourceSettingUpgradeRarityModel::Amount AmountOf(const std::string& id) const;
    void SetResourceAmount(const std::string& id, int amount);
    void ClampSelectedAmounts(); // to what he has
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
};

} // namespace Game
