#pragma once
// One item from close by: what it is and does, and what can be made of it.
//
//     screens.OpenScreen<InventoryItemDetailPresenter>(InventoryItemDetailModel{item}).Forget();
//     screens.OpenScreen<ShowItemDetailViewPresenter>(InventoryItemDetailModel{reward}).Forget();  // one he may get

#include "Game/Screens/InventoryModule/InventoryMapController.h"
#include "Game/Screens/InventoryScreens/AbilityPages.h"
#include "Game/Screens/InventoryScreens/InventoryTab.h"
#include "Game/Screens/InventoryScreens/ItemNumbers.h"
#include "Game/Screens/InventoryScreens/SynergyBar.h"
#include "Game/Screens/Widgets/PaggingController.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class ItemLevelUpgradeService;

struct InventoryItemDetailModel {
    std::shared_ptr<Item> InventoryItem;
    bool DisableFunction = false, DisableUpgrade = false; // it cannot be put on, or improved, from here
};

class InventoryItemDetailView : public BaseView {
public:
    Ref<Button> btnBackToInventory, btnUpgrade, btnReroll, btnRerollAds, btnEquip;
    Ref<Button> btnTwin; // there are two of a kind: leads to where they become a better one
    Ref<Text> upgradeButtonText, txtLevel, txtName, txtEquip;
    Ref<InventoryTabItemView> inventoryTabItemView;
    Ref<ModifierStatAdapter> modifierStatAdapter;
    Ref<UpgradeCostAdapter> upgradeCostAdapter, nornalCostAdapter;
    Ref<ItemStatAdapter> itemStatAdapter;
    Ref<Game::StarMonoController> StarMonoController;
    Ref<AbilityPagAdapter> abilityPagAdapter;
    Ref<PaggingController> paggingController;
    Ref<CounterIconAdapter> synergyIconAdapter;
    Ref<Object> abilityContainer, extras; // there is room for what it has
    Ref<Object> notificationBagItemView;  // it can be improved now
    Name btnGreen = "button_leaf", btnRed = "button_brick";
    float statAnimStagger = 0.1f; // seconds from number to number after an upgrade
    REFLECT_DERIVED(InventoryItemDetailView, BaseView, btnBackToInventory, btnUpgrade, btnReroll, btnRerollAds,
                    btnEquip, btnTwin, upgradeButtonText, txtLevel, txtName, txtEquip, inventoryTabItemView,
                    modifierStatAdapter, upgradeCostAdapter, nornalCostAdapter, itemStatAdapter, StarMonoController,
                    abilityPagAdapter, paggingController, synergyIconAdapter, abilityContainer, extras,
                    notificationBagItemView, btnGreen, btnRed, statAnimStagger)
};

class InventoryItemDetailPresenter : public BasePopupPresenter<InventoryItemDetailView, InventoryItemDetailModel> {
public:
    static constexpr PopupInfo Info{.Address = "InventoryItemDetailView", .IsEnableBlur = false, .IsOverlay = true};

    InventoryItemDetailPresenter(Container& container, InventoryMapController& map, const InventoryManager& inventory,
                                 const UserDataManager& user, ItemService& items, ItemLevelUpgradeService& upgrades,
                                 ItemRerollService& rerolls, const TransactionManager& transactions)
        : items(items), container(container), map(map), inventory(inventory), user(user), upgrades(upgrades),
          rerolls(rerolls), transactions(transactions) {}

    void OnViewReady() override;
    Task<> BindData(const InventoryItemDetailModel& model) override;

protected:
    virtual void InitButton(); // what can be done with it
    virtual void OnBackToInventory();
    Item& Shown() const { return *Model->InventoryItem; }

    ItemService& items;

private:
    bool HasTwin() const;
    void ShowItem();
    void ShowProgress(); // all that it gains by a level but its numbers: they count up
    void ShowUpgrade();
    void ShowExtras();
    void ShowMeans() const;
    Task<> OnUpgrade();
    Task<> RerollModifer();
    void RerollModifierByAds();
    void OnEquip();

    Container& container;
    InventoryMapController& map;
    const InventoryManager& inventory;
    const UserDataManager& user;
    ItemLevelUpgradeService& upgrades;
    ItemRerollService& rerolls;
    const TransactionManager& transactions;
    std::shared_ptr<InventoryTabItemPresenter> card;
    std::shared_ptr<ItemStatsPresenter> numbers;
    std::shared_ptr<ItemAbilitiesPresenter> abilities;
    std::shared_ptr<ItemExtrasPresenter> extras;
    bool isPaying = false;
};

// ---- An item that he does not own, or not yet: nothing can be done with it

class ShowDetailView final : public InventoryItemDetailView {
public:
    Ref<Object> objSeeList;
    Ref<Button> btnSeeList;
    Ref<Text> txtTotal;
    REFLECT_DERIVED(ShowDetailView, InventoryItemDetailView, objSeeList, btnSeeList, txtTotal)
};
class ShowItemDetailViewPresenter final : public InventoryItemDetailPresenter {
public:
    static constexpr PopupInfo Info{.Address = "ShowDetailView", .IsEnableBlur = false, .IsOverlay = true};
    using InventoryItemDetailPresenter::InventoryItemDetailPresenter;

    void OnViewReady() override;
    Task<> BindData(const InventoryItemDetailModel& model) override;

private:
    void InitButton() override {}
    void OnBackToInventory() override { CloseView(); }
    ShowDetailView& Details() const { return dynamic_cast<ShowDetailView&>(*View); }
};

} // namespace Game
