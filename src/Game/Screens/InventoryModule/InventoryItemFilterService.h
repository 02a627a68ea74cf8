/*
 * Describes what an inventory list shows and in what order, and applies it.
 * `InventoryItemFilterState` holds the player's choices, the profiles hold the sort rules, and the
 * service combines both without keeping results, so a list has to be filtered again after each
 * change of the state.
 */
#pragma once
// Filters and sorts the items of the inventory lists.

#include "Game/Rules/UserData/InventoryManager.h"

namespace Game {

// Power and Star have no `ItemSortingType` of their own; the default profiles use Power only to
// break ties and leave Star out.
enum class InventoryItemSortKey { Recent, Level, Rarity, Slot, Power, Star };
enum class InventorySortDirection { Ascending, Descending };
// `GetNextSortingType` steps through these by number, so their order is the order in which the
// sortings follow one another.
enum class ItemSortingType { Recent, Level, Rarity, Slot }; // as shown to the player
REFLECT_ENUM(ItemSortingType, Recent, Level, Rarity, Slot)
enum class ItemTypeFilterType { All, Weapon, Equipment };

struct InventoryItemSortRule {
    InventoryItemSortKey Key;
    InventorySortDirection Direction;
};
// Rules in order of priority: each one orders the items that are equal by those before it.
struct InventoryItemSortProfile {
    std::string Id;
    ItemSortingType DisplaySortingType = ItemSortingType::Recent;
    std::vector<InventoryItemSortRule> Rules;

    // Without rules the answer is Descending, which matches the fallback profile that `SortItems`
    // uses then.
    InventorySortDirection PrimaryDirection() const {
        return Rules.empty() ? InventorySortDirection::Descending : Rules.front().Direction;
    }
};

namespace InventoryItemSortProfiles {
const std::vector<InventoryItemSortProfile>& InventoryDefaultProfiles(); // best items first
const std::vector<InventoryItemSortProfile>& SalvageDefaultProfiles();   // worst items first
const InventoryItemSortProfile& GetDefaultProfile(ItemSortingType type);
} // namespace InventoryItemSortProfiles

struct InventoryItemFilterState {
    ItemSortingType SortingType = ItemSortingType::Recent;
    // When empty, the default profile for `SortingType` applies.
    std::optional<InventoryItemSortProfile> SortProfile;
    ItemTypeFilterType ItemTypeFilter = ItemTypeFilterType::All;
    OrderedSet<std::string> SelectedSynergyIds;
    OrderedSet<Rarity> SelectedRarities;

    void SetRarity(Rarity rarity, bool isSelected) {
        isSelected ? void(SelectedRarities.insert(rarity)) : void(SelectedRarities.erase(rarity));
    }
    // Sets both fields so that the displayed type matches the order in use. Assigning
    // `SortingType` alone has no effect on the order while a profile is set.
    void SetSortProfile(const InventoryItemSortProfile& profile) {
        SortProfile = profile;
        SortingType = profile.DisplaySortingType;
    }
};

class InventoryItemFilterService {
public:
    using Items = std::vector<std::shared_ptr<Item>>;

    InventoryItemFilterService(const InventoryManager& inventory, const SynergyBlueprint& synergies)
        : inventory(inventory), synergies(synergies) {}

    // Starts from the available items of the inventory; use `FilterItems` for any other list.
    Items FilterAvailableItems(const InventoryItemFilterState& state) const {
        return FilterItems(inventory.GetAllAvailableItems(), state);
    }
    Items FilterItems(Items items, const InventoryItemFilterState& state) const;
    static void SortItems(Items& items, const InventoryItemSortProfile& profile);

    bool IsInventoryFilterActive(const InventoryItemFilterState& state) const;
    static bool HasActiveRarityFilter(const InventoryItemFilterState& state); // all selected: no filter
    std::vector<std::string> GetAllSynergyIds() const;
    static int GetSlotCount(const Item& item); // number of backpack cells that it covers
    static ItemSortingType GetNextSortingType(ItemSortingType type);

private:
    const InventoryManager& inventory;
    const SynergyBlueprint& synergies;
};

} // namespace Game
