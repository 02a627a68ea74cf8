#pragma once
// What a chest still owes the player: each rarity with a guarantee has a counter that comes one nearer with every draw.
// When it has run out, that rarity takes the place of a lesser one.

#include "Game/Data/Blueprints/Gacha.h"

namespace Game {

using RarityToDraws = OrderedMap<Rarity, int>;

struct GachaPityData {
    Game::Rarity Rarity = Game::Rarity::None;
    std::string DropPoolId;
    int RemainPityCount = 0;
    REFLECT(GachaPityData, Rarity, DropPoolId, RemainPityCount)

    bool Matches(const GachaRarityRecord& row) const { return Rarity == row.Rarity && DropPoolId == row.DropPoolId; }
};

class GachaItemData {
public:
    std::string GachaId;
    std::vector<GachaPityData> PityCounters;
    bool HasPity = false;
    REFLECT(GachaItemData, GachaId, PityCounters, HasPity)

    GachaItemData() = default;
    GachaItemData(std::string gachaId, const std::vector<GachaRarityRecord>& rows) : GachaId(std::move(gachaId)) {
        UpdateInitialPityCount(rows);
    }

    // One counter for each guarantee of the table. Those that are there go on counting.
    void UpdateInitialPityCount(const std::vector<GachaRarityRecord>& rows);
    // One draw: the line that was rolled, or the one that is due.
    GachaRarityRecord CheckPullResult(const GachaRarityRecord& rolled, const GachaRecord& gacha);
    // Something came from this pool: all special lines that draw from it begin anew.
    void ResetUniquePityForDropPool(const std::string& poolId, const GachaRecord& gacha);

    // Draws until each is certain.
    RarityToDraws GetRarityPityInfo(const GachaRecord& gacha) const;
    RarityToDraws GetUniqueRarityPityInfo(const GachaRecord& gacha) const;

private:
    GachaPityData* CounterOf(const GachaRarityRecord& row);
    template<class Counts> RarityToDraws Nearest(Counts counts) const;
};

} // namespace Game
