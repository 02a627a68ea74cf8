#pragma once
// Shared helpers of the star and rarity upgrade pages. Whoever shows these pages creates their presenters.

#include "Game/Screens/HeroScreens/RequirementRows.h"
#include "Game/Screens/InventoryScreens/InventoryTab.h"

namespace Game {

// Lists items in descending order of `keys` by default.
void SetUpTargets(SortingFilterTabController& bar, std::initializer_list<InventoryItemSortKey> keys,
                  std::function<InventoryItemFilterService::Items()> source,
                  std::function<void(InventoryItemFilterService::Items)> show);

// Sums prices by currency: those of `first` in front, the others by id.
HeroUpgradeRequirementAdapter::Prices SortPrices(HeroUpgradeRequirementAdapter::Prices prices,
                                                 std::initializer_list<std::string_view> first);

// Updates the hero's power and all item views at the end of its scope, so that the result isn't shown before its
// animation.
template<class Service> struct RefreshAtEnd {
    Service* Upgrades; // null: nothing has changed
    ~RefreshAtEnd() {
        if (Upgrades) Upgrades->RefreshAfterUpgrade();
    }
};
template<class Service> RefreshAtEnd(Service*) -> RefreshAtEnd<Service>;

void InstallItemUpgrades(Container& project);

} // namespace Game
