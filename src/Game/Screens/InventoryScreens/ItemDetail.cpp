/*
 * Runs the item detail popup: it shows an item's level, stats, abilities and modifiers, and starts
 * upgrades, rerolls and equipping. BindData sets up what stays fixed while the popup shows an
 * item, then calls ShowItem, which redraws the rest through ShowProgress, ShowUpgrade and
 * ShowExtras. Upgrade and reroll are coroutines that share the isPaying flag, so neither starts
 * while the other waits, and both redraw through ShowItem when they finish.
 * ShowItemDetailViewPresenter reuses all this for a variant without upgrade and equip buttons.
 */
#include "Game/Screens/InventoryScreens/ItemDetail.h"

#include "Engine/Async/Timers.h"
#include "Engine/UI/EventSystem.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"
#include "Game/Screens/InventoryScreens/ModifierPopups.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

namespace {
// Fits a card's height to its rows; beyond `mostRows` the list scrolls.
void FitCard(const RecycledList& list, int mostRows) {
    const auto& own = list.Owner().Require<RectTransform>();
    // Rounds up to full rows: 5 entries at 2 per row give (5 + 1) / 2 = 3. An empty list gives 0.
    const int rows = std::min((list.Count() + list.CellsPerRow - 1) / list.CellsPerRow, mostRows);
    auto& card = *own.Parent();
    // Swaps the list's current height for the wanted one and keeps the rest of the card. A card of
    // 500 with a list of 200 and 3 rows of 60 becomes 480. Repeated calls rely on the list's
    // height following the card's; otherwise the difference would be applied again.
    card.SetHeight(card.Height() - own.Height() + static_cast<float>(rows) * list.ItemSize);
}
} // namespace

void InventoryItemDetailPresenter::OnViewReady() {
    View->btnBackToInventory->OnClick.Add([this] { OnBackToInventory(); });
    InitButton();
    MakePart(container, card, *View->inventoryTabItemView);
    MakePart(container, numbers, *View->itemStatAdapter);
    MakePart(container, abilities, *View->abilityPagAdapter);
    MakePart(container, extras, *View->modifierStatAdapter);
    // The modifier list also works with widgets outside its own adapter, so they are handed over
    // before ShowExtras first shows it.
    extras->Price = View->nornalCostAdapter;
    extras->Rerolls = {View->btnReroll, View->btnRerollAds};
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
    // The backpack tab reacts to this by removing its dark background and showing the unlock
    // button again.
    Signals().Fire(CreateItemViewPermissionSignal{true});
    CloseView();
}

Task<> InventoryItemDetailPresenter::BindData(const InventoryItemDetailModel& model) {
    EventSystem::Current().IgnoreDoubleTap(); // the upgrade button can lie where the item was tapped
    // Locks belong to the item shown before and must not carry over to this one's rerolls.
    extras->Locked.clear();
    const Item& item = Shown();
    Localize(View->txtName, DefaultTable, item.StaticData->Name);
    Localize(View->txtEquip, DefaultTable, item.IsEquipped ? Texts::Unequipped : Texts::Equip);
    View->btnEquip->Owner().Get<Image>()->Sprite = item.IsEquipped ? View->btnRed : View->btnGreen;
    View->btnEquip->Owner().SetActive(!model.DisableFunction);
    View->btnUpgrade->Owner().SetActive(!model.DisableUpgrade);
    View->btnTwin->Owner().SetActive(!model.DisableFunction && HasTwin());
    View->StarMonoController->SetupStar(item.InitialLevel);
    std::vector<CounterIconModel> traits;
    // Skips empty and repeated traits: "a", "", "a" gives one icon.
    for (const std::string& trait : item.StaticData->Traits) {
        if (!trait.empty() && !std::ranges::count(traits, trait, &CounterIconModel::type)) traits.push_back({trait});
    }
    View->synergyIconAdapter->InitItemAdapter(std::move(traits));
    abilities->Show(model.InventoryItem);
    View->abilityContainer->SetActive(View->abilityPagAdapter->Count() > 0);
    // Comes after the twin button and the ability container are switched on or off, because
    // ShowItem reads both to choose the card's height.
    ShowItem();
    ShowMeans();
    subscriptions += Timer::Every(1, [this] { ShowFilm(); }); // the next advertisement takes a while to load
    return {};
}

// Another item of the same kind could be used to raise its stars.
bool InventoryItemDetailPresenter::HasTwin() const {
    return inventory.HaveItem(Shown().Id) && std::ranges::any_of(user.GetSpareItems(), [&](const auto& item) {
               return item->BlueprintId == Shown().BlueprintId && item->Id != Shown().Id;
           });
}

void InventoryItemDetailPresenter::ShowItem() {
    numbers->Show(Model->InventoryItem);
    // With the twin button, abilities and 4 modifiers the stat list gets at most 3 rows; if one of
    // these conditions fails, it gets up to 4.
    const bool isCrowded =
        View->btnTwin->Owner().IsSetActive() && View->abilityContainer->IsSetActive() && Shown().Modifiers.size() > 3;
    FitCard(*View->itemStatAdapter, isCrowded ? 3 : 4); // the popup would reach below the header bar
    ShowProgress();
}

// Redraws what a new level changes except the stat numbers, which OnUpgrade leaves to CountUp.
void InventoryItemDetailPresenter::ShowProgress() {
    Localize(View->txtLevel, DefaultTable, Texts::LevelFormat, Shown().CurrentLevel);
    card->Show({.InventoryItem = Model->InventoryItem, .isDetail = true});
    ShowUpgrade();
    ShowExtras();
}

// ---- Level upgrade

void InventoryItemDetailPresenter::ShowUpgrade() {
    const bool isLast = !upgrades.HasNextLevel(Shown());
    const auto cost = upgrades.GetCost(Shown());
    View->upgradeCostAdapter->Owner().SetActive(!cost.empty());
    View->upgradeCostAdapter->Show(cost, transactions);
    Localize(View->upgradeButtonText, DefaultTable, isLast ? Texts::MaxLevel : Texts::Upgrade);
    View->upgradeButtonText->VerticalAlign = cost.empty() ? EVerticalAlign::Middle : EVerticalAlign::Top;
    const bool canPay = transactions.VerifyCosts(cost);
    // Golden needs both a next level and enough currency, so an item at its last level stays plain
    // whatever the cost check says.
    MakeGolden(*View->btnUpgrade, *View->upgradeButtonText, !isLast && canPay);
    View->btnUpgrade->Interactable = !isPaying; // a tap tells what is missing
    if (Object* mark = View->notificationBagItemView->Find("objIcon")) mark->SetActive(!isLast && canPay);
}

Task<> InventoryItemDetailPresenter::OnUpgrade() {
    if (isPaying) co_return;
    const auto self = shared_from_this(); // the scene may be reloaded meanwhile
    isPaying = true;
    View->btnUpgrade->Interactable = false;
    // Remembers which item is being paid for, since the popup may show another one when the wait
    // ends.
    const auto item = Model->InventoryItem;
    const bool isBetter = co_await upgrades.Upgrade(item->Id);
    if (isBetter && View && Model->InventoryItem == item) {
        // Runs while isPaying is still set, so ShowUpgrade keeps the button disabled during the
        // count-up.
        ShowProgress();
        if (IsOpened()) ShowMeans();
        Tween::PunchScale(View->inventoryTabItemView->Owner(), {0.12f, 0.12f, 0}, 0.3f).SetUnscaled();
        co_await numbers->CountUp(item, View->statAnimStagger);
    }
    // Cleared before ShowItem, which sets Interactable from it; the other way round the button
    // would stay disabled. This also runs after a failed upgrade.
    isPaying = false;
    if (View) ShowItem(); // the hero's bonuses are included by now
}

// ---- Modifiers

void InventoryItemDetailPresenter::ShowExtras() {
    const bool hasAny = !Shown().Modifiers.empty();
    extras->Show(Model->InventoryItem);
    View->extras->SetActive(hasAny);
    FitCard(*View->modifierStatAdapter, 4);
    View->btnReroll->Owner().SetActive(hasAny);
    ShowFilm();
}

// Called by ShowExtras and once a second by the timer, so the button appears or disappears as the
// supply of advertisements changes.
void InventoryItemDetailPresenter::ShowFilm() {
    const bool canWatch = !Shown().Modifiers.empty() && inventory.HaveItem(Shown().Id) && rerolls.HasFilm();
    View->btnRerollAds->Owner().SetActive(canWatch);
}

// Shows the currencies for upgrades in the header bar; none for an item that the player doesn't own.
void InventoryItemDetailPresenter::ShowMeans() const {
    HandleManuallyCurrencyHeaderSignal header{ScreenId()};
    auto add = [&](const std::vector<CostRecord>& costs) {
        for (const CostRecord& cost : costs) {
            // A currency used by both costs is listed once: an upgrade for A and B and a reroll
            // for A give A, B.
            if (!Contains(header.CurrencyNames, cost.CostAssetId)) header.CurrencyNames.push_back(cost.CostAssetId);
        }
    };
    const bool isOwned = inventory.HaveItem(Shown().Id);
    if (isOwned) add(upgrades.GetCost(Shown()));
    if (isOwned && !Shown().Modifiers.empty()) add(rerolls.GetCost(Shown(), {}));
    // Sent even when the list is empty, so that an item the player doesn't own is announced
    // without currencies.
    Signals().Fire(std::move(header));
}

void InventoryItemDetailPresenter::RerollModifierByAds() {
    View->btnRerollAds->Interactable = false;
    // The callback holds the presenter alive until the reroll reports back, but the view may be
    // gone by then, hence the check inside.
    rerolls.RerollByFilm(Shown().Id, extras->Locked, [this, self = shared_from_this()] {
        EventSystem::Current().IgnoreDoubleTap(); // players without advertisements see the result at once
        if (View) ShowItem();
    });
}

Task<> InventoryItemDetailPresenter::RerollModifer() {
    if (isPaying) co_return;
    // The task was started with Forget, so nobody else is sure to keep the presenter alive during
    // the wait.
    const auto self = shared_from_this();
    isPaying = true;
    co_await rerolls.Reroll(Shown().Id, extras->Locked);
    isPaying = false;
    EventSystem::Current().IgnoreDoubleTap(); // a second tap would replace modifiers that nobody has seen
    if (View) ShowItem();
}

void InventoryItemDetailPresenter::OnEquip() {
    Shown().IsEquipped ? map.TakeOff(Shown()) : map.PutOn(Shown());
    CloseView();
}

// ---- Details without buttons

void ShowItemDetailViewPresenter::OnViewReady() {
    InventoryItemDetailPresenter::OnViewReady();
    Details().btnSeeList->OnClick.Add([this] {
        Screens().OpenScreen<StatsModifyListPopupPresenter>(StatsModifyListModel{Model->InventoryItem}).Forget();
    });
}

Task<> ShowItemDetailViewPresenter::BindData(const InventoryItemDetailModel& model) {
    // Has to precede the base call, which draws the stats.
    items.GenerateMainStats(*model.InventoryItem); // an offered item still has the base values of its table row
    co_await InventoryItemDetailPresenter::BindData(model);
    // Has to follow the base call, which sets the visibility of both buttons from the model and
    // could show them again.
    View->btnUpgrade->Owner().SetActive(false);
    View->btnEquip->Owner().SetActive(false);
    // Counts the modifiers the item can have in total, not those in its list now; with 0 the
    // button for the list is hidden.
    const int modifiers = items.GetTotalModifierCount(Shown());
    Details().objSeeList->SetActive(modifiers > 0);
    Localize(Details().txtTotal, DefaultTable, "item_up_to_extras", modifiers);
}

} // namespace Game
