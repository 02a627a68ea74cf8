/*
 * Carries out item upgrades and rerolls, from working out the price to changing the item. A paid
 * upgrade looks the item up by id, derives its cost or plan from the item's present state, awaits
 * the payment, and only then lets the user data change the item and fires the refresh signals. The
 * plans, costs and previews change nothing, so views can ask for them at will. A failed payment
 * becomes `false` for levels and rerolls, while for stars and rarity the exception reaches the
 * caller.
 */
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"

#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/StarUpgrade.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

// Call it after the user data has changed, so that listeners that read it find the new values.
void FireUpgradeRefreshSignals(SignalBus& signals) {
    signals.Fire<RefreshInventorySignal>();
    signals.Fire<RefreshResourceSignal>();
    signals.Fire<RefreshCharacterTabSignal>();
    signals.Fire<RefreshNoticeSignal>();
}

// ---- Level

bool ItemLevelUpgradeService::IsInTable(const Item& item) const {
    // Rows are keyed by the level they lead to: an item at level 9 needs row 10. An unknown
    // upgrade id counts as the end of the table.
    const auto* table = levels.TryGetValue(item.StaticData->UpgradeId);
    return table && table->requirementsRecords.contains(item.CurrentLevel + 1);
}

bool ItemLevelUpgradeService::IsCapReached(const Item& item) const {
    // Items above the cap count as well: with a cap of 20, both level 20 and level 25 are stopped.
    return item.CurrentLevel >= unlocks.GetTotalItemLevelCap();
}

std::vector<CostRecord> ItemLevelUpgradeService::GetCost(const Item& item) const {
    if (!HasNextLevel(item)) return {};
    // The price belongs to the level to be reached, so an item at level 4 asks for level 5.
    return items.GetUpgradeCost(item.StaticData->CounterType, item.CurrentLevel + 1, item.StaticData->UpgradeId);
}

// The id is taken by value because the coroutine is suspended during the payment, when a caller's
// string might be gone.
Task<bool> ItemLevelUpgradeService::Upgrade(std::string itemId) {
    if (!inventory.HaveItem(itemId)) co_return false;
    const auto item = inventory.GetSpecificItem(itemId);
    if (!HasNextLevel(*item)) {
        // `HasNextLevel` fails for two reasons. If the table still has a row, the cap stopped the
        // item; otherwise the table has ended.
        toasts.ShowText(IsInTable(*item) ? Texts::ToastMesLevelCapReached : Texts::ToastMesAlreadyMaxLevel);
        co_return false;
    }
    // A payment that throws skips the upgrade. Cancellation is passed on, so that whoever awaits
    // this can tell it from a failed payment.
    try {
        co_await pay.MakePayments(GetCost(*item), StaticValue::Location::UpgradeItem);
        user.UpgradeItem(itemId);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Info("{0} stays at its level: {1}", itemId, error.what());
        co_return false;
    }
    FireUpgradeRefreshSignals(signals);
    co_return true;
}

// ---- Star

bool ItemStarUpgradeService::IsMaterialCost(const CostRecord& cost) {
    return cost.PaymentType == StarUpgradeCost::Type;
}

// Replaces the placeholders of the table with real asset ids. It works on a copy, as the records
// belong to the blueprint and serve other items too.
std::optional<std::vector<CostRecord>>
ItemStarUpgradeService::ResolveCosts(const Item& item, const std::vector<CostRecord>& costs,
                                     const std::vector<std::string>& materialIds) const {
    std::vector<CostRecord> resolved = costs;
    for (CostRecord& cost : resolved) {
        if (IsMaterialCost(cost)) {
            // Here the asset id holds the star that the material must have, such as "2". Text that
            // is no number becomes 0 and makes the whole list unusable.
            const int star = ParseInt(cost.CostAssetId).value_or(0);
            if (star < 1) return {};
            cost.CostAssetId = StarUpgradeCost::BuildCostAssetId(item.Id, star, materialIds);
        } else if (cost.CostAssetId == "shard_type") {
            const auto* shard = shards.TryGetValue(item.StaticData->CounterType);
            // This returns an empty optional, not an empty list, which would read as an upgrade
            // without a price.
            if (!shard) return {};
            cost.CostAssetId = shard->Shard;
        }
    }
    return resolved;
}

bool ItemStarUpgradeService::HasNextStar(const Item& item) const {
    const ItemStarUpgradeRecord* next = item.StaticData ? upgrades.TryGetValue(item.GetItemStar() + 1) : nullptr;
    // The costs are resolved only to see whether that is possible; what the player owns isn't
    // checked.
    return next && !item.IsSalvaging && ResolveCosts(item, next->CostRecords, {});
}

// Beyond the last star, or when a cost can't be resolved, the plan still comes back with its stars
// and levels, but without a record, so `CanUpgrade` is false. Callers have to check both the
// optional and the plan.
std::optional<ItemStarUpgradePlan>
ItemStarUpgradeService::TryCreateUpgradePlan(const Item& item, const std::vector<std::string>& materialIds) const {
    if (!item.StaticData) return {};
    ItemStarUpgradePlan plan;
    plan.CurrentStar = item.GetItemStar();
    plan.TargetStar = plan.CurrentStar + 1;
    // Star 1 starts at level 1, star 2 at level 6 and star 3 at level 11.
    plan.TargetInitialLevel = GetMinimumInitialLevelForStar(plan.TargetStar);
    plan.IsTargetAvailable = !item.IsSalvaging;
    const ItemStarUpgradeRecord* record = upgrades.TryGetValue(plan.TargetStar);
    auto costs = record ? ResolveCosts(item, record->CostRecords, materialIds) : std::nullopt;
    if (!costs) return plan;
    // Set only once the costs are resolved: a plan with a record has its complete price.
    plan.UpgradeRecord = record;
    plan.CostRecords = std::move(*costs);
    plan.HasEnoughCosts = transactions.VerifyCosts(plan.CostRecords);
    return plan;
}

// Works on a clone, so the real item keeps its values. Whether the player can pay doesn't matter
// here, only that the next star has a usable record.
std::optional<Item> ItemStarUpgradeService::CreatePreviewAfterUpgrade(const Item& item) const {
    auto plan = TryCreateUpgradePlan(item);
    if (!plan || !plan->UpgradeRecord) return {};
    Item preview = item.Clone();
    preview.InitialLevel = plan->TargetInitialLevel;
    items.GenerateMainStats(preview);
    items.ReCalculateSubStat(preview);
    // Power comes last, once the main and sub stats have been redone for the new initial level.
    items.CalculatePower(preview);
    return preview;
}

std::vector<std::shared_ptr<Item>> ItemStarUpgradeService::GetEligibleMaterialItems(const Item& target,
                                                                                    int requiredStar) const {
    return StarUpgradeCost::EligibleMaterials(target, requiredStar, user);
}

// Takes materials in the order in which `GetEligibleMaterialItems` lists them. The result may be
// too short: with 3 eligible items and 5 required it holds 3 ids, so callers must compare the
// count.
std::vector<std::string> ItemStarUpgradeService::AutoChooseMaterialItemIds(const Item& target, int requiredStar,
                                                                           int requiredCount) const {
    std::vector<std::string> ids;
    for (auto& item : GetEligibleMaterialItems(target, requiredStar)) {
        if (static_cast<int>(ids.size()) < requiredCount) ids.push_back(item->Id);
    }
    return ids;
}

Task<bool> ItemStarUpgradeService::UpgradeStar(std::string itemId, std::vector<std::string> materialIds,
                                               bool isRefreshAfterUpgrade) {
    if (!inventory.HaveItem(itemId)) co_return false;
    // The plan is made anew from the current item and materials, as a plan that a view made
    // earlier may be out of date.
    auto plan = TryCreateUpgradePlan(*inventory.GetSpecificItem(itemId), materialIds);
    if (!plan || !plan->CanUpgrade()) co_return false;
    // If this throws, the star stays as it is.
    co_await transactions.MakePayments(plan->CostRecords, StaticValue::Location::UpgradeItemStar);
    user.UpgradeItemStar(itemId, plan->TargetStar, isRefreshAfterUpgrade, true);
    if (isRefreshAfterUpgrade) FireUpgradeRefreshSignals(signals);
    co_return true;
}

// For callers that upgraded with `isRefreshAfterUpgrade` off and refresh later. The hero's power
// is calculated before the signals, so that listeners can show the new one.
void ItemStarUpgradeService::RefreshAfterUpgrade() {
    user.CalculateCurrentHeroPower(true);
    FireUpgradeRefreshSignals(signals);
}

// ---- Rarity

namespace {

// Slack for rounding: a quotient that should be 7 may come out slightly lower, and cutting off its
// fraction would lose a unit.
constexpr float nearly = 0.0001f;

// A limit of 0 or less means no limit. With 2 percent per unit and a limit of 10, 4 units give 8
// and 8 units give 10. Negative amounts count as 0, so they can't enlarge the room in
// `RoomForChance`.
float ChanceOf(const ItemRarityUpgradeCostRecord& cost, int amount) {
    const float chance = cost.ChancePerUnit * static_cast<float>(amount);
    return std::max(0.f, cost.MaxChanceFromThisCost > 0 ? std::min(chance, cost.MaxChanceFromThisCost) : chance);
}

} // namespace

// Rounds down to whole units that fit: at 2.5 percent per unit, a limit of 10 and a room of 6, the
// result is 2, since a third unit would reach 7.5.
int ItemRarityUpgradeService::UsefulAmount(const ItemRarityUpgradeCostRecord& cost, float room) {
    if (cost.ChancePerUnit <= 0) return 0;
    if (cost.MaxChanceFromThisCost > 0) room = std::min(room, cost.MaxChanceFromThisCost);
    const float units = (room + nearly) / cost.ChancePerUnit;
    // Converting infinity or a number beyond the range of int is undefined, so large results are
    // caught before the cast.
    return units < 1e9f ? static_cast<int>(units) : std::numeric_limits<int>::max();
}

// The material itself is left out, so its own chosen amount doesn't reduce its room. With a
// highest chance of 60 and others that add 25 and 20, 15 remain. The infinity for "no limit" can
// go straight into `UsefulAmount`.
float ItemRarityUpgradeService::RoomForChance(const ItemRarityUpgradeRecord& record, const std::string& costAssetId,
                                              const SelectedAmounts& amounts) {
    if (record.MaxTotalChance <= 0) return std::numeric_limits<float>::infinity();
    float room = record.MaxTotalChance;
    for (const auto& other : record.CostRecords) {
        const auto chosen = amounts.find(other.CostAssetId);
        if (other.CostAssetId != costAssetId && chosen != amounts.end()) room -= ChanceOf(other, chosen->second);
    }
    return std::max(room, 0.f);
}

std::optional<ItemRarityUpgradePlan>
ItemRarityUpgradeService::TryCreateUpgradePlan(const Item& item, const SelectedAmounts& amounts) const {
    const ItemRarityUpgradeRecord* record = item.StaticData ? upgrades.TryGetValue(item.Rarity) : nullptr;
    // A record has to lead upwards; one that would keep or lower the rarity yields no plan.
    if (!record || record->TargetRarity <= item.Rarity) return {};

    ItemRarityUpgradePlan plan{.UpgradeRecord = record,
                               .CurrentRarity = item.Rarity,
                               .TargetRarity = record->TargetRarity,
                               .MaxTotalChance = record->MaxTotalChance,
                               .IsTargetAvailable = !item.IsSalvaging};
    for (const auto& cost : record->CostRecords) {
        // One incomplete cost rejects the whole record, rather than offering the upgrade without
        // that material.
        if (cost.CostAssetId.empty() || cost.PaymentType.empty()) return {};
        auto chosen = amounts.find(cost.CostAssetId);
        const int selected = chosen == amounts.end() ? 0 : chosen->second;
        // Materials that aren't selected or add no chance are left out of the price too.
        if (selected < 1 || cost.ChancePerUnit <= 0) continue;
        int used = selected;
        float chance = cost.ChancePerUnit * static_cast<float>(selected);
        const float cap = cost.MaxChanceFromThisCost;
        if (cap > 0 && std::isfinite(cap)) {
            // Whole units within the material's limit. At 3 percent per unit and a limit of 10
            // that is 3: of 5 selected, 3 are used for 9 percent, and the plan is marked as beyond
            // its caps, which blocks the upgrade.
            const float units = std::floor((cap + nearly) / cost.ChancePerUnit);
            if (units < 1) continue;
            if (static_cast<float>(selected) > units) {
                used = static_cast<int>(units);
                plan.IsSelectionWithinCaps = false;
            }
            // The slack above can let the product pass the limit by a hair, hence the minimum.
            chance = std::min(cost.ChancePerUnit * static_cast<float>(used), cap);
        }
        plan.CostRecords.push_back({cost.CostAssetId, static_cast<float>(used), cost.PaymentType});
        plan.CostContributions.push_back({cost.CostAssetId, cost.PaymentType, used, cost.ChancePerUnit, chance, cap});
        plan.TotalChance += chance;
    }
    if (plan.MaxTotalChance > 0) {
        // Unlike above, the amounts aren't reduced here. Materials worth 45 and 30 with a highest
        // chance of 60 show 60, and `CanUpgrade` refuses until the selection is smaller.
        if (plan.TotalChance > plan.MaxTotalChance + nearly) plan.IsSelectionWithinCaps = false;
        plan.TotalChance = std::min(plan.TotalChance, plan.MaxTotalChance);
    }
    plan.HasEnoughCosts = transactions.VerifyCosts(plan.CostRecords);
    return plan;
}

Task<ItemRarityUpgradeResult> ItemRarityUpgradeService::UpgradeRarity(std::string itemId, SelectedAmounts amounts,
                                                                      bool isRefreshAfterUpgrade) {
    if (!inventory.HaveItem(itemId)) co_return ItemRarityUpgradeResult{};
    auto plan = TryCreateUpgradePlan(*inventory.GetSpecificItem(itemId), amounts);
    if (!plan) co_return ItemRarityUpgradeResult{};
    // Filled before the check, so a refused upgrade still reports its chance and price.
    // `Attempted` tells a refusal from a failed roll.
    ItemRarityUpgradeResult result{.CurrentRarity = plan->CurrentRarity,
                                   .TargetRarity = plan->TargetRarity,
                                   .SuccessChance = plan->TotalChance,
                                   .CostRecords = plan->CostRecords};
    if (!plan->CanUpgrade()) co_return result;
    // Paid before the roll: if the payment throws, there is no roll, and a failed roll doesn't
    // give the material back.
    co_await transactions.MakePayments(plan->CostRecords, StaticValue::Location::UpgradeItemRarity);
    result.Attempted = true;
    result.RollValue = GlobalRandom::Range(0.f, 100.f);
    // A chance of 35 succeeds with a roll of 34.9 and fails with 35. From 100 on the roll is
    // ignored, so that its upper end can't spoil a certain upgrade.
    result.Success = plan->TotalChance >= 100 || result.RollValue < plan->TotalChance;
    if (result.Success) user.UpgradeItemRarity(itemId, plan->TargetRarity, isRefreshAfterUpgrade, true);
    // Also after a failed roll, since the material is gone.
    if (isRefreshAfterUpgrade) FireUpgradeRefreshSignals(signals);
    co_return result;
}

void ItemRarityUpgradeService::RefreshAfterUpgrade() {
    user.CalculateCurrentHeroPower(true);
    FireUpgradeRefreshSignals(signals);
}

// ---- Modifiers

std::vector<CostRecord> ItemRerollService::GetCost(const Item& item, const std::vector<int>& locked) const {
    // The price depends on how many modifiers are locked. With 2 of 4 locked the count 2 is
    // passed, with all 4 it is -1. An item without modifiers also gets -1.
    const int count = static_cast<int>(locked.size());
    const bool isAll = count == static_cast<int>(item.Modifiers.size());
    return items.GetRerollCost(item.StaticData->CounterType, StaticValue::RerollType::Normal, isAll ? -1 : count);
}

Task<bool> ItemRerollService::Reroll(std::string itemId, std::vector<int> locked) {
    if (!inventory.HaveItem(itemId)) co_return false;
    try {
        co_await pay.MakePayments(GetCost(*inventory.GetSpecificItem(itemId), locked),
                                  StaticValue::Location::RerollItemModifier);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Info("{0} keeps its extras: {1}", itemId, error.what()); // the player has seen a toast
        co_return false;
    }
    // Outside the `try`, so an error while applying isn't mistaken for a failed payment.
    Apply(itemId, locked);
    co_return true;
}

// Looks the offer up anew on every call, since it can expire or be used up between showing the
// button and pressing it.
std::shared_ptr<ExchangePackageData> ItemRerollService::Film() const {
    if (!shop || params.RerollModifierAdsPackageId.empty()) return nullptr;
    auto package = shop->QueryExchangePackage(params.RerollModifierAdsPackageId);
    PurchaseOptionData* option = nullptr;
    // The order matters: `option` is filled by the purchase check and read only after that has
    // succeeded.
    const bool isOffered = package && package->IsUnlocked && !package->IsExpired() &&
                           shop->TryGetPossiblePurchaseOptions(package, 1, option) &&
                           std::ranges::count(option->Record->Costs, PaymentTypes::Ads, &CostRecord::PaymentType) > 0;
    return isOffered ? package : nullptr;
}

// `whenEnded` runs on every outcome handled here: no offer, success or error. A caller can
// therefore unlock its buttons there.
void ItemRerollService::RerollByFilm(const std::string& itemId, const std::vector<int>& locked,
                                     std::function<void()> whenEnded) {
    const auto package = Film();
    if (!package) return whenEnded();
    // Id, locks and callback are captured as copies because the purchase may end after this method
    // has returned. The service itself is captured by pointer and must still exist then.
    auto apply = [this, itemId, locked, whenEnded](const TransactionResult&) {
        Apply(itemId, locked);
        whenEnded();
    };
    shop->PurchaseExchangePackage(package, 1, apply, [whenEnded](const Error&) { whenEnded(); });
}

// Shared by both ways of paying. The item is looked up again, as it may have gone in the meantime.
void ItemRerollService::Apply(const std::string& itemId, const std::vector<int>& locked) {
    if (!inventory.HaveItem(itemId)) return;
    user.RerollItemModifiers(itemId, locked, true);
    signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::ReRollWeaponModifier, {itemId}, 1});
    FireUpgradeRefreshSignals(signals);
}

} // namespace Game
