/*
 * Prepares the item lists and prices of the upgrade pages and registers their components.
 * SetUpTargets gives a sorting bar its data source and a default order of its own, and SortPrices
 * turns a loose list of prices into one total per currency.
 */
#include "Game/Screens/ItemUpgrades/ItemUpgrades.h"

#include "Game/Screens/ItemUpgrades/RarityTab.h"
#include "Game/Screens/ItemUpgrades/StarTab.h"

namespace Game {

void SetUpTargets(SortingFilterTabController& bar, std::initializer_list<InventoryItemSortKey> keys,
                  std::function<InventoryItemFilterService::Items()> source,
                  std::function<void(InventoryItemFilterService::Items)> show) {
    std::vector<InventoryItemSortProfile> profiles = InventoryItemSortProfiles::InventoryDefaultProfiles();
    // The default profiles have to contain one for Rarity, as it is rewritten in place.
    const auto byRarity =
        std::ranges::find(profiles, ItemSortingType::Rarity, &InventoryItemSortProfile::DisplaySortingType);
    byRarity->Id = "ItemUpgradeMainRarityDescending";
    byRarity->Rules.clear();
    for (const InventoryItemSortKey key : keys) byRarity->Rules.push_back({key, InventorySortDirection::Descending});
    // Keeps the cyclic order of the others: A, B, Rarity, D becomes Rarity, D, A, B.
    std::rotate(profiles.begin(), byRarity, profiles.end()); // the first profile is the default
    // No listener is set while the bar is half configured, so none is called with a mixed state;
    // `show` hears only of later changes.
    bar.OnSortingFilterChanged = nullptr;
    bar.ItemSourceProvider = std::move(source);
    bar.SetSortProfiles(std::move(profiles));
    bar.Reset();
    bar.OnSortingFilterChanged = std::move(show);
}

HeroUpgradeRequirementAdapter::Prices SortPrices(HeroUpgradeRequirementAdapter::Prices prices,
                                                 std::initializer_list<std::string_view> first) {
    // Ids that aren't in `first` all share the rank after its last entry, so the id decides among
    // them.
    const auto rank = [&](const auto& price) {
        return std::pair(std::ranges::find(first, price.first) - first.begin(), std::string_view(price.first));
    };
    std::ranges::sort(prices, {}, rank);
    HeroUpgradeRequirementAdapter::Prices total;
    for (const auto& price : prices) {
        // Equal ids are neighbours after sorting, so comparing with the last total is enough. With
        // Gold in `first`, the prices B 2, Gold 5, B 3 become Gold 5, B 5.
        if (total.empty() || total.back().first != price.first)
            total.push_back(price);
        else
            total.back().second += price.second;
    }
    return total;
}

void InstallItemUpgrades(Container&) {
    RegisterComponents<ItemRarityUpgraderView, ItemSimplifyUpgradeStarAdapter, ItemSimplifyUpgradeStarView,
                       ItemStarUpgraderView, ItemUpgradeRarityBuildingTabView, ItemUpgradeStarBuildingTabView,
                       ItemUpgradingView, ResourceSettingUpgradeRarityAdapter, ResourceSettingUpgradeRarityView>();
}

} // namespace Game
