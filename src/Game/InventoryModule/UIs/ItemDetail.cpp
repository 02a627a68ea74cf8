/*
 * Runs the popup about one item: it shows level, stats and extras, and lets the player upgrade,
 * reroll, put on or take off. BindData draws everything through ShowItem, whose parts read the
 * item afresh from Shown() and can be called again after a change. Upgrade and reroll both await a
 * payment, change the item through the user data, fire the refresh signals and redraw. Meanwhile
 * the popup may have closed or moved on to another item, so both check this after the await.
 */
#include "Game/InventoryModule/UIs/ItemDetail.h"

#include "Engine/Base/Log.h"
#include "Game/Constants/LocalizeKeys.h"
#include "Game/Constants/StaticValue.h"
#include "Game/InventoryModule/Items/InventoryRuntimeDataManager.h"
#include "Game/InventoryModule/Items/InventorySignals.h"
#include "Game/InventoryModule/Items/ItemUpgradeServices.h"
#include "Game/QuestModule/Signals.h"
#include "Game/UIFeatures/Toasts/ToastMessageService.h"
#include "Game/UserData/ItemService.h"
#include "Game/UserData/UserDataManager.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

namespace Texts = StaticValue::Localize;

// Has to run before BindData, because ShowItem uses the card created here. The card comes from the
// container, which supplies its dependencies, and draws into the view embedded in this popup.
void InventoryItemDetailPresenter::OnViewReady() {
    View->btnBackToInventory->OnClick.Add([this] { CloseView(); });
    View->btnUpgrade->OnClick.Add([this] { OnUpgrade().Forget(); });
    View->btnReroll->OnClick.Add([this] { RerollModifer().Forget(); });
    View->btnEquip->OnClick.Add([this] { OnEquip(); });
    card = container.Create<InventoryTabItemPresenter>();
    card->SetView(*View->inventoryTabItemView);
}

Task<> InventoryItemDetailPresenter::BindData(const InventoryItemDetailModel& model) {
    // Locks are positions in the item's list of extras and mean nothing for the next item.
    lockModList.clear();
    const Item& item = Shown();
    Localize(View->txtName, DefaultTable, item.StaticData->Name);
    // The button offers the opposite of the present state: an item that is on gets the red button
    // to take it off.
    Localize(View->txtEquip, DefaultTable, item.IsEquipped ? "txt_Unequipped" : "txt_Equip");
    View->btnEquip->Owner().Get<Image>()->Sprite = item.IsEquipped ? View->btnRed : View->btnGreen;
    View->btnEquip->Owner().SetActive(!model.DisableFunction);
    View->btnUpgrade->Owner().SetActive(!model.DisableUpgrade);
    View->btnRerollAds->Owner().SetActive(false); // until the shop sells it
    View->abilityContainer->SetActive(false);
    ShowItem();
    return {};
}

void InventoryItemDetailPresenter::ShowItem() {
    Localize(View->txtLevel, DefaultTable, Texts::LevelFormat, Shown().CurrentLevel);
    card->Show({.InventoryItem = Model->InventoryItem, .isDetail = true});
    ShowUpgrade();
    ShowStats();
    ShowModifiers();
}

// ---- The next level

bool InventoryItemDetailPresenter::HasNextLevel() const {
    // An item whose upgrade id has no table cannot be improved at all. Otherwise the table ends
    // the climb: at level 5 there must be a row for level 6.
    const auto* table = levels.TryGetValue(Shown().StaticData->UpgradeId);
    return table && table->requirementsRecords.contains(Shown().CurrentLevel + 1);
}

// A limit of the player, independent of the table. With a cap of 20 an item at level 20 stops,
// even if the table has a row for 21.
bool InventoryItemDetailPresenter::IsCapReached() const { return Shown().CurrentLevel >= user.GetTotalItemLevelCap(); }

std::vector<CostRecord> InventoryItemDetailPresenter::UpgradeCost() const {
    if (!HasNextLevel() || IsCapReached()) return {};
    const ItemRecord& record = *Shown().StaticData;
    // Rows are keyed by the level to be reached, so going from 4 to 5 asks for the cost of level
    // 5.
    return items.GetUpgradeCost(record.CounterType, Shown().CurrentLevel + 1, record.UpgradeId);
}

void InventoryItemDetailPresenter::ShowUpgrade() {
    const bool isLast = !HasNextLevel() || IsCapReached();
    const auto cost = UpgradeCost();
    View->upgradeCostAdapter->Show(cost, transactions);
    Localize(View->upgradeButtonText, DefaultTable, isLast ? "txt_MaxLevel" : "txt_Upgrade");
    // At the top it can be pressed all the same, and says why.
    View->btnUpgrade->Interactable = !isPaying && (isLast || transactions.VerifyCosts(cost));
}

Task<> InventoryItemDetailPresenter::OnUpgrade() {
    // The popup can show an item that the player does not own, and such an item is never paid for.
    if (isPaying || !inventory.HaveItem(Shown().Id)) co_return;
    if (!HasNextLevel()) co_return toasts.ShowText(Texts::ToastMesAlreadyMaxLevel);
    if (IsCapReached()) co_return toasts.ShowText(Texts::ToastMesLevelCapReached);
    isPaying = true;
    View->btnUpgrade->Interactable = false;
    // Keeps the item alive during the payment and tells afterwards whether it is still the one
    // shown.
    const auto item = Model->InventoryItem;
    try {
        co_await pay.MakePayments(UpgradeCost(), StaticValue::Location::UpgradeItem);
        user.UpgradeItem(item->Id);
        FireUpgradeRefreshSignals(Signals());
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        // A payment that fails throws before UpgradeItem is reached, so the level stays. The code
        // below still runs and brings the button back, whereas a cancellation is passed on to the
        // caller.
        Log::Info("{0} stays at its level: {1}", item->Id, error.what());
    }
    // Cleared before ShowUpgrade, which keeps the button disabled as long as this is set.
    isPaying = false;
    if (!View) co_return;
    // Its button may have been drawn while isPaying was set, so it alone needs drawing again.
    if (Model->InventoryItem != item) co_return ShowUpgrade(); // another one is shown by now
    const std::vector<StatsItemModel> before = numbers;
    Localize(View->txtLevel, DefaultTable, Texts::LevelFormat, item->CurrentLevel);
    card->Show({.InventoryItem = item, .isDetail = true});
    ShowUpgrade();
    ShowModifiers();
    // The numbers count up where they stand.
    const StatDictionary& now = item->GetCurrentStatsDict();
    // ShowStats would replace the rows, so only the values of the existing ones are set. A stat
    // that was not listed before gets its row at the next ShowStats.
    for (const StatsItemModel& row : before) {
        if (auto value = now.find(row.StatName); value != now.end()) row.StatValue->Set(value->second);
    }
}

// ---- Numbers

void InventoryItemDetailPresenter::ShowStats() {
    Item& item = Shown();
    numbers.clear();
    auto add = [&](Name name, int priority, bool isPercentage) {
        StatsItemModel row{.Priority = priority, .StatName = name, .IsPercentage = isPercentage};
        row.StatValue->Set(item.GetCurrentStatsDict()[name]);
        numbers.push_back(std::move(row));
    };
    // A weapon lists its visible stats that are not zero. Other items list their main stat and
    // their sub stats, and use the character's percentage flag instead of the weapon's.
    if (item.StaticData->ItemType == Blueprints::ItemType::Weapon) {
        for (const auto& [name, value] : item.GetCurrentStatsDict()) {
            const StatRecord* stat = stats.TryGetValue(name.ToString());
            if (stat && !stat->IsHidden && value != 0) add(name, stat->Priority, stat->IsPercentageStatWeapon);
        }
    } else {
        add(item.StaticData->MainStat, 10, stats.GetDataById(item.StaticData->MainStat).IsPercentageStatCharacter);
        for (const auto& [name, base] : item.BaseSubStats) {
            const StatRecord& stat = stats.GetDataById(name.ToString());
            add(name, stat.Priority, stat.IsPercentageStatCharacter);
        }
    }
    // Highest priority first. The sort is stable and the main stat was added first with 10, so it
    // stays ahead of a sub stat that also has 10: main 10, then 3, 10 and 7 become main 10, 10, 7,
    // 3.
    std::ranges::stable_sort(numbers, std::greater(), &StatsItemModel::Priority);
    View->itemStatAdapter->InitItemAdapter(numbers);
}

// ---- Extras

std::vector<CostRecord> InventoryItemDetailPresenter::RerollCost() const {
    // The price depends on the number of locks. With four extras and two locked it is looked up
    // for 2; with all four locked it is looked up for -1 instead of 4.
    const int locked = static_cast<int>(lockModList.size());
    return items.GetRerollCost(Shown().StaticData->CounterType, StaticValue::RerollType::Normal,
                               locked == static_cast<int>(Shown().Modifiers.size()) ? -1 : locked);
}

void InventoryItemDetailPresenter::ShowModifiers() {
    const auto& rolled = Shown().Modifiers;
    std::vector<ModifierStatItemModel> rows;
    for (int i = 0; i < static_cast<int>(rolled.size()); ++i) {
        const ItemModifierRecord& record = modifiers.GetDataById(rolled[i].Id);
        // The record is passed as a pointer into the blueprint table, which has to outlive the
        // rows.
        rows.push_back({.Index = i,
                        .Level = rolled[i].PoolLevel,
                        .Record = &record,
                        .StateValue = record.GetLevelValue(rolled[i].Level),
                        .IsLock = Contains(lockModList, i),
                        .OnLockModifier = [this](int index) {
                            // Nothing erased means that the extra was not locked, so it is locked
                            // now; a second press frees it. The redraw updates the lock marks and
                            // also the price, which depends on them.
                            if (std::erase(lockModList, index) == 0) lockModList.push_back(index);
                            ShowModifiers();
                        }});
    }
    View->modifierStatAdapter->InitItemAdapter(std::move(rows));
    View->btnReroll->Owner().SetActive(!rolled.empty());
    View->nornalCostAdapter->Show(rolled.empty() ? std::vector<CostRecord>() : RerollCost(), transactions);
}

Task<> InventoryItemDetailPresenter::RerollModifer() {
    if (isPaying || !inventory.HaveItem(Shown().Id)) co_return;
    // Shared with OnUpgrade, so one payment at a time runs from this popup.
    isPaying = true;
    const auto item = Model->InventoryItem;
    try {
        co_await pay.MakePayments(RerollCost(), StaticValue::Location::RerollItemModifier);
        user.RerollItemModifiers(item->Id, lockModList, true);
        Signals().Fire(
            TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::ReRollWeaponModifier, {item->Id}, 1});
        FireUpgradeRefreshSignals(Signals());
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Info("{0} keeps its extras: {1}", item->Id, error.what());
    }
    isPaying = false;
    // New extras can change the stats, so the same item is drawn in full. Another item was not
    // touched and only needs its upgrade button back.
    if (View) Model->InventoryItem == item ? ShowItem() : ShowUpgrade();
}

// ---- On and off

void InventoryItemDetailPresenter::OnEquip() {
    const Item& item = Shown();
    if (item.IsEquipped) {
        // The list can hold empty places, hence the check before the id is compared.
        auto holder = std::ranges::find_if(runtime.BackPackItemsList,
                                           [&](const auto& one) { return one && one->ItemData.Id == item.Id; });
        if (holder != runtime.BackPackItemsList.end()) {
            (*holder)->ReturnToStorage();
        } else { // the backpack is not in sight
            // Without a holder to return, the data is changed directly, and the screens and
            // abilities are told by the signals below.
            user.RemoveItemFromBackpack(item.Id);
            inventory.ChangeItemEquipState(item.Id, false);
            Signals().Fire<RefreshInventorySignal>();
            Signals().Fire<RefreshCharacterTabSignal>();
            Signals().Fire<TriggerInventoryAbilitySignal>();
        }
    } else if (runtime.BackpackGridTransform && !runtime.InventoryMap.empty() && inventory.HaveItem(item.Id)) {
        // Putting on needs a grid and a filled map, because the item has to find a free place
        // there. Without them nothing is placed and the popup just closes.
        map.CreateHolderView({item.Id, item.BlueprintId, ItemRotation::Up, -1}, runtime.BackpackGridTransform)
            .SnapToAvailablePosition();
    }
    CloseView();
}

} // namespace Game
