#pragma once
// The pages on which things get stars and a better rarity; whoever shows them creates their presenters. What both have
// in common stands here.

#include "Game/Screens/HeroScreens/RequirementRows.h"
#include "Game/Screens/InventoryScreens/InventoryTab.h"

namespace Game {

// The best come first, as the keys say.
void SetUpTargets(SortingFilterTabController& bar, std::initializer_list<InventoryItemSortKey> keys,
                  std::function<InventoryItemFilterService::Items()> source,
                  std::function<void(InventoryItemFilterService::Items)> show);

// Each currency once: first these, then the others by their ids.
HeroUpgradeRequirementAdapter::Prices SortPrices(HeroUpgradeRequirementAdapter::Prices prices,
                                                 std::initializer_list<std::string_view> first);

// The hero's power, and whoever shows things, hear of it only when the player has seen how it went.
template<class Service> struct RefreshAtEnd {
    Service* Upgrades; // none when nothing has changed
    ~RefreshAtEnd() {
        if (Upgrades) Upgrades->RefreshAfterUpgrade();
    }
};
template<class Service> RefreshAtEnd(Service*) -> RefreshAtEnd<Service>;

void InstallItemUpgrades(Container& project);

} // namespace Game
