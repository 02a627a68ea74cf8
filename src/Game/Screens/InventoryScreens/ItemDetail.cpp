#include "Game/Screens/InventoryScreens/ItemDetail.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Entities/Worlds.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Screens/InventoryModule/InventoryRuntimeDataManager.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"
#include "Game/Screens/InventoryScreens/ModifierPopups.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

namespace Texts = StaticValue::Localize;

namespace {
// The card of a list is as high as its rows; of more than that many the others are scrolled to.
void FitCard(const RecycledList& list, int mostRows) {
    const auto& own = list.Owner().Require<RectTransform>();
    const int rows = std::min((list.Count() + list.CellsPerRow - 1) / list.CellsPerRow, mostRows);
    auto& card = *own.Parent();
    card.SetHeight(card.Height() - own.Height() + static_cast<float>(rows) * list.ItemSize);
}
} // namespace

void InventoryItemDetailPresenter::OnViewReady() {
    View->btnBackToInventory->OnClick.Add([this] { OnBackToInventory(); });
    InitButton();
    card = container.Create<InventoryTabItemPresenter>();
    card->SetView(*View->inventoryTabItemView);
    View->paggingController->Follow(*View->abilityPagAdapter);
}

void InventoryItemDetailPresenter::InitButton() {
    View->btnUpgrade->OnClick.Add([this] { OnUpgrade().Forget(); });
    View->btnReroll->OnClick.Add([this] { RerollModifer().Forget(); });
    View->btnRerollAds->OnClick.Add([this] { RerollModifierByAds(); });
    View->btnEquip->OnClick.Add([this] { OnEquip(); });
    View->btnTwin->OnClick.Add([this] { Signals().Fire(DeepLinkSignal{"to_salvage"}); });
}

void InventoryItemDetailPresenter::OnBackToInventory() {
    Signals().Fire(CreateItemViewPermissionSignal{true});
    CloseView();
}

Task<> InventoryItemDetailPresenter::BindData(const InventoryItemDetailModel& model) {
    lockModList.clear();
    const Item& item = Shown();
    Localize(View->txtName, DefaultTable, item.StaticData->Name);
    Localize(View->txtEquip, DefaultTable, item.IsEquipped ? "txt_Unequipped" : "txt_Equip");
    View->btnEquip->Owner().Get<Image>()->Sprite = item.IsEquipped ? View->btnRed : View->btnGreen;
    View->btnEquip->Owner().SetActive(!model.DisableFunction);
    View->btnUpgrade->Owner().SetActive(!model.DisableUpgrade);
    View->btnTwin->Owner().SetActive(!model.DisableFunction && HasTwin());
    View->StarMonoController->SetupStar(item.InitialLevel);
    std::vector<CounterIconModel> traits;
    for (const std::string& trait : item.StaticData->Traits) {
        if (!trait.empty() && !std::ranges::count(traits, trait, &CounterIconModel::type)) traits.push_back({trait});
    }
    View->synergyIconAdapter->InitItemAdapter(std::move(traits));
    ShowAbilities();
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

// The first one is the blow itself.
void InventoryItemDetailPresenter::ShowAbilities() {
    std::vector<AbilityPageItemModel> pages;
    if (Shown().StaticData->ItemType == Blueprints::ItemType::Weapon) {
        for (const WeaponAbilityRecord& ability : assets.GetWeaponAbilityRecords(Shown().BlueprintId))
            pages.push_back({ability.WeaponAbilityName, ability.WeaponAbilityLevel});
    }
    if (!pages.empty()) pages.erase(pages.begin());
    for (const AbilityIdToLevel& own : Shown().GetAllAbilities()) pages.push_back({own.AbilityId, own.Level});
    for (const std::string& id : Shown().StaticData->InventoryAbilities) {
        const InventoryRuleRecord& rule = rules.GetDataById(id);
        for (const auto& [name, effect] : rule.Effects) {
            for (const auto& [ability, level] : effect.AbilityIds) pages.push_back({ability, level, rule.Description});
        }
    }
    View->abilityContainer->SetActive(!pages.empty());
    View->abilityPagAdapter->InitItemAdapter(std::move(pages));
}

// ---- The next level

bool InventoryItemDetailPresenter::HasNextLevel() const {
    const auto* table = levels.TryGetValue(Shown().StaticData->UpgradeId);
    return table && table->requirementsRecords.contains(Shown().CurrentLevel + 1);
}

bool InventoryItemDetailPresenter::IsCapReached() const {
    return Shown().CurrentLevel >= unlocks.GetTotalItemLevelCap();
}

// Another one lies around.
bool InventoryItemDetailPresenter::HasTwin() const {
    return inventory.HaveItem(Shown().Id) && std::ranges::any_of(user.GetSpareItems(), [&](const auto& item) {
               return item->BlueprintId == Shown().BlueprintId && item->Id != Shown().Id;
           });
}

std::vector<CostRecord> InventoryItemDetailPresenter::UpgradeCost() const {
    if (!HasNextLevel() || IsCapReached()) return {};
    const ItemRecord& record = *Shown().StaticData;
    return items.GetUpgradeCost(record.CounterType, Shown().CurrentLevel + 1, record.UpgradeId);
}

void InventoryItemDetailPresenter::ShowUpgrade() {
    const bool isLast = !HasNextLevel() || IsCapReached();
    const auto cost = UpgradeCost();
    View->upgradeCostAdapter->Owner().SetActive(!cost.empty());
    View->upgradeCostAdapter->Show(cost, transactions);
    Localize(View->upgradeButtonText, DefaultTable, isLast ? "txt_MaxLevel" : "txt_Upgrade");
    MakeGolden(*View->btnUpgrade, *View->upgradeButtonText, !isLast);
    View->upgradeButtonText->VerticalAlign = cost.empty() ? EVerticalAlign::Middle : EVerticalAlign::Top;
    // At the top it can be pressed all the same, and says why.
    const bool canPay = transactions.VerifyCosts(cost);
    View->btnUpgrade->Interactable = !isPaying && (isLast || canPay);
    if (Object* mark = View->notificationBagItemView->Find("objIcon")) mark->SetActive(!isLast && canPay);
}

Task<> InventoryItemDetailPresenter::OnUpgrade() {
    if (isPaying || !inventory.HaveItem(Shown().Id)) co_return;
    if (!HasNextLevel()) co_return toasts.ShowText(Texts::ToastMesAlreadyMaxLevel);
    if (IsCapReached()) co_return toasts.ShowText(Texts::ToastMesLevelCapReached);
    isPaying = true;
    View->btnUpgrade->Interactable = false;
    const auto item = Model->InventoryItem;
    bool isBetter = false;
    try {
        co_await pay.MakePayments(UpgradeCost(), StaticValue::Location::UpgradeItem);
        user.UpgradeItem(item->Id);
        isBetter = true;
        FireUpgradeRefreshSignals(Signals());
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Info("{0} stays at its level: {1}", item->Id, error.what());
    }
    if (isBetter && View && Model->InventoryItem == item) {
        Localize(View->txtLevel, DefaultTable, Texts::LevelFormat, item->CurrentLevel);
        card->Show({.InventoryItem = item, .isDetail = true});
        ShowUpgrade();
        ShowModifiers();
        Tween::PunchScale(View->inventoryTabItemView->Owner(), {0.12f, 0.12f, 0}, 0.3f).SetUnscaled();
        co_await RefreshStatValues(item);
    }
    isPaying = false;
    if (View) ShowUpgrade();
}

// They count up where they stand, one after the other.
Task<> InventoryItemDetailPresenter::RefreshStatValues(std::shared_ptr<Item> item) {
    const std::vector<StatsItemModel> rows = numbers;
    const float pause = View->statAnimStagger;
    bool isChanged = false;
    for (const StatsItemModel& row : rows) {
        const auto& now = item->GetCurrentStatsDict();
        auto value = now.find(row.StatName);
        if (value == now.end() || std::abs(value->second - row.StatValue->Get()) < 0.001f) continue;
        row.StatValue->Set(value->second);
        isChanged = true;
        co_await Delay(pause);
    }
    if (isChanged) co_await Delay(pause + 0.2f);
}

// ---- Numbers

void InventoryItemDetailPresenter::ShowStats() {
    Item& item = Shown();
    numbers.clear();
    auto add = [&](Name name, int priority, bool isPercentage, float value, float bonus = 0) {
        StatsItemModel row{.Priority = priority, .StatName = name, .IsPercentage = isPercentage, .StatBonus = bonus};
        row.StatValue->Set(value);
        numbers.push_back(std::move(row));
    };
    auto addOfWeapon = [&](Name name, float value, float bonus) {
        const StatRecord* stat = stats.TryGetValue(name.ToString());
        if (stat && !stat->IsHidden && (value != 0 || bonus != 0))
            add(name, stat->Priority, stat->IsPercentageStatWeapon, value, bonus);
    };
    const World* world = DefaultWorld();
    if (item.StaticData->ItemType == Blueprints::ItemType::Weapon) {
        // One in the hero's hands shows what he makes of it.
        const auto* inHand = world && item.IsEquipped ? world->Find<StatHashMap>(item.ItemEntity) : nullptr;
        if (inHand) {
            for (const auto& [name, stat] : inHand->Value)
                addOfWeapon(name, stat.BaseValue, stat.CurrentValue() - stat.BaseValue);
        } else {
            for (const auto& [name, value] : item.GetCurrentStatsDict()) addOfWeapon(name, value, 0);
        }
    } else {
        const StatDictionary& now = item.GetCurrentStatsDict();
        auto valueOf = [&](Name name) { return now.contains(name) ? now.at(name) : 0; };
        const Name main = item.StaticData->MainStat;
        add(main, 10, stats.GetDataById(item.StaticData->MainStat).IsPercentageStatCharacter, valueOf(main));
        for (const auto& [name, base] : item.BaseSubStats) {
            const StatRecord& stat = stats.GetDataById(name.ToString());
            add(name, stat.Priority, stat.IsPercentageStatCharacter, valueOf(name));
        }
    }
    std::ranges::stable_sort(numbers, std::greater(), &StatsItemModel::Priority);
    View->itemStatAdapter->InitItemAdapter(numbers);
    FitCard(*View->itemStatAdapter, 4);
}

// ---- Extras

void InventoryItemDetailPresenter::ShowModifiers() {
    const bool hasAny = !Shown().Modifiers.empty();
    View->modifierStatAdapter->InitItemAdapter(RowsOfModifiers(Shown(), modifiers, lockModList, [this](int index) {
        if (std::erase(lockModList, index) == 0) lockModList.push_back(index);
        ShowModifiers();
    }));
    View->extras->SetActive(hasAny);
    FitCard(*View->modifierStatAdapter, 3);
    View->btnReroll->Owner().SetActive(hasAny);
    View->nornalCostAdapter->Show(hasAny ? rerolls.GetCost(Shown(), lockModList) : std::vector<CostRecord>(),
                                  transactions);
    ShowAdsButton();
}

std::shared_ptr<ExchangePackageData> InventoryItemDetailPresenter::RerollAdsPackage() const {
    if (!shop || params.RerollModifierAdsPackageId.empty()) return nullptr;
    auto package = shop->QueryExchangePackage(params.RerollModifierAdsPackageId);
    PurchaseOptionData* option = nullptr;
    const bool isOffered = package && package->IsUnlocked && !package->IsExpired() &&
                           shop->TryGetPossiblePurchaseOptions(package, 1, option) &&
                           std::ranges::count(option->Record->Costs, PaymentTypes::Ads, &CostRecord::PaymentType) > 0;
    return isOffered ? package : nullptr;
}

void InventoryItemDetailPresenter::ShowAdsButton() const {
    if (!View) return;
    const bool isMine = !Shown().Modifiers.empty() && inventory.HaveItem(Shown().Id);
    View->btnRerollAds->Interactable = true;
    View->btnRerollAds->Owner().SetActive(isMine && RerollAdsPackage());
}

// It costs nothing but the film. He gets it for the item and the locks that he has seen when he began to watch.
void InventoryItemDetailPresenter::RerollModifierByAds() {
    const auto package = RerollAdsPackage();
    if (!package) return ShowAdsButton();
    View->btnRerollAds->Interactable = false;
    const auto item = Model->InventoryItem;
    // The popup may have gone with its scene by then.
    auto apply = [this, page = View, &inventory = inventory, item, locked = lockModList](const TransactionResult&) {
        auto* services = InjectionUtils::GetCurrentContainer().TryResolve<ItemRerollService>();
        if (services && inventory.HaveItem(item->Id)) services->Apply(item->Id, locked);
        if (page) Model->InventoryItem == item ? ShowItem() : ShowUpgrade();
    };
    shop->PurchaseExchangePackage(package, 1, apply, [this, page = View](const Error&) {
        if (page) ShowAdsButton();
    });
}

Task<> InventoryItemDetailPresenter::RerollModifer() {
    if (isPaying) co_return;
    isPaying = true;
    const auto item = Model->InventoryItem;
    co_await rerolls.Reroll(item->Id, lockModList);
    isPaying = false;
    if (View) Model->InventoryItem == item ? ShowItem() : ShowUpgrade();
}

// ---- On and off

void InventoryItemDetailPresenter::OnEquip() {
    const Item& item = Shown();
    if (item.IsEquipped) {
        auto holder = std::ranges::find_if(runtime.BackPackItemsList,
                                           [&](const auto& one) { return one && one->ItemData.Id == item.Id; });
        if (holder != runtime.BackPackItemsList.end()) {
            (*holder)->ReturnToStorage();
        } else { // the backpack is not in sight
            user.RemoveItemFromBackpack(item.Id);
            inventory.ChangeItemEquipState(item.Id, false);
            Signals().Fire<RefreshInventorySignal>();
            Signals().Fire<RefreshCharacterTabSignal>();
            Signals().Fire<TriggerInventoryAbilitySignal>();
        }
    } else if (runtime.BackpackGridTransform && !runtime.InventoryMap.empty() && inventory.HaveItem(item.Id)) {
        map.CreateHolderView({item.Id, item.BlueprintId, ItemRotation::Up, -1}, runtime.BackpackGridTransform)
            .SnapToAvailablePosition();
    }
    CloseView();
}

// ---- Only to be looked at

void ShowItemDetailViewPresenter::OnViewReady() {
    InventoryItemDetailPresenter::OnViewReady();
    Details().btnSeeList->OnClick.Add([this] {
        Screens().OpenScreen<StatsModifyListPopupPresenter>(StatsModifyListModel{Model->InventoryItem}).Forget();
    });
}

Task<> ShowItemDetailViewPresenter::BindData(const InventoryItemDetailModel& model) {
    co_await InventoryItemDetailPresenter::BindData(model);
    View->btnUpgrade->Owner().SetActive(false);
    View->btnEquip->Owner().SetActive(false);
    Details().objSeeList->SetActive(true);
    Localize(Details().txtTotal, DefaultTable, "item_up_to_extras", items.GetTotalModifierCount(Shown()));
}

} // namespace Game
