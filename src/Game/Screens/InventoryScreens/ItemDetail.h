/*
 * Declares the details popup for one item in two forms that share a view base and a presenter
 * base. The base presenter reads the item from its model, keeps child presenters for the card,
 * stats, abilities and modifiers, and holds references to the services behind upgrading, rerolling
 * and equipping. The derived form reuses the constructor but replaces the hooks for the buttons
 * and for going back, so it shows an item without those actions. The model's item must be set,
 * because it is dereferenced without a null check.
 */
#pragma once
// Item details popup, with upgrade, reroll and equip buttons for the player's own items.
//
//     screens.OpenScreen<InventoryItemDetailPresenter>(InventoryItemDetailModel{item}).Forget();
//     screens.OpenScreen<ShowItemDetailViewPresenter>(InventoryItemDetailModel{reward}).Forget();    // not owned yet

#include "Game/Screens/InventoryModule/InventoryMapController.h"
#include "Game/Screens/InventoryScreens/AbilityPages.h"
#include "Game/Screens/InventoryScreens/InventoryTab.h"
#include "Game/Screens/InventoryScreens/ItemNumbers.h"
#include "Game/Screens/InventoryScreens/SynergyBar.h"
#include "Game/Screens/Widgets/PaggingController.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class ItemLevelUpgradeService;

// The fields are filled by position, as in {shown, true, true} from the item picker, so their
// order is part of the interface. With the defaults neither group of buttons is hidden.
struct InventoryItemDetailModel {
    std::shared_ptr<Item> InventoryItem;
    bool DisableFunction = false, DisableUpgrade = false; // hides the equip buttons, the upgrade buttons
};

class InventoryItemDetailView : public BaseView {
public:
    Ref<Button> btnBackToInventory, btnUpgrade, btnReroll, btnRerollAds, btnEquip;
    Ref<Button> btnTwin; // shown when there are two of a kind: opens the star upgrade
    Ref<Text> upgradeButtonText, txtLevel, txtName, txtEquip;
    Ref<InventoryTabItemView> inventoryTabItemView;
    Ref<ModifierStatAdapter> modifierStatAdapter;
    Ref<UpgradeCostAdapter> upgradeCostAdapter, nornalCostAdapter;
    Ref<ItemStatAdapter> itemStatAdapter;
    // The type is qualified because the field has the same name, which hides the type inside this
    // class.
    Ref<Game::StarMonoController> StarMonoController;
    Ref<AbilityPagAdapter> abilityPagAdapter;
    Ref<PaggingController> paggingController;
    Ref<CounterIconAdapter> synergyIconAdapter;
    Ref<Object> abilityContainer, extras; // containers, hidden without content
    Ref<Object> notificationBagItemView;  // notice badge: the item can be upgraded
    Name btnGreen = "button_leaf", btnRed = "button_brick";
    float statAnimStagger = 0.1f; // seconds between the stats that count up after an upgrade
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
    // If this is a coroutine, its frame holds just the reference, so the model has to outlive the
    // task when it is read after a suspension.
    Task<> BindData(const InventoryItemDetailModel& model) override;

protected:
    virtual void InitButton(); // sets what the buttons do
    virtual void OnBackToInventory();
    // Hands out the shared item itself, not a copy: changes made through it are seen by the other
    // holders of the pointer.
    Item& Shown() const { return *Model->InventoryItem; }

    // Declared before the private references and therefore initialised first, which is the order
    // the constructor's list follows.
    ItemService& items;

private:
    bool HasTwin() const;
    void ShowItem();
    void ShowProgress(); // updates everything but the stats, which are counted up
    void ShowUpgrade();
    void ShowExtras();
    void ShowFilm(); // button of the reroll for an advertisement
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
    // The constructor leaves these four presenters null; they have to be created before they are
    // used.
    std::shared_ptr<InventoryTabItemPresenter> card;
    std::shared_ptr<ItemStatsPresenter> numbers;
    std::shared_ptr<ItemAbilitiesPresenter> abilities;
    std::shared_ptr<ItemExtrasPresenter> extras;
    bool isPaying = false;
};

// ---- Details of an item that isn't owned: no actions

class ShowDetailView final : public InventoryItemDetailView {
public:
    Ref<Object> objSeeList;
    Ref<Button> btnSeeList;
    Ref<Text> txtTotal;
    REFLECT_DERIVED(ShowDetailView, InventoryItemDetailView, objSeeList, btnSeeList, txtTotal)
};
class ShowItemDetailViewPresenter final : public InventoryItemDetailPresenter {
public:
    // Hides the base's Info rather than overriding it. A static member is chosen by the type that
    // is named, so code has to name this class to get the ShowDetailView address.
    static constexpr PopupInfo Info{.Address = "ShowDetailView", .IsEnableBlur = false, .IsOverlay = true};
    using InventoryItemDetailPresenter::InventoryItemDetailPresenter;

    void OnViewReady() override;
    Task<> BindData(const InventoryItemDetailModel& model) override;

private:
    // Private here, yet calls through the base still arrive, since access is checked against the
    // type used for the call.
    void InitButton() override {}
    void OnBackToInventory() override { CloseView(); }
    // The base knows the view by its base type. A cast to a reference throws std::bad_cast if the
    // loaded view isn't a ShowDetailView.
    ShowDetailView& Details() const { return dynamic_cast<ShowDetailView&>(*View); }
};

} // namespace Game
