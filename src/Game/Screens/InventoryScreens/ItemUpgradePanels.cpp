// `ItemUpgradePreview`: panels for the materials of a star upgrade and for the chance of a rarity upgrade.

#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/ExtensionServices.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/StarUpgrade.h"
#include "Game/Screens/InventoryScreens/ItemUpgradePreview.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

namespace {

constexpr Color enough{0.66f, 0.95f, 0.68f, 1}, tooFew{1, 0.42f, 0.36f, 1};

// Card for display only: it can't be selected and has no badge. The callers set DisplayItem,
// DisplayRarity or a power text on top when it stands for the result of an upgrade.
ItemUpgradePreviewCardModel PlainCard(std::shared_ptr<Item> item) {
    ItemUpgradePreviewCardModel card;
    card.item = std::move(item);
    card.lockSelection = card.HideBadge = true;
    return card;
}

std::string StarsOf(int initialLevel) {
    const auto [count, tier] = StarMonoController::GetStarDisplay(initialLevel);
    // The tier counts from 0, so it is displayed one higher: tier 0 reads as 1.
    return Localized("item_upgrade_stars", count, tier + 1);
}

} // namespace

// ---- Star upgrade

std::optional<ItemUpgradePreviewPopupPresenter::MaterialRequirement>
ItemUpgradePreviewPopupPresenter::TryGetStarMaterialRequirement(const ItemStarUpgradePlan& plan) {
    // Adds up the material costs of a plan, skipping other costs and ids that can't be parsed.
    // Amounts are rounded up one by one: 1.5 and 2 give 2 + 2 = 4 items. Counts are summed while
    // Star keeps the last value, so the material costs of one plan are expected to ask for the
    // same star.
    MaterialRequirement needed;
    for (const CostRecord& cost : plan.CostRecords) {
        if (!ItemStarUpgradeService::IsMaterialCost(cost)) continue;
        if (const auto parsed = StarUpgradeCost::TryParseCostAssetId(cost.CostAssetId)) {
            needed.Star = parsed->Star;
            needed.Count += static_cast<int>(std::ceil(cost.CostAmount));
        }
    }
    // No usable material cost means no requirement, which callers take as an upgrade without a
    // material picker.
    if (needed.Star < 1 || needed.Count < 1) return {};
    return needed;
}

// Asks the service afresh on each call, so the answer follows changes in the inventory; callers
// that test many items fetch the list once and pass it on.
std::vector<std::string> ItemUpgradePreviewPopupPresenter::EligibleIds(const Item& item, int star) const {
    std::vector<std::string> ids;
    for (const ItemPtr& material : stars.GetEligibleMaterialItems(item, star)) ids.push_back(material->Id);
    return ids;
}

// Deselects materials that were equipped, salvaged or destroyed meanwhile.
void ItemUpgradePreviewPopupPresenter::PruneSelectedStarMaterials(const Item& item, const MaterialRequirement& needed) {
    const auto eligible = EligibleIds(item, needed.Star);
    OrderedSet<std::string> kept;
    for (const std::string& id : selectedStarMaterialItemIds) {
        // The selection is also cut to the needed count. If three are chosen and two are needed,
        // the first two in the set's order stay.
        if (Contains(eligible, id) && static_cast<int>(kept.size()) < needed.Count) kept.insert(id);
    }
    selectedStarMaterialItemIds = std::move(kept);
}

void ItemUpgradePreviewPopupPresenter::ToggleStarMaterial(const ItemPtr& chosen, const MaterialRequirement& needed) {
    const ItemPtr item = GetSelectedItem();
    if (!item) return;
    // Cleared first, so an older message doesn't remain after a successful tap.
    lastResultText.clear();
    if (!Contains(EligibleIds(*item, needed.Star), chosen->Id)) {
        lastResultText = Localized("item_upgrade_not_material");
    } else if (selectedStarMaterialItemIds.contains(chosen->Id)) {
        selectedStarMaterialItemIds.erase(chosen->Id);
    } else if (static_cast<int>(selectedStarMaterialItemIds.size()) >= needed.Count) {
        lastResultText = Localized("item_upgrade_material_full", needed.Count);
    } else {
        selectedStarMaterialItemIds.insert(chosen->Id);
    }
    // Also runs when the tap was refused, since the message has to be shown.
    Render();
}

void ItemUpgradePreviewPopupPresenter::AutoChooseStarMaterials() {
    const ItemPtr item = GetSelectedItem();
    // Plan and requirement are chained as optionals: without a selected item, a plan or a material
    // cost, the current selection stays untouched.
    const auto plan = item ? stars.TryCreateUpgradePlan(*item) : std::nullopt;
    const auto needed = plan ? TryGetStarMaterialRequirement(*plan) : std::nullopt;
    if (!needed) return;
    // Replaces what the player had picked by hand instead of filling it up.
    selectedStarMaterialItemIds.clear();
    for (const std::string& id : stars.AutoChooseMaterialItemIds(*item, needed->Star, needed->Count))
        selectedStarMaterialItemIds.insert(id);
    const int count = static_cast<int>(selectedStarMaterialItemIds.size());
    // A partial choice is kept. With 2 found of 3 needed, both stay selected and the message gives
    // the two numbers.
    lastResultText = count < needed->Count ? Localized("item_upgrade_auto_few", count, needed->Count)
                                           : Localized("item_upgrade_auto_done", count);
    Render();
}

std::vector<std::shared_ptr<Item>>
ItemUpgradePreviewPopupPresenter::GetStarMaterialPickerItems(const Item& item, int star,
                                                             const std::vector<std::string>& eligible) const {
    std::vector<ItemPtr> shown;
    for (const auto& [id, other] : inventory.GetStorageItems()) {
        // The item being upgraded can't be its own material, and items without static data are
        // left out before the sort reads them.
        if (!other->StaticData || id == item.Id) continue;
        if (starMaterialFilter == StarMaterialFilter::Eligible && !Contains(eligible, id)) continue;
        if (starMaterialFilter == StarMaterialFilter::Selected && !selectedStarMaterialItemIds.contains(id)) continue;
        shown.push_back(other);
    }
    const std::string trait = AssetService::GetPrimarySynergyId(&item);
    std::ranges::stable_sort(shown, {}, [&](const ItemPtr& other) {
        const bool isAll = starMaterialFilter == StarMaterialFilter::All;
        // false sorts before true, so the unfiltered list starts with selected items, then
        // eligible ones, then those with the same trait, then the closest star: for star 3, a 3
        // comes before a 2 or a 4. Under the other filters these keys are constant and AddTime
        // alone decides, with the lowest first.
        return std::tuple(isAll && !selectedStarMaterialItemIds.contains(other->Id),
                          isAll && !Contains(eligible, other->Id),
                          isAll && AssetService::GetPrimarySynergyId(other.get()) != trait,
                          isAll ? std::abs(other->GetItemStar() - star) : 0, other->AddTime);
    });
    return shown;
}

std::string ItemUpgradePreviewPopupPresenter::FormatCost(const CostRecord& cost) const {
    return Format("{0:0}x {1} [{2}] {3}", cost.CostAmount, cost.CostAssetId, cost.PaymentType,
                  Localized(transactions.VerifyCost(cost) ? "item_upgrade_paid" : "item_upgrade_missing"));
}

std::string ItemUpgradePreviewPopupPresenter::FormatStarCost(const Item& item, const CostRecord& cost) const {
    const auto parsed = ItemStarUpgradeService::IsMaterialCost(cost)
                            ? StarUpgradeCost::TryParseCostAssetId(cost.CostAssetId)
                            : std::nullopt;
    // Costs that aren't materials, and material ids that can't be parsed, get the plain line.
    if (!parsed) return FormatCost(cost);
    const auto eligible = EligibleIds(item, parsed->Star);
    // Counts the ids named in the cost that are still eligible, so a material that has since
    // become ineligible isn't reported as chosen.
    const auto listed = std::ranges::count_if(parsed->MaterialIds, [&](auto& id) { return Contains(eligible, id); });
    const std::string chosen =
        parsed->MaterialIds.empty() ? "" : Localized("item_upgrade_material_chosen", listed, cost.CostAmount);
    const std::string trait = AssetService::GetPrimarySynergyId(&item);
    return Localized("item_upgrade_material_cost", cost.CostAmount,
                     trait.empty() ? Localized("item_upgrade_any_trait") : trait, parsed->Star, chosen, eligible.size(),
                     Localized(transactions.VerifyCost(cost) ? "item_upgrade_paid" : "item_upgrade_missing"));
}

// Plans twice. The first plan, made without materials, tells how many are needed and of which
// star; the selection is then pruned to that, and the second plan is made with the ids that
// remain. Pruning has to come between the two, or the second plan could contain materials that are
// no longer eligible.
void ItemUpgradePreviewPopupPresenter::BuildStarPreview(const ItemPtr& item) {
    const auto open = stars.TryCreateUpgradePlan(*item);
    const auto needed = open ? TryGetStarMaterialRequirement(*open) : std::nullopt;
    if (needed) PruneSelectedStarMaterials(*item, *needed);
    const std::vector<std::string> chosen(selectedStarMaterialItemIds.begin(), selectedStarMaterialItemIds.end());
    const auto plan = stars.TryCreateUpgradePlan(*item, chosen);
    const bool hasRecord = plan && plan->UpgradeRecord;
    // Asks for the full count in addition to the plan's own answer, so an incomplete selection
    // keeps the upgrade unavailable.
    const bool isReady =
        hasRecord && plan->CanUpgrade() && (!needed || static_cast<int>(chosen.size()) >= needed->Count);

    View->StarMergeTree->SetActive(hasRecord);
    View->StarMaterialPicker->SetActive(needed.has_value());
    if (hasRecord) {
        std::string details =
            Localized("item_upgrade_star_details", NameOf(*item), item->InitialLevel, plan->TargetInitialLevel,
                      plan->CurrentStar, plan->TargetStar, StarsOf(item->InitialLevel),
                      StarsOf(plan->TargetInitialLevel), Localized(isReady ? "item_upgrade_yes" : "item_upgrade_no"));
        for (const CostRecord& cost : plan->CostRecords) details += "\n- " + FormatStarCost(*item, cost);
        View->StarUpgradeDetailsText->Value = details;
        source->Show(PlainCard(item));
        ItemUpgradePreviewCardModel after = PlainCard(item);
        // Without a preview the card falls back to the item as it is now.
        if (auto preview = stars.CreatePreviewAfterUpgrade(*item))
            after.DisplayItem = std::make_shared<Item>(std::move(*preview));
        result->Show(after);
        // An upgrade without material costs passes a default requirement, and the picker itself
        // has been hidden above.
        ShowMaterials(item, needed.value_or(MaterialRequirement{}));
    } else {
        View->StarUpgradeDetailsText->Value =
            Localized("item_upgrade_star_none", item->GetItemStar(), item->GetItemStar() + 1);
    }
    ShowAction(isReady, "item_upgrade_star_up");
}

void ItemUpgradePreviewPopupPresenter::ShowMaterials(const ItemPtr& item, const MaterialRequirement& needed) {
    const auto eligible = EligibleIds(*item, needed.Star);
    const int chosen = static_cast<int>(selectedStarMaterialItemIds.size());
    const Color colour = chosen < needed.Count ? tooFew : enough;
    View->StarTreeTitle->Value = Localized("item_upgrade_merge", chosen, needed.Count);
    View->StarTreeAvailable->Value = Localized("item_upgrade_available", eligible.size());
    View->StarTreeMaterialCount->Value = Format("({0}/{1})", chosen, needed.Count);
    View->StarTreeMaterialCount->Color = colour;
    View->EmptyMaterialNeed->Value = Localized("item_upgrade_need", needed.Star);
    // Both buttons are also blocked while an upgrade runs, so the materials can't be changed
    // through them during it.
    View->AutoStarMaterialButton->Interactable = !eligible.empty() && !isUpgrading;
    View->ClearStarMaterialButton->Interactable = chosen > 0 && !isUpgrading;
    View->SelectedMaterialItem->Owner().SetActive(chosen > 0);
    View->EmptyStarTreeMaterial->SetActive(chosen == 0);
    // The check protects begin(), which must not be dereferenced on an empty set. One material
    // stands for the selection here; the count beside it tells how many there are.
    if (chosen > 0) material->Show(PlainCard(inventory.GetSpecificItem(*selectedStarMaterialItemIds.begin())));

    // The filter is passed as a number, so the entries have to stand in the order of the enum.
    View->filters->Open(static_cast<int>(starMaterialFilter));
    std::vector<ItemUpgradePreviewCardModel> cards;
    for (const ItemPtr& other : GetStarMaterialPickerItems(*item, needed.Star, eligible)) {
        ItemUpgradePreviewCardModel card;
        card.item = other;
        card.HideBadge = true;
        // Under the filter for all items, ineligible ones are listed too; this flag tells them
        // apart.
        card.CanUpgrade = Contains(eligible, other->Id);
        card.IsSelected = selectedStarMaterialItemIds.contains(other->Id);
        // One handler serves both events, because ToggleStarMaterial decides by the set whether to
        // add or remove. The item and the requirement are captured by value, as the locals are
        // gone when the card is tapped.
        card.onSelect = card.onDeselect = [this, other, needed] { ToggleStarMaterial(other, needed); };
        cards.push_back(std::move(card));
    }
    // Has to be read before the next line moves the cards away.
    View->NoStarMaterials->SetActive(cards.empty());
    View->StarMaterialCardGridAdapter->InitItemAdapter(std::move(cards));
}

// ---- Rarity upgrade

// Material beyond this amount would add no chance.
int ItemUpgradePreviewPopupPresenter::GetMaxUsefulRarityAmount(const ItemRarityUpgradeRecord& record,
                                                               const ItemRarityUpgradeCostRecord& cost) const {
    const auto chosen = rarityAmounts.find(cost.CostAssetId);
    const int useful = ItemRarityUpgradeService::UsefulAmount(
        cost, ItemRarityUpgradeService::RoomForChance(record, cost.CostAssetId, rarityAmounts));
    // The largest int stands for "no limit", which a slider can't use as its end. It becomes 100,
    // or the chosen amount if that is higher: 30 chosen gives 100, 150 chosen gives 150.
    return useful < std::numeric_limits<int>::max() ? useful
                                                    : std::max(100, chosen == rarityAmounts.end() ? 0 : chosen->second);
}

// Brings the chosen amounts back into range, for example after another item was selected. Without
// a plan the amounts are left as they are.
void ItemUpgradePreviewPopupPresenter::ClampRarityAmounts(const Item& item) {
    const auto plan = rarities.TryCreateUpgradePlan(item, rarityAmounts);
    if (!plan) return;
    for (const auto& cost : plan->UpgradeRecord->CostRecords) {
        // Creates an entry of 0 for a cost that has no amount yet, so later reads find one.
        int& amount = rarityAmounts[cost.CostAssetId];
        // Each limit is worked out from the amounts as they stand, so a cost is measured against
        // the already clamped amounts of those before it.
        amount = std::clamp(amount, 0, GetMaxUsefulRarityAmount(*plan->UpgradeRecord, cost));
    }
}

std::string ItemUpgradePreviewPopupPresenter::DescribeRarity(Item& item, const ItemRarityUpgradePlan& plan) const {
    const bool isWeapon = item.StaticData->ItemType == Blueprints::ItemType::Weapon;
    // Weapons count as 0 of 0 sub stats, so the line about new stats below is left out for them.
    const int had = isWeapon ? 0 : static_cast<int>(item.BaseSubStats.size());
    const int target = isWeapon ? 0 : items.GetSubStatCount(plan.TargetRarity);
    std::map<int, int> tiers;
    // The map starts a missing tier at 0 and keeps tiers in ascending order: pool levels 2, 1, 2
    // become "T1x1, T2x2".
    for (const BonusStatRecord& modifier : item.Modifiers) ++tiers[modifier.PoolLevel];
    std::string layout;
    for (auto [tier, count] : tiers) layout += Format(layout.empty() ? "T{0}x{1}" : ", T{0}x{1}", tier, count);

    std::string text =
        Localized("item_upgrade_rarity_details", NameOf(item), ExtensionServices::RarityName(plan.CurrentRarity),
                  ExtensionServices::RarityName(plan.TargetRarity), plan.TotalChance, plan.MaxTotalChance,
                  items.CalculatePower(item), had, target);
    if (target > had) text += Localized("item_upgrade_new_stats", target - had, "???");
    text += Localized("item_upgrade_rarity_more", layout.empty() ? Localized("item_upgrade_none") : layout,
                      Localized(plan.CanUpgrade() ? "item_upgrade_yes" : "item_upgrade_no"));
    for (const auto& part : plan.CostContributions)
        text += Format("\n- {0}: {1} x {2:0.####}% = {3:0.##}%", part.CostAssetId, part.SelectedAmount,
                       part.ChancePerUnit, part.Chance);
    if (plan.CostContributions.empty()) text += "\n- " + Localized("item_upgrade_none_selected");
    text += "\n" + Localized("item_upgrade_cost");
    for (const CostRecord& cost : plan.CostRecords) text += "\n- " + FormatCost(cost);
    if (plan.CostRecords.empty()) text += "\n- " + Localized("item_upgrade_none");
    return text;
}

void ItemUpgradePreviewPopupPresenter::BuildRarityPreview(const ItemPtr& item) {
    // Comes before the plan, so that chance, costs and sliders are based on amounts within their
    // limits.
    ClampRarityAmounts(*item);
    const auto plan = rarities.TryCreateUpgradePlan(*item, rarityAmounts);
    ItemUpgradePreviewCardModel after = PlainCard(item);
    // Without a plan, both cards show the item unchanged and the text says that there is no
    // further upgrade.
    if (plan) {
        after.DisplayRarity = plan->TargetRarity;
        after.PowerTextOverride = "<sprite name=\"CombatPower\"> ???";
    }
    current->Show(PlainCard(item));
    afterSuccess->Show(after);
    View->RarityUpgradeDetailsText->Value =
        plan ? DescribeRarity(*item, *plan)
             : Localized("item_upgrade_rarity_none", ExtensionServices::RarityName(item->Rarity));

    size_t index = 0;
    // Assigns costs to the two rows in the order of the record. A row without a cost is hidden,
    // and a third cost would get no slider.
    for (AmountSliderRow* row : {View->firstSliderRow.Get(), View->secondSliderRow.Get()}) {
        const bool isUsed = plan && index < plan->UpgradeRecord->CostRecords.size();
        row->Owner().SetActive(isUsed);
        if (!isUsed) continue;
        const ItemRarityUpgradeCostRecord& cost = plan->UpgradeRecord->CostRecords[index++];
        const int most = GetMaxUsefulRarityAmount(*plan->UpgradeRecord, cost), amount = rarityAmounts[cost.CostAssetId];
        row->icon->Sprite = assets.GetIcon(cost.CostAssetId, cost.PaymentType);
        row->Label->Value = assets.GetLocalizedName(cost.CostAssetId, cost.PaymentType);
        row->Amount->Value = Format("{0}/{1}", amount, most);
        // The range is set before the value, so the amount meets this cost's limit and not the one
        // left from an earlier item.
        row->Slider->Max = static_cast<float>(most);
        row->Slider->Set(static_cast<float>(amount), false);
        row->Slider->Interactable = most > 0 && !isUpgrading;
        // The rows are reused each time the preview is built, so the handler is replaced; adding
        // one would leave handlers for earlier costs in place. The id is copied because cost
        // points into the plan, which ends with this method.
        row->Slider->OnChanged.Replace([this, id = cost.CostAssetId](float value) {
            // Just the lower bound is applied here. ClampRarityAmounts takes care of the upper one
            // when the preview is built again.
            rarityAmounts[id] = std::max(0, ToInt(value));
            lastResultText.clear();
            Render();
        });
    }
    ShowAction(plan && plan->CanUpgrade(), "item_upgrade_rarity_up");
}

} // namespace Game
