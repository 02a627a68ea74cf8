/*
 * Pairs the two drop tables with their readers and turns the five fixed rarity columns of an
 * option into lookups by rarity: one gives the weights, the other the pool ids to draw from.
 */
#include "Game/Data/Blueprints/Drops.h"

namespace Game {

BLUEPRINT_READER(ItemDropRateTableBlueprint)
BLUEPRINT_READER(LootPoolTablesBlueprint)

OrderedMap<Rarity, float> DropRateTableOptionRecord::GetWeightByRarity() const {
    return {{Rarity::Common, static_cast<float>(Common)},
            {Rarity::Rare, static_cast<float>(Rare)},
            {Rarity::Epic, static_cast<float>(Epic)},
            {Rarity::Legendary, static_cast<float>(Legendary)},
            {Rarity::Mythic, static_cast<float>(Mythic)}};
}
const std::vector<std::string>& DropRateTableOptionRecord::GetPoolIdByRarity(Rarity rarity) const {
    // The result is a reference, so the empty list must outlive the call.
    static const std::vector<std::string> none;
    switch (rarity) {
    case Rarity::Common: return CommonPoolId;
    case Rarity::Rare: return RarePoolId;
    case Rarity::Epic: return EpicPoolId;
    case Rarity::Legendary: return LegendaryPoolId;
    case Rarity::Mythic: return MythicPoolId;
    default: return none;
    }
}

} // namespace Game
