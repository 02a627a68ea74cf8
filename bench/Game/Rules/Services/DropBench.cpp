// Drawing loot from a pool, compared with the weighted search alone.
#include "Game/Rules/Services/PoolSampler.h"
#include "Ratio.h"

namespace Game {
namespace {

// Times a million weighted draws through PoolSampler, and through Lottery alone, against a binary
// search over running sums. PoolOf writes the pool as CSV, Sampling loads it and samples from it,
// and SearchOnly is the shared reference. The weight 1 + i * 37 % 50 is written out in three
// places, which must agree or the sides draw from different pools.
constexpr int Elements = 100, Draws = 1'000'000;

std::string PoolOf(int drawsAtOnce) {
    std::string csv = "DropPoolId,MinDropCount,MaxDropCount,ElementId,AssetType,IsInteger,MinValue,MaxValue,Weight\n";
    for (int i = 0; i < Elements; ++i) {
        // Only the first row names the pool and its count; later rows leave those three fields
        // empty. For 1000 at once the rows begin "pool,1000,1000,item_0" and ",,,item_1".
        csv += i == 0 ? Format("pool,{0},{0}", drawsAtOnce) : ",,";
        csv += Format(",item_{0},Item,TRUE,1,1,{1}\n", i, 1 + i * 37 % 50);
    }
    return csv;
}

struct Sampling {
    explicit Sampling(int drawsAtOnce) : DrawsAtOnce(drawsAtOnce) { Pools.DeserializeFromCsv(PoolOf(drawsAtOnce)); }
    void Run() {
        // The step keeps the number of draws equal: 1000 calls at 1000 each, or a million calls at
        // one.
        for (int i = 0; i < Draws; i += DrawsAtOnce) Bench::Use(Sampler.Sample("pool"));
    }
    int DrawsAtOnce;
    // Pools and Chance must stay declared before Sampler, whose initialiser uses them.
    LootPoolTablesBlueprint Pools;
    GlobalRandomSource Chance;
    PoolSampler Sampler{Pools, Chance};
};

void SearchOnly() {
    std::vector<float> sums;
    // The sums begin 1, 39, 64, so a roll of 20 finds index 1.
    for (int i = 0; i < Elements; ++i) sums.push_back((sums.empty() ? 0 : sums.back()) + 1 + i * 37 % 50);
    for (int i = 0; i < Draws; ++i) {
        Bench::Use(std::upper_bound(sums.begin(), sums.end(), GlobalRandom::Range(0.f, sums.back())));
    }
}

Ratio Compare(int drawsAtOnce) {
    auto sampling = std::make_shared<Sampling>(drawsAtOnce);
    return {[=] { sampling->Run(); }, SearchOnly};
}

RATIO("A million draws from a loot pool of 100, 1000 at once", 2, [] { return Compare(1000); });
// Most of this time is spent on allocating the returned lists.
RATIO("The same, one at a time", 4, [] { return Compare(1); });
RATIO("The same without making the rewards", 2, [] {
    std::vector<float> weights;
    for (int i = 0; i < Elements; ++i) weights.push_back(static_cast<float>(1 + i * 37 % 50));
    auto lottery = std::make_shared<Lottery>(weights, [](float weight) { return weight; });
    return Ratio{[=] {
                     GlobalRandomSource chance;
                     for (int i = 0; i < Draws; ++i) Bench::Use(lottery->Draw(chance));
                 },
                 SearchOnly};
});

} // namespace
} // namespace Game
