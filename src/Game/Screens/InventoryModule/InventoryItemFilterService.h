#pragma once
// What of the player's items a list shows, and in which order.

#include "Game/Rules/UserData/InventoryManager.h"

namespace Game {

enum class InventoryItemSortKey { Recent, Level, Rarity, Slot, Power, Star };
enum class InventorySortDirection { Ascending, Descending };
enum class ItemSortingType { Recent, Level, Rarity, Slot }; // as the player sees it
REFLECT_ENUM(ItemSortingType, Recent, Level, Rarity, Slot)
enum class ItemTypeFilterType { All, Weapon, Equipment };

struct InventoryItemSortRule {
    InventoryItemSortKey Key;
    InventorySortDirection Direction;
};
// The first rule decides; each further one decides among equals.
struct InventoryItemSortProfile {
    std::string Id;
    ItemSortingType DisplaySortingType = ItemSortingType::Recent;
    std::vector<InventoryItemSortRule> Rules;

    InventorySortDirection PrimaryDirection() const {
        return Rules.empty() ? InventorySortDirection::Descending : Rules.front().Direction;
    }
};

namespace InventoryItemSortProfiles {
const std::vector<InventoryItemSortProfile>& InventoryDefaultProfiles(); // the best first
const std::vector<InventoryItemSortProfile>& SalvageDefaultProfiles();   // the worst first
const InventoryItemSortProfile& GetDefaultProfile(ItemSortingType type);
} // namespace InventoryItemSortProfiles

struct InventoryItemFilterState {
    ItemSortingType SortingType = ItemSortingType::Recent;
    std::optional<InventoryItemSortProfile> SortProfile;
    ItemTypeFilterType ItemTypeFilter = ItemTypeFilterType::All;
    OrderedSet<std::string> SelectedSynergyIds;
    OrderedSet<Rarity> SelectedRarities;

    void SetRarity(Rarity rarity, bool isSelected) {
        isSelected ? void(SelectedRarities.insert(rarity)) : void(SelectedRarities.erase(rarity));
    }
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

    Items FilterAvailableItems(const InventoryItemFilterState& state) const {
        return FilterItems(inventory.GetAllAvailableItems(), state);
    }
    Items FilterItems(Items items, const InventoryItemFilterState& state) const;
    static void SortItems(Items& items, const InventoryItemSortProfile& profile);

    bool IsInventoryFilterActive(const InventoryItemFilterState& state) const;
    static bool HasActiveRarityFilter(const InventoryItemFilterState& state); // all of them are no filter
    std::vector<std::string> GetAllSynergyIds() const;
    static int GetSlotCount(const Item& item); // cells that it covers
    static ItemSortingType GetNextSortingType(ItemSortingType type);

private:
    const InventoryManager& inventory;
    const SynergyBlueprint& synergies;
};

} // namespace Game
