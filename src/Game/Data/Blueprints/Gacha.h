#pragma once
// Chests that are drawn from: how likely each rarity is, after how many draws it is certain, and the pool that it comes
// from.

#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// How Ada opens it.
enum class OrbType { Equipment, Weapon, Premium };
REFLECT_ENUM(OrbType, Equipment, Weapon, Premium)

// One line of a chest.
struct GachaRarityRecord {
    Game::Rarity Rarity = Game::Rarity::None;
    int Weight = 0;    // below 1: only as a guarantee
    int PityCount = 0; // certain after so many draws; below 1: never
    std::string DropPoolId;
    // Two lines of one rarity from one pool count as one.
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

    // A line whose rarity an earlier one has already: the special things of this chest.
    bool IsUniqueRecord(const GachaRarityRecord* row) const;
    std::vector<const GachaRarityRecord*> GetUniqueRarityRecords() const;
    Game::Rarity HighestRarity() const;
};
BLUEPRINT(GachaBlueprint, "Gacha", std::string, GachaRecord)

} // namespace Game
