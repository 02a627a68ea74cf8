#pragma once
// Draws from the loot pools of the table "LootPoolTables": what is always in them, and some of the rest by weight.
//
//     AssetList loot = pools.Sample("premium_chest");
//     for (const auto& line : pools.PreviewDropRates("premium_chest")) …      // what players are told
//
// An element of type "Pool" is another pool, drawn in its place; one of type "None" is nothing. In one sample every
// pool gives its things once, however often it is drawn.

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

    // Without the elements whose ids are excluded. A pool that does not exist gives nothing.
    AssetList Sample(const std::string& poolId, const std::vector<std::string>& exclusions = {});
    // All that the pool can give, each at its largest amount.
    AssetList SampleAllMaxValues(const std::string& poolId, float multiplier = 1);
    std::vector<PoolDropRatePreview> PreviewDropRates(const std::string& poolId);

private:
    // A pool that was asked for once. The table stays as it is while the game runs.
    struct Pool {
        const DropPoolTables* Record = nullptr; // none: the table does not have it
        Lottery Elements;
        uint64_t Call = 0; // in which it was visited last
    };
    const Pool* Visit(const std::string& poolId); // null when it has nothing to give in this call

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
