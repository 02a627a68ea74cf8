#pragma once
// Draws from the loot pools of the table "LootPoolTables": what is always in them, and some of the rest by weight.
//
//     AssetList loot = pools.Sample("premium_chest");
//     for (const auto& line : pools.PreviewDropRates("premium_chest")) …      // what players are told
//
// An element of type "Pool" is another pool, drawn in its place; one of type "None" is nothing. In one sample every
// pool gives its things once, however often it is drawn.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Blueprints/Drops.h"
#include "Game/Services/Lottery.h"

namespace Game {

struct PoolDropRatePreview {
    std::shared_ptr<Foundation::Asset> Asset;
    float DropRate = 0;
    bool IsGuaranteed = false;
};

class PoolSampler {
public:
    PoolSampler(const LootPoolTablesBlueprint& pools, IRandomSource& random) : pools(pools), random(random) {}

    // Without the elements whose ids are excluded. A pool that does not exist gives nothing.
    AssetList Sample(const std::string& poolId, const std::vector<std::string>& exclusions = {});
    // All that the pool can give, each at its largest amount.
    AssetList SampleAllMaxValues(const std::string& poolId, float multiplier = 1) const;
    std::vector<PoolDropRatePreview> PreviewDropRates(const std::string& poolId) const;

private:
    using Visited = std::vector<const DropPoolTables*>;
    struct Sampling {
        const std::vector<std::string>& Exclusions;
        Visited Pools;
        AssetList Assets;
    };
    const DropPoolTables* Visit(const std::string& poolId, Visited& visited) const;
    void Sample(const std::string& poolId, Sampling& sampling);
    void Emit(const DropTableElement& element, Sampling& sampling);
    void SampleAll(const std::string& poolId, float multiplier, Visited& visited, AssetList& assets) const;
    void Preview(const std::string& poolId, float rate, bool isGuaranteed, Visited& visited,
                 std::vector<PoolDropRatePreview>& lines) const;

    const LootPoolTablesBlueprint& pools;
    IRandomSource& random;
    std::unordered_map<const DropPoolTables*, Lottery> lotteries; // the table stays as it is while the game runs
};

} // namespace Game
