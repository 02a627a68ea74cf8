#pragma once
// Gacha tables: rarity weights, pity counts, loot pools.

#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// Which opening animation plays.
enum class OrbType { Equipment, Weapon, Premium };
REFLECT_ENUM(OrbType, Equipment, Weapon, Premium)

// One rarity of a gacha.
struct GachaRarityRecord {
    Game::Rarity Rarity = Game::Rarity::None;
    int Weight = 0;    // below 1: drawn only by pity
    int PityCount = 0; // guaranteed after this many draws; below 1: never
    std::string DropPoolId;
    // Rows with the same rarity and pool count as one.
    bool IsSame(const GachaRarityRecord& other) const {
        return Rarity == other.Rarity && DropPoolId == other.DropPoolId;
    }
    REFLECT(GachaRarityRecord, Rarity, Weight, PityCount, DropPoolId)
};

struct GachaRecord {
    std::string GachaId, Name, Description, Icon;
    OrbType AnimType = OrbType::Equipment;
    std::vector<GachaRarityRecord> RarityRecords;
    REFLECT(GachaRecord, GachaId, Name, Description, Icon, AnimType, RarityRecords)

    // Unique row: an earlier row has the same rarity already. Holds items that only this gacha has.
    bool IsUniqueRecord(const GachaRarityRecord* row) const;
    std::vector<const GachaRarityRecord*> GetUniqueRarityRecords() const;
    Game::Rarity HighestRarity() const;
};
BLUEPRINT(GachaBlueprint, "Gacha", std::string, GachaRecord)

} // namespace Game
