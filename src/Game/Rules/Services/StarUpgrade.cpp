/*
 * Translates the price of a star upgrade to and from a text id, and works out which stored items
 * can pay it. BuildCostAssetId writes target, star and chosen materials, and TryParseCostAssetId
 * reads the same format back. A parsed cost is then held against the storage, first for all
 * eligible items and then for the chosen ones. The storage is only read here; nothing is taken
 * from it.
 */
#include "Game/Rules/Services/StarUpgrade.h"

#include <charconv>

namespace Game {

namespace {

constexpr char CostAssetIdSeparator = '|', SelectedMaterialSeparator = '>', SelectedMaterialIdSeparator = ',';

// Linear search keeps the order of first appearance, so the same choice made twice counts once;
// empty ids are dropped.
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
        text += (i == 0 ? SelectedMaterialSeparator : SelectedMaterialIdSeparator) + chosen[i];
    }
    return text;
}

std::optional<StarUpgradeCost> StarUpgradeCost::TryParseCostAssetId(std::string_view text) {
    // The last bar counts, so a target id may contain one: "a|b|3" gives the target "a|b" and star
    // 3. Material ids must not contain it.
    size_t bar = text.rfind(CostAssetIdSeparator);
    if (bar == std::string_view::npos || bar == 0) return {};
    StarUpgradeCost cost;
    cost.TargetId = text.substr(0, bar);
    text.remove_prefix(bar + 1);
    size_t arrow = std::min(text.find(SelectedMaterialSeparator), text.size());
    auto read = std::from_chars(text.data(), text.data() + arrow, cost.Star);
    // The number has to fill everything up to the arrow, so "3x", an empty star and zero are all
    // rejected.
    if (read.ec != std::errc() || read.ptr != text.data() + arrow || cost.Star <= 0) return {};
    // For "3>axe_7,axe_9" the first round cuts off "3>" and adds axe_7, the second adds axe_9 and
    // ends, as no comma is left.
    while (arrow < text.size()) {
        text.remove_prefix(arrow + 1);
        arrow = std::min(text.find(SelectedMaterialIdSeparator), text.size());
        AddOnce(cost.MaterialIds, text.substr(0, arrow));
    }
    return cost;
}

std::vector<std::string> StarUpgradeCost::EligibleMaterials(const IItemStorage& storage) const {
    auto items = storage.GetStoredItems();
    auto target = std::find_if(items.begin(), items.end(), [&](const StoredItem& item) { return item.Id == TargetId; });
    // Without the target or its trait nothing can match, so the cost can't be paid.
    if (target == items.end() || target->PrimaryTrait.empty()) return {};
    std::string trait = target->PrimaryTrait;
    std::erase_if(items, [&](const StoredItem& item) {
        return item.Id == TargetId || item.IsBusy || item.Star != Star || item.PrimaryTrait != trait;
    });
    // Stable, so items added at the same time keep the order of the storage.
    std::stable_sort(items.begin(), items.end(), [](auto& a, auto& b) { return a.AddTime < b.AddTime; });
    std::vector<std::string> ids;
    for (const StoredItem& item : items) ids.push_back(item.Id);
    return ids;
}

std::vector<std::string> StarUpgradeCost::PayableMaterials(const IItemStorage& items) const {
    auto eligible = EligibleMaterials(items);
    if (MaterialIds.empty()) return eligible;
    std::vector<std::string> chosen = MaterialIds;
    // Chosen items that have become busy, changed their star or left the storage drop out, so the
    // result can be shorter than the choice, even empty.
    std::erase_if(chosen, [&](const std::string& id) {
        return std::find(eligible.begin(), eligible.end(), id) == eligible.end();
    });
    return chosen;
}

} // namespace Game
