/*
 * Supplies the readers of the backpack tables and answers questions about the levels of a synergy.
 * The two value lists keep the order of SynergyLevels, so equal indices describe the same level.
 */
#include "Game/Data/Blueprints/Backpack.h"

namespace Game {

BLUEPRINT_READER(UpgradeBackpackBlueprint)
BLUEPRINT_READER(ExpandInventoryBlueprint)
BLUEPRINT_READER(InventoryRuleBlueprint)
BLUEPRINT_READER(HomeCollectionBlueprint)
BLUEPRINT_READER(SynergyBlueprint)

const SynergyLevel& SynergyRecord::GetNextOrMaxLevel(int level) const {
    if (SynergyLevels.empty()) throw Error("The synergy {0} has no levels", Id);
    // The index is one ahead of the level: 1 gives the second entry, and a level past the end
    // gives the last.
    return SynergyLevels[std::clamp<int>(level, 0, static_cast<int>(SynergyLevels.size()) - 1)];
}
std::vector<int> SynergyRecord::GetRequirementValueLevels() const {
    std::vector<int> values;
    for (const SynergyLevel& level : SynergyLevels) values.push_back(level.Requirement.RequirementValue);
    return values;
}
std::vector<float> SynergyRecord::GetBonusValueLevels() const {
    std::vector<float> values;
    for (const SynergyLevel& level : SynergyLevels) values.push_back(level.BonusSynergy.ModifierValue * 100);
    return values;
}

} // namespace Game
