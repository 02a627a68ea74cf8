#pragma once
// Pity counters: each rarity is guaranteed after a number of draws. Each draw counts down; at the end the guaranteed
// rarity replaces a lower one.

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

    // Adds a counter for each guarantee of the table and keeps existing ones.
    void UpdateInitialPityCount(const std::vector<GachaRarityRecord>& rows);
    // Counts one draw and returns the rolled row, or the guaranteed one if it is due.
    GachaRarityRecord CheckPullResult(const GachaRarityRecord& rolled, const GachaRecord& gacha);
    // Resets the counters of all unique rows with this pool, after something was drawn from it.
    void ResetUniquePityForDropPool(const std::string& poolId, const GachaRecord& gacha);

    // Draws until each rarity is guaranteed.
    RarityToDraws GetRarityPityInfo(const GachaRecord& gacha) const;
    RarityToDraws GetUniqueRarityPityInfo(const GachaRecord& gacha) const;

private:
    GachaPityData* CounterOf(const GachaRarityRecord& row);
    template<class Counts> RarityToDraws Nearest(Counts counts) const;
};

} // namespace Game
