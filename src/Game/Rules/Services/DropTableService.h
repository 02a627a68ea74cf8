#pragma once
// Loot rolls: enemy drops, rarities of new items, gacha draws.
//
//     for (auto& [rarity, asset] : drops.RollEnemyDrop(playerLevel, enemyLevel, poiId, enemyId, luck)) …
//
// "ItemDropRateTable" defines the drop chance and the weight of each rarity by player level, corrected by the gap to
// the enemy's level and by luck. A POI can add to that or replace it, always or once. Each rarity names the loot pools
// that it is drawn from (PoolSampler.h).

#include "Engine/Inject/Container.h"
#include "Game/Data/Blueprints/Gacha.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/Services/PoolSampler.h"

namespace Game {

// Rows that apply to every drop
namespace StaticValue::DropRateTableId {
inline constexpr char DefaultTableId[] = "BasePlayerLevelDrop", LuckTableId[] = "LuckModifier",
                      LevelGapTableId[] = "LevelGapModifier", ExpeditionTicketTableId[] = "ExpeditionTicketDrop";
}

// One-time drops of POIs; saved with the player's progress.
class IOneTimeDropTracker {
public:
    virtual ~IOneTimeDropTracker() = default;
    virtual bool IsDropTableUsed(const std::string& id) const = 0;
    virtual void MarkDropTableUsed(const std::string& id) = 0;
};

// Sum of the table options that apply to one roll.
struct DropTable {
    struct Share {
        float Weight = 0;
        std::vector<std::string> PoolIds;
    };
    DropTable() = default;
    DropTable(const DropRateTableOptionRecord& option) { Merge(option); }
    void Merge(const DropRateTableOptionRecord& option, float weightFactor = 1);

    float DropRate = 0;
    std::array<Share, 5> Rarities; // from Common on
};

struct RarityDrop {
    Game::Rarity Rarity = Game::Rarity::Common;
    std::shared_ptr<Foundation::Asset> Asset;
    bool IsOneTime = false; // from a drop table that can be used only once
};

struct GachaDrop {
    GachaRarityRecord Row;
    std::shared_ptr<Foundation::Asset> Asset;
};

class DropTableService {
public:
    DropTableService(const ItemDropRateTableBlueprint& tables, const MiscParam& params, IOneTimeDropTracker& used,
                     PoolSampler& pools, IRandomSource& random)
        : tables(tables), params(params), used(used), pools(pools), random(random) {}

    // Leaves out the drops that `mayFall` rejects: a one-time drop is kept for another time.
    std::vector<RarityDrop> RollEnemyDrop(int playerLevel, int enemyLevel, const std::string& poiId,
                                          const std::string& enemyId, float playerLuck,
                                          bool (*mayFall)(const Foundation::Asset&) = nullptr);
    std::vector<RarityDrop> RollFromTable(const DropTable& table);
    Rarity RollRarity(int playerLevel, int enemyLevel, float playerLuck);
    DropTable BuildBaseTable(int playerLevel, int enemyLevel, float playerLuck) const;

    // `resolve` may replace a drawn row, for instance by pity.
    std::vector<GachaDrop>
    RollGacha(const std::vector<GachaRarityRecord>& rows, int pullCount,
              const std::function<GachaRarityRecord(const GachaRarityRecord&)>& resolve = nullptr);

private:
    Rarity PickRarity(const DropTable& table);
    float EffectiveLuck(float luck) const;

    const ItemDropRateTableBlueprint& tables;
    const MiscParam& params;
    IOneTimeDropTracker& used;
    PoolSampler& pools;
    IRandomSource& random;
};

void InstallRandomRewards(Container& container);

} // namespace Game
