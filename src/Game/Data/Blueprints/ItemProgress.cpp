/*
 * Sets up the readers of the item upgrade tables and answers what a star upgrade costs, as the
 * full list or as the number of materials.
 */
#include "Game/Data/Blueprints/ItemProgress.h"
#include "Game/Data/Constants/Payouts.h"

namespace Game {

BLUEPRINT_READER(ItemModifierBlueprint)
BLUEPRINT_READER(RarityToAttributeBlueprint)
BLUEPRINT_READER(ItemLevelToAttributeBlueprint)
BLUEPRINT_READER(ItemRarityUpgradeBlueprint)
BLUEPRINT_READER(ItemStarUpgradeBlueprint)
BLUEPRINT_READER(ItemSalvagePayoutBlueprint)
BLUEPRINT_READER(ItemTypeToPoolsBlueprint)
BLUEPRINT_READER(RerollModifierCostBlueprint)

std::vector<CostRecord> ItemStarUpgradeBlueprint::GetUpgradeCost(int star) const {
    const ItemStarUpgradeRecord* record = TryGetValue(star);
    return record ? record->CostRecords : std::vector<CostRecord>();
}
int ItemStarUpgradeBlueprint::GetUpgradeCostItemCount(int star) const {
    for (const CostRecord& cost : GetUpgradeCost(star)) {
        // The first material cost decides and later ones aren't added; the cast drops any
        // fraction. A star without a row ends in 0 as well, through the empty list.
        if (cost.PaymentType == StaticValue::PaymentPayoutType::ItemStarUpgradeMaterial)
            return static_cast<int>(cost.CostAmount);
    }
    return 0;
}

} // namespace Game
