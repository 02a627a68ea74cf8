/*
 * Sets up the gacha table's reader and picks out rows by rarity: the repeated ones and the
 * highest.
 */
#include "Game/Data/Blueprints/Gacha.h"

namespace Game {

BLUEPRINT_READER(GachaBlueprint)

bool GachaRecord::IsUniqueRecord(const GachaRarityRecord* row) const {
    // Rows are compared by address, so row must point into RarityRecords, not at a copy. With the
    // rarities Rare, Epic, Rare only the third row is unique.
    for (const GachaRarityRecord& earlier : RarityRecords) {
        if (&earlier == row) return false;
        if (row && earlier.Rarity == row->Rarity) return true;
    }
    return false;
}

std::vector<const GachaRarityRecord*> GachaRecord::GetUniqueRarityRecords() const {
    std::vector<const GachaRarityRecord*> unique;
    for (const GachaRarityRecord& row : RarityRecords) {
        if (IsUniqueRecord(&row)) unique.push_back(&row);
    }
    return unique;
}

Rarity GachaRecord::HighestRarity() const {
    Game::Rarity highest = Rarity::None;
    for (const GachaRarityRecord& row : RarityRecords) highest = std::max(highest, row.Rarity);
    return highest;
}

} // namespace Game
