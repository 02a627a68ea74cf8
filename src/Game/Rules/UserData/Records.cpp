/*
 * Derives stats and abilities from an item's static data, copies items, and tells which backpack
 * slots can still be unlocked.
 */
#include "Game/Rules/UserData/UserProfile.h"

namespace Game {

StatDictionary& Item::GetCurrentStatsDict() {
    // Empty means not computed yet, so an item without StaticData gets here on each call.
    if (CurrentStatsDictionary.empty()) ReApplyStats();
    return CurrentStatsDictionary;
}

void Item::ReApplyStats() { CurrentStatsDictionary = StaticData ? StaticData->GetStatDictionary() : StatDictionary(); }

std::vector<AbilityIdToLevel> Item::GetAllAbilities() const {
    std::vector<AbilityIdToLevel> abilities;
    if (!StaticData) return abilities;
    for (const Blueprints::AbilityRecord& ability : StaticData->Abilities)
        abilities.push_back({ability.AbilityName, ability.AbilityLevel});
    return abilities;
}

Item Item::Clone() const {
    Item copy = *this;
    copy.ItemEntity = {};
    return copy;
}

Item Item::NextLevelItemData() const {
    Item next = Clone();
    ++next.CurrentLevel;
    next.CurrentPower = 0;
    return next;
}

bool Backpack::IsSlotReadyToUnlock(int slot) const {
    auto has = [slot](const std::vector<int>& cells) { return std::ranges::find(cells, slot) != cells.end(); };
    // With a final size of {1, 2, 3} and a current one of {1, 2}, only slot 3 is ready.
    return has(FinalBackpackSize) && !has(CurrentBackpackSize);
}

} // namespace Game
