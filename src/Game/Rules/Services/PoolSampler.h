#pragma once
// Draws from the loot pools of the table "LootPoolTables": guaranteed elements, and some of the others by weight.
//
//     AssetList loot = pools.Sample("premium_chest");
//     for (const auto& line : pools.PreviewDropRates("premium_chest")) …      // displayed drop rates
//
// An element of type "Pool" draws from another pool, one of type "None" gives nothing. In one sample every pool gives
// its guaranteed elements once, however often it is drawn.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Drops.h"
#include "Game/Rules/Services/Lottery.h"

namespace Game {

struct PoolDropRatePreview {
    std::shared_ptr<Foundation::Asset> Asset;
    float DropRate = 0;
    bool IsGuaranteed = false;
};

class PoolSampler {
public:
    PoolSampler(const LootPoolTablesBlueprint& pools, IRandomSource& random) : pools(pools), random(random) {}

    // Leaves out elements with excluded ids. An unknown pool gives nothing.
    AssetList Sample(const std::string& poolId, const std::vector<std::string>& exclusions = {});
    // Everything the pool can contain, each with its maximum amount.
    AssetList SampleAllMaxValues(const std::string& poolId, float multiplier = 1);
    std::vector<PoolDropRatePreview> PreviewDropRates(const std::string& poolId);

private:
    // A pool with its prepared lottery, cached, since the table doesn't change while the game runs.
    struct Pool {
        const DropPoolTables* Record = nullptr; // null: unknown pool
        Lottery Elements;
        uint64_t Call = 0; // number of the sample that visited it last
    };
    const Pool* Visit(const std::string& poolId); // null: it has nothing (more) to give in this sample

    void Sample(const std::string& poolId, const std::vector<std::string>& exclusions, AssetList& assets);
    void Emit(const DropTableElement& element, const std::vector<std::string>& exclusions, AssetList& assets);
    void SampleAll(const std::string& poolId, float multiplier, AssetList& assets);
    void Preview(const std::string& poolId, float rate, bool isGuaranteed, std::vector<PoolDropRatePreview>& lines);

    const LootPoolTablesBlueprint& pools;
    IRandomSource& random;
    std::unordered_map<std::string, Pool> known;
    uint64_t call = 0;
};

} // namespace Game
