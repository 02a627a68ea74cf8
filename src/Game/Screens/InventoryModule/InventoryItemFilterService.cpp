/*
 * Decides which items an inventory list shows and in what order. `FilterItems` drops the items
 * that fail one of the state's filters, then hands the rest to `SortItems`, which compares them
 * key by key along a sort profile. The profile is the state's own or the default for its sorting
 * type. `SortValue` turns each key into a number, so one comparison serves them all.
 */
#include "Game/Screens/InventoryModule/InventoryItemFilterService.h"

namespace Game {

namespace InventoryItemSortProfiles {

namespace {

using enum InventoryItemSortKey;

// Each key gets the same direction, so the tie-breakers run the same way as the main key.
InventoryItemSortProfile Profile(std::string id, ItemSortingType display, InventorySortDirection direction,
                                 std::initializer_list<InventoryItemSortKey> keys) {
    InventoryItemSortProfile profile{std::move(id), display, {}};
    for (InventoryItemSortKey key : keys) profile.Rules.push_back({key, direction});
    return profile;
}

} // namespace

const std::vector<InventoryItemSortProfile>& InventoryDefaultProfiles() {
    constexpr auto down = InventorySortDirection::Descending;
    // Built on the first call and kept, so references to the profiles stay valid. The first entry
    // is also the fallback of `SortItems` for a profile without rules.
    static const std::vector profiles{
        Profile("InventoryRecentDescending", ItemSortingType::Recent, down, {Recent, Level, Rarity, Power}),
        Profile("InventoryLevelDescending", ItemSortingType::Level, down, {Level, Rarity, Recent, Power}),
        Profile("InventoryRarityDescending", ItemSortingType::Rarity, down, {Rarity, Level, Recent, Power}),
        Profile("InventorySlotDescending", ItemSortingType::Slot, down, {Slot, Rarity, Level, Power, Recent}),
    };
    return profiles;
}

const std::vector<InventoryItemSortProfile>& SalvageDefaultProfiles() {
    constexpr auto up = InventorySortDirection::Ascending;
    // Among items of equal level, the lowest rarity comes first, then the lowest power, then the
    // oldest.
    static const std::vector profiles{
        Profile("SalvageLevelAscending", ItemSortingType::Level, up, {Level, Rarity, Power, Recent}),
        Profile("SalvageRarityAscending", ItemSortingType::Rarity, up, {Rarity, Level, Power, Recent}),
        Profile("SalvageRecentAscending", ItemSortingType::Recent, up, {Recent, Level, Rarity, Power}),
        Profile("SalvageSlotAscending", ItemSortingType::Slot, up, {Slot, Level, Rarity, Power, Recent}),
    };
    return profiles;
}

// The result of `find` is dereferenced unchecked, which works because the inventory list has a
// profile for each `ItemSortingType`. A new type needs one there, too.
const InventoryItemSortProfile& GetDefaultProfile(ItemSortingType type) {
    return *std::ranges::find(InventoryDefaultProfiles(), type, &InventoryItemSortProfile::DisplaySortingType);
}

} // namespace InventoryItemSortProfiles

namespace {

// Selecting this many rarities counts as selecting all of them, so it has to follow the `Rarity`
// enum.
constexpr size_t rarityCount = 5;

double SortValue(const Item& item, InventoryItemSortKey key) {
    switch (key) {
    // The sum is compared: 3 gained levels on an initial 2 rank as 5.
    case InventoryItemSortKey::Level: return item.CurrentLevel + item.InitialLevel;
    case InventoryItemSortKey::Rarity: return static_cast<int>(item.Rarity);
    case InventoryItemSortKey::Slot: return InventoryItemFilterService::GetSlotCount(item);
    case InventoryItemSortKey::Power: return item.CurrentPower;
    case InventoryItemSortKey::Star: return item.GetItemStar();
    case InventoryItemSortKey::Recent: break;
    }
    // Seconds since the default `DateTime`, so later additions have larger values and descending
    // order puts the newest first.
    return (item.AddTime - DateTime()).TotalSeconds();
}

} // namespace

// Counts the entries of `Shape` that are 1: {1, 1, 0, 1} gives 3. Items without static data count
// as 0 and rank as the smallest.
int InventoryItemFilterService::GetSlotCount(const Item& item) {
    return item.StaticData ? static_cast<int>(std::ranges::count(item.StaticData->Shape, 1)) : 0;
}

// Cycles through the enum by value: Slot is 3, and (3 + 1) % 4 = 0 leads back to Recent. The 4
// must match the number of values.
ItemSortingType InventoryItemFilterService::GetNextSortingType(ItemSortingType type) {
    return static_cast<ItemSortingType>((static_cast<int>(type) + 1) % 4);
}

// Items are dereferenced, so the list must not contain null; `FilterItems` removes such entries
// first.
void InventoryItemFilterService::SortItems(Items& items, const InventoryItemSortProfile& profile) {
    const auto& rules =
        profile.Rules.empty() ? InventoryItemSortProfiles::InventoryDefaultProfiles().front().Rules : profile.Rules;
    std::ranges::stable_sort(items, [&](const auto& a, const auto& b) {
        for (auto [key, direction] : rules) {
            const double left = SortValue(*a, key), right = SortValue(*b, key);
            // The first key that differs decides. For 3 and 5, `left < right` is true, so the 3
            // goes first in ascending order and the 5 in descending order.
            if (left != right) return (left < right) == (direction == InventorySortDirection::Ascending);
        }
        // Equal items must compare as false for a valid ordering; the stable sort then keeps them
        // in their previous order.
        return false;
    });
}

// Takes the list by value, so the caller's copy keeps its items and order. An item must pass all
// active filters.
InventoryItemFilterService::Items InventoryItemFilterService::FilterItems(Items items,
                                                                          const InventoryItemFilterState& state) const {
    auto isShown = [&](const std::shared_ptr<Item>& item) {
        if (!item) return false;
        const ItemRecord* record = item->StaticData;
        // Equipment means everything that is not a weapon. Items without a record have no known
        // type and appear only under All.
        if (state.ItemTypeFilter != ItemTypeFilterType::All &&
            (!record || (record->ItemType == Blueprints::ItemType::Weapon) !=
                            (state.ItemTypeFilter == ItemTypeFilterType::Weapon)))
            return false;
        // One matching trait is enough; the item need not have all selected synergies.
        if (!state.SelectedSynergyIds.empty() &&
            (!record || std::ranges::none_of(record->Traits, [&](const std::string& trait) {
                return state.SelectedSynergyIds.contains(trait);
            })))
            return false;
        return !HasActiveRarityFilter(state) || state.SelectedRarities.contains(item->Rarity);
    };
    std::erase_if(items, [&](const auto& item) { return !isShown(item); });
    // An explicit profile takes precedence over `SortingType`.
    SortItems(items,
              state.SortProfile ? *state.SortProfile : InventoryItemSortProfiles::GetDefaultProfile(state.SortingType));
    return items;
}

// With a count of 5, no selection and all 5 mean no filter, while 1 to 4 do.
bool InventoryItemFilterService::HasActiveRarityFilter(const InventoryItemFilterState& state) {
    return !state.SelectedRarities.empty() && state.SelectedRarities.size() < rarityCount;
}

// Looks at the filters only; a changed sort order does not count.
bool InventoryItemFilterService::IsInventoryFilterActive(const InventoryItemFilterState& state) const {
    const size_t chosen = state.SelectedSynergyIds.size();
    return (chosen > 0 && chosen != synergies.Count()) || state.ItemTypeFilter != ItemTypeFilterType::All ||
           HasActiveRarityFilter(state);
}

std::vector<std::string> InventoryItemFilterService::GetAllSynergyIds() const {
    std::vector<std::string> ids;
    for (const auto& [id, record] : synergies) {
        if (!id.empty()) ids.push_back(id);
    }
    return ids;
}

} // namespace Game
