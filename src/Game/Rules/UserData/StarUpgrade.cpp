/*
 * Packs the target, star and chosen materials of an upgrade into one cost id, reads such an id
 * back, and finds the items that can pay for it. Eligibility is worked out anew from the user's
 * spare items at each call, and PayableMaterials narrows that list to the chosen ids. Building and
 * parsing both drop empty and repeated ids through AddOnce.
 */
#include "Game/Rules/UserData/StarUpgrade.h"

#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"

#include <charconv>

namespace Game {

namespace {

constexpr char CostAssetIdSeparator = '|', SelectedMaterialSeparator = '>', SelectedMaterialIdSeparator = ',';

void AddOnce(std::vector<std::string>& ids, std::string_view id) {
    if (!id.empty() && std::find(ids.begin(), ids.end(), id) == ids.end()) ids.emplace_back(id);
}

} // namespace

std::string StarUpgradeCost::BuildCostAssetId(const std::string& targetId, int star,
                                              const std::vector<std::string>& materialIds) {
    std::vector<std::string> chosen;
    for (const std::string& id : materialIds) AddOnce(chosen, id);
    std::string text = targetId + CostAssetIdSeparator + std::to_string(star);
    for (size_t i = 0; i < chosen.size(); ++i) {
        // The first id follows '>' and later ones ',': axe_7, axe_7, axe_9 gives ">axe_7,axe_9".
        // Without ids, no '>' is written.
        text += (i == 0 ? SelectedMaterialSeparator : SelectedMaterialIdSeparator) + chosen[i];
    }
    return text;
}

std::optional<StarUpgradeCost> StarUpgradeCost::TryParseCostAssetId(std::string_view text) {
    // Searches from the end, so a target id may contain the separator: "a|b|3" gives target "a|b"
    // and star 3. Material ids must not contain it.
    size_t bar = text.rfind(CostAssetIdSeparator);
    if (bar == std::string_view::npos || bar == 0) return {};
    StarUpgradeCost cost;
    cost.TargetId = text.substr(0, bar);
    text.remove_prefix(bar + 1);
    // min turns npos into the text's length, so without '>' the whole rest is read as the star.
    size_t arrow = std::min(text.find(SelectedMaterialSeparator), text.size());
    auto read = std::from_chars(text.data(), text.data() + arrow, cost.Star);
    // from_chars stops at the first character that isn't part of the number; comparing the end
    // pointer rejects "3x".
    if (read.ec != std::errc() || read.ptr != text.data() + arrow || cost.Star <= 0) return {};
    // Each pass cuts through the last separator found and reads up to the next. After the last id,
    // arrow equals the text's length and the loop ends.
    while (arrow < text.size()) {
        text.remove_prefix(arrow + 1);
        arrow = std::min(text.find(SelectedMaterialIdSeparator), text.size());
        AddOnce(cost.MaterialIds, text.substr(0, arrow));
    }
    return cost;
}

std::vector<std::shared_ptr<Item>> StarUpgradeCost::EligibleMaterials(const Item& target, int star,
                                                                      const UserDataManager& user) {
    const std::string trait = AssetService::GetPrimarySynergyId(&target);
    // Without this, a target with no trait would match other items that have none.
    if (trait.empty()) return {};
    auto items = user.GetSpareItems();
    std::erase_if(items, [&](const auto& item) {
        return item->Id == target.Id || item->GetItemStar() != star ||
               AssetService::GetPrimarySynergyId(item.get()) != trait;
    });
    // Stable, so items with equal AddTime keep their order from GetSpareItems.
    std::ranges::stable_sort(items, {}, &Item::AddTime);
    return items;
}

std::vector<std::shared_ptr<Item>> StarUpgradeCost::EligibleMaterials(const InventoryManager& inventory,
                                                                      const UserDataManager& user) const {
    if (!inventory.HaveItem(TargetId)) return {};
    return EligibleMaterials(*inventory.GetSpecificItem(TargetId), Star, user);
}

std::vector<std::shared_ptr<Item>> StarUpgradeCost::PayableMaterials(const InventoryManager& inventory,
                                                                     const UserDataManager& user) const {
    auto eligible = EligibleMaterials(inventory, user);
    if (MaterialIds.empty()) return eligible;
    std::vector<std::shared_ptr<Item>> chosen;
    for (const std::string& id : MaterialIds) {
        // Chosen ids that are no longer eligible are skipped, so the result can be shorter than
        // MaterialIds, or empty.
        const auto item = std::ranges::find(eligible, id, &Item::Id);
        if (item != eligible.end()) chosen.push_back(*item);
    }
    return chosen;
}

} // namespace Game
