/*
 * Draws upgrade cards and runs the popup that picks an item, previews its upgrade and carries it
 * out. The popup keeps its state in a few members (mode, selected item id, chosen star materials,
 * last result text). Handlers change that state and then call Render, which writes the view anew
 * from it. Candidates are read from the storage each time, and the upgrade services decide which
 * of them are ready. An upgrade runs as a coroutine: isUpgrading blocks a second one, the service
 * is awaited, and its outcome becomes text for the next Render.
 */
#include "Game/Screens/InventoryScreens/ItemUpgradePreview.h"

#include "Engine/Base/Log.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/ExtensionServices.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"

namespace Game {

// ---- Cards

std::shared_ptr<Item> ItemUpgradePreviewCardPresenter::ResolveDisplayItem(const ItemUpgradePreviewCardModel& model) {
    // A ready-made DisplayItem wins; the three single overrides are then ignored.
    if (model.DisplayItem) return model.DisplayItem;
    // Without overrides the real inventory item is returned, not a copy, so the caller must only
    // read the result.
    if (!model.DisplayRarity && !model.DisplayInitialLevel && !model.DisplayLevel) return model.item;
    auto shown = std::make_shared<Item>(model.item->Clone()); // a copy: the preview changes it
    // An override that is not set keeps the value of the clone. With only DisplayLevel = 10, the
    // card shows level 10 with the item's own rarity and initial level.
    shown->Rarity = model.DisplayRarity.value_or(shown->Rarity);
    shown->InitialLevel = model.DisplayInitialLevel.value_or(shown->InitialLevel);
    shown->CurrentLevel = model.DisplayLevel.value_or(shown->CurrentLevel);
    return shown;
}

// Leaves the common part of the card to SetupData, which gets a plain model with the resolved
// item, and then adds the parts of the preview. The power text has to come after SetupData to have
// the last word.
void ItemUpgradePreviewCardPresenter::BindData(const ItemUpgradePreviewCardModel& model) {
    if (!model.item || !model.item->StaticData) return;
    BaseCardItemModel plain;
    plain.item = ResolveDisplayItem(model);
    SetupData(plain);
    if (!model.PowerTextOverride.empty()) View->powerText->Value = model.PowerTextOverride;
    View->selected->SetActive(model.IsSelected);
    View->overlayBackground->GrayScale = View->icon->GrayScale = !model.CanUpgrade;
    // A grey card can still be clicked: CanUpgrade plays no part here, only the lock and the
    // presence of a callback do.
    View->selectButton->SetEnabled(!model.lockSelection && (model.onSelect || model.onDeselect));
    // The model is captured by value because the callback outlives the reference passed to
    // BindData.
    subscriptions += View->selectButton->OnClick.Subscribe([this, model] {
        // The current state is read from the mark on the card, because the captured model keeps
        // the IsSelected it was bound with. Without canChangeStatus a second click selects again
        // instead of deselecting.
        const bool isOff = model.canChangeStatus && View->selected->IsSetActive();
        View->selected->SetActive(!isOff);
        const auto& tell = isOff ? model.onDeselect : model.onSelect;
        if (tell) tell();
    });
    ShowBadge(model);
}

void ItemUpgradePreviewCardPresenter::ShowBadge(const ItemUpgradePreviewCardModel& model) const {
    constexpr std::string_view name = "UpgradePreviewCardBadge";
    // Looks for an existing badge first, so that binding the card again does not stack a second
    // one. A card that hides its badge never creates one.
    Object* badge = View->Owner().Find(name);
    if (badge) badge->SetActive(!model.HideBadge);
    if (model.HideBadge) return;
    if (!badge) badge = &Instantiate(name, &View->Owner());
    // The order of the cases matters: own text first, then "selected", then "ready". A selected
    // item that cannot be upgraded therefore reads as selected. The colour below follows the same
    // order but takes no notice of BadgeText.
    badge->GetInChildren<Text>(true)->Value = !model.BadgeText.empty()
                                                  ? model.BadgeText
                                                  : Localized(model.IsSelected   ? "item_upgrade_selected"
                                                              : model.CanUpgrade ? "item_upgrade_ready"
                                                                                 : "item_upgrade_check");
    badge->Get<Image>()->Color = model.IsSelected   ? Color{0.9f, 0.58f, 0.18f, 1}
                                 : model.CanUpgrade ? Color{0.24f, 0.6f, 0.36f, 1}
                                                    : Color{0.36f, 0.4f, 0.5f, 1};
}

// ---- Popup

void ItemUpgradePreviewPopupPresenter::OnViewReady() {
    // The position of the tab among its siblings is cast to the mode, so the tabs in the view must
    // stand in the order of the enum: 0 is Star, 1 is Rarity.
    View->modes->OnChange.Add(
        [this](const Tab& tab) { SetMode(static_cast<ItemUpgradePreviewMode>(tab.Owner().SiblingIndex())); });
    View->filters->OnChange.Add([this](const Tab& tab) {
        const auto filter = static_cast<StarMaterialFilter>(tab.Owner().SiblingIndex());
        // exchange returns the former filter, so opening the same tab again draws nothing. The
        // chosen materials survive a change of filter.
        if (std::exchange(starMaterialFilter, filter) != filter) Render();
    });
    View->UpgradeActionButton->OnClick.Add([this] { OnUpgradeClicked().Forget(); });
    View->AutoStarMaterialButton->OnClick.Add([this] { AutoChooseStarMaterials(); });
    View->ClearStarMaterialButton->OnClick.Add([this] {
        selectedStarMaterialItemIds.clear();
        lastResultText.clear();
        Render();
    });
    // The pairs hold the addresses of the presenter members, so the assignment in the loop fills
    // the members themselves.
    for (auto [card, view] :
         {std::pair(&source, View->SourceItem), std::pair(&result, View->ResultItem),
          std::pair(&material, View->SelectedMaterialItem), std::pair(&current, View->CurrentInventoryItemCard),
          std::pair(&afterSuccess, View->AfterSuccessInventoryItemCard)}) {
        *card = container.Create<ItemUpgradePreviewCardPresenter>();
        (*card)->SetView(*view);
    }
}

Task<> ItemUpgradePreviewPopupPresenter::BindData(const ItemUpgradePreviewPopupModel& model) {
    mode = model.Mode;
    selectedItemId = model.SelectedItemId;
    lastResultText.clear();
    selectedStarMaterialItemIds.clear();
    // The mode must be set by now, since it decides the order of the candidates. A requested id
    // that is not among them falls back to the first candidate; an empty id opens the popup with
    // nothing selected.
    EnsureSelectedItem(!selectedItemId.empty());
    Render();
    return {};
}

void ItemUpgradePreviewPopupPresenter::Render() {
    const bool isStar = mode == ItemUpgradePreviewMode::Star;
    View->Title->Value = Localized(isStar ? "item_upgrade_title_star" : "item_upgrade_title_rarity");
    // Should opening the tab raise OnChange, SetMode finds the mode unchanged and returns, so
    // Render does not run inside itself.
    View->modes->Open(static_cast<int>(mode));
    ShowCandidates();

    const ItemPtr item = GetSelectedItem();
    View->NoItemText->SetActive(!item);
    View->StarPreview->SetActive(item && isStar);
    View->RarityPreview->SetActive(item && !isStar);
    View->UpgradeActionButton->Owner().SetActive(item != nullptr);
    if (item) isStar ? BuildStarPreview(item) : BuildRarityPreview(item);
    View->LastResult->Value = lastResultText;
}

void ItemUpgradePreviewPopupPresenter::SetMode(ItemUpgradePreviewMode newMode) {
    if (std::exchange(mode, newMode) == newMode) return;
    lastResultText.clear();
    selectedStarMaterialItemIds.clear();
    // Candidates are not filtered by mode, so the selected item normally stays selected. If it is
    // gone, the selection becomes empty instead of jumping to another item.
    EnsureSelectedItem(false);
    Render();
}

// The first eight characters of the id tell apart items of the same blueprint; a shorter id is
// shown whole.
std::string ItemUpgradePreviewPopupPresenter::NameOf(const Item& item) const {
    return Format("{0} ({1})", assets.GetLocalizedName(item.BlueprintId, "Item"), item.Id.substr(0, 8));
}

// ---- Item selection

bool ItemUpgradePreviewPopupPresenter::CanCurrentModeUpgrade(const Item& item) const {
    // The star plan is asked for without the chosen materials, while the rarity plan depends on
    // the amounts currently set. If there is no plan, the item counts as not upgradable.
    if (mode == ItemUpgradePreviewMode::Star) {
        const auto plan = stars.TryCreateUpgradePlan(item);
        return plan && plan->CanUpgrade();
    }
    const auto plan = rarities.TryCreateUpgradePlan(item, rarityAmounts);
    return plan && plan->CanUpgrade();
}

std::vector<ItemUpgradePreviewPopupPresenter::Candidate> ItemUpgradePreviewPopupPresenter::GetCandidateItems() const {
    std::vector<Candidate> found;
    for (const auto& [id, item] : inventory.GetStorageItems()) {
        // Items that cannot be upgraded stay in the list with the flag off; only those without
        // static data or in salvage are left out.
        if (item->StaticData && !item->IsSalvaging) found.push_back({item, CanCurrentModeUpgrade(*item)});
    }
    // Tuples compare from left to right and greater puts the highest first. An upgradable item of
    // level 3 thus comes before a level 40 one that is not ready. Equal items keep their storage
    // order, so the list does not jump between renders.
    std::ranges::stable_sort(found, std::greater(), [](const Candidate& one) {
        return std::tuple(one.CanUpgrade, one.Item->Rarity, one.Item->GetItemStar(), one.Item->CurrentLevel);
    });
    return found;
}

void ItemUpgradePreviewPopupPresenter::EnsureSelectedItem(bool selectFallback) {
    const auto candidates = GetCandidateItems();
    if (std::ranges::any_of(candidates, [&](const Candidate& one) { return one.Item->Id == selectedItemId; })) return;
    const std::string chosen = selectFallback && !candidates.empty() ? candidates.front().Item->Id : "";
    // Materials were chosen for the former item, so they are dropped only if the selection really
    // changes.
    if (std::exchange(selectedItemId, chosen) != chosen) selectedStarMaterialItemIds.clear();
}

std::shared_ptr<Item> ItemUpgradePreviewPopupPresenter::GetSelectedItem() const {
    // Null means that nothing is selected or that the item has left the inventory; Render and
    // OnUpgradeClicked both test for it.
    return inventory.HaveItem(selectedItemId) ? inventory.GetSpecificItem(selectedItemId) : nullptr;
}

// An empty id deselects. Selecting the same item again keeps its materials but clears the last
// result.
void ItemUpgradePreviewPopupPresenter::SelectItem(const std::string& id) {
    if (id != selectedItemId) selectedStarMaterialItemIds.clear();
    selectedItemId = id;
    lastResultText.clear();
    Render();
}

void ItemUpgradePreviewPopupPresenter::ShowCandidates() {
    const auto candidates = GetCandidateItems();
    View->ItemListTitle->Value = Localized("item_upgrade_choose", candidates.size());
    View->EmptyInventoryText->SetActive(candidates.empty());
    if (candidates.empty()) View->EmptyInventoryText->Get<Text>()->Value = Localized("item_upgrade_storage_empty");
    std::vector<ItemUpgradePreviewCardModel> cards;
    for (const auto& [item, canUpgrade] : candidates) {
        ItemUpgradePreviewCardModel card;
        card.item = item;
        card.IsSelected = item->Id == selectedItemId;
        card.CanUpgrade = canUpgrade;
        // The id is copied into the callback, because the loop variable is gone by the time of the
        // click.
        card.onSelect = [this, id = item->Id] { SelectItem(id); };
        card.onDeselect = [this] { SelectItem(""); };
        cards.push_back(std::move(card));
    }
    View->ItemCardGridAdapter->InitItemAdapter(std::move(cards));
}

// ---- Upgrade

void ItemUpgradePreviewPopupPresenter::ShowAction(bool isPossible, std::string_view label) {
    // A running upgrade overrides both arguments: the button is disabled and shows the busy text
    // whatever the caller passes.
    View->UpgradeActionButton->Interactable = isPossible && !isUpgrading;
    View->UpgradeActionButton->Owner().GetInChildren<Text>(true)->Value =
        Localized(isUpgrading ? "item_upgrade_busy" : label);
}

Task<> ItemUpgradePreviewPopupPresenter::OnUpgradeClicked() {
    if (isUpgrading) co_return;
    const ItemPtr item = GetSelectedItem();
    if (!item) {
        lastResultText = Localized("item_upgrade_select_first");
        co_return Render();
    }
    // Holding self keeps the presenter and its members alive while the coroutine is suspended.
    const auto self = shared_from_this(); // the scene may be reloaded meanwhile
    isUpgrading = true;
    Render();
    try {
        std::string outcome;
        if (mode == ItemUpgradePreviewMode::Star) {
            outcome = co_await UpgradeStar(item);
        } else {
            outcome = co_await UpgradeRarity(item);
        }
        lastResultText = outcome;
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        // A failure ends here as a log entry and a general message, so the lines below still
        // release the button.
        Log::Warning("{0} could not be upgraded: {1}", item->Id, error.what());
        lastResultText = Localized("item_upgrade_failed");
    }
    // The flag is cleared before the view is tested and before Render, which would otherwise draw
    // the button as busy.
    isUpgrading = false;
    if (!View) co_return;
    // The upgrade may have removed or reordered candidates. If the selected item is no longer one,
    // the first takes its place.
    EnsureSelectedItem(true);
    Render();
}

Task<std::string> ItemUpgradePreviewPopupPresenter::UpgradeStar(ItemPtr item) {
    // A copy of the choice, so that clicks during the await do not change what is being spent.
    const std::vector<std::string> chosen(selectedStarMaterialItemIds.begin(), selectedStarMaterialItemIds.end());
    const auto plan = stars.TryCreateUpgradePlan(*item, chosen);
    if (!plan || !plan->CanUpgrade()) co_return Localized("item_upgrade_star_not_ready");
    const auto needed = TryGetStarMaterialRequirement(*plan);
    // With two materials needed and one chosen, the player is asked for two and the service is not
    // called. A plan without a requirement skips this check.
    if (needed && static_cast<int>(chosen.size()) < needed->Count)
        co_return Localized("item_upgrade_star_choose", needed->Count);
    // Must be read before the await, since the message compares it with the item's level after the
    // upgrade.
    const int before = item->InitialLevel;
    const bool isDone = co_await stars.UpgradeStar(item->Id, chosen, true);
    if (!isDone) co_return Localized("item_upgrade_star_rejected");
    selectedStarMaterialItemIds.clear();
    co_return Localized("item_upgrade_star_done", plan->CurrentStar, item->GetItemStar(), before, item->InitialLevel);
}

Task<std::string> ItemUpgradePreviewPopupPresenter::UpgradeRarity(ItemPtr item) {
    const ItemRarityUpgradeResult outcome = co_await rarities.UpgradeRarity(item->Id, rarityAmounts, true);
    // Three outcomes are told apart: not attempted, success, and a lost roll. A lost roll is a
    // normal result with its chance shown, not an exception.
    if (!outcome.Attempted) co_return Localized("item_upgrade_rarity_not_tried");
    if (outcome.Success)
        co_return Localized("item_upgrade_rarity_done", ExtensionServices::RarityName(outcome.CurrentRarity),
                            ExtensionServices::RarityName(outcome.TargetRarity), outcome.RollValue,
                            outcome.SuccessChance);
    co_return Localized("item_upgrade_rarity_failed", ExtensionServices::RarityName(outcome.CurrentRarity),
                        outcome.RollValue, outcome.SuccessChance);
}

// The card presenter is not registered here; OnViewReady creates the popup's five through the
// container.
void RegisterItemUpgradePreview() {
    RegisterComponents<AmountSliderRow, ItemUpgradePreviewCardAdapter, ItemUpgradePreviewPopupView>();
    RegisterScreens<ItemUpgradePreviewPopupPresenter>();
}

} // namespace Game
