// Loot rolls compared with the displayed rates: exactly, by enumerating all outcomes, and in a long seeded run.
#include "Engine/Base/Log.h"
#include "Game/Rules/Services/DropTableService.h"

#include <gtest/gtest.h>
#include <set>

namespace Game {
namespace {

// Random source that enumerates all outcomes in turn. Weights must be whole: each unit of weight is one outcome.
// Outside of `Walk` it returns the first outcome.
class AllOutcomes : public IRandomSource {
public:
    // The upper bound is exclusive. An empty range returns min without a draw, so it adds no
    // outcomes.
    int Range(int min, int max) override { return min >= max ? min : min + Next(max - min); }
    // Each unit of weight is represented by its middle, so a draw never falls on a border between
    // two entries. With weights 5, 3 and 2 the values are 0.5 to 9.5: 4.5 is still the first entry
    // and 5.5 the second.
    float Range(float min, float max) override {
        return min >= max ? min : min + static_cast<float>(Next(ToInt(max - min))) + 0.5f;
    }

    // Calls f(probability) for each possible outcome.
    template<class F> void Walk(F f) {
        // Draws made outside of Walk leave entries behind, which must not be replayed here.
        wheels.clear();
        do {
            // Each run replays the recorded draws from the start. Afterwards the last wheel moves
            // on by one, and a wheel that is through is removed so that the one before it moves.
            // Draws of 2 and then 3 outcomes give 6 runs. For the same earlier outcomes f must ask
            // for the same draws, but different branches may draw different numbers of times.
            next = 0;
            Probability = 1;
            f();
            while (!wheels.empty() && ++wheels.back().first == wheels.back().second) wheels.pop_back();
        } while (!wheels.empty());
        // The list is empty now, so an index left above zero would make the next draw read past
        // its end.
        next = 0;
    }
    double Probability = 1;

private:
    // A new draw starts at outcome 0, a known one returns its current outcome. Both divide the
    // probability, so at the end of a run it is the product of 1 / count over its draws.
    int Next(int count) {
        if (next == wheels.size()) wheels.push_back({0, count});
        Probability /= count;
        return wheels[next++].first;
    }
    std::vector<std::pair<int, int>> wheels; // for each draw: current outcome, number of outcomes
    size_t next = 0;
};

// Rows without a pool id belong to the pool above. A weight of -1 is given on each roll without a
// draw, and 0 is never drawn. "None" takes its share of the weight but yields nothing. "greedy"
// asks for five different things of three, and "nested" can draw itself.
constexpr char Pools[] =
    "DropPoolId,MinDropCount,MaxDropCount,ExcludeSelected,ElementId,AssetType,IsInteger,MinValue,MaxValue,Weight\n"
    "plain,1,3,FALSE,coin,Currency,TRUE,1,1,5\n"
    ",,,,gem,Currency,TRUE,1,1,3\n"
    ",,,,rubble,None,TRUE,1,1,2\n"
    ",,,,never,Item,TRUE,1,1,0\n"
    "unique,1,3,TRUE,a,Item,TRUE,1,1,4\n"
    ",,,,b,Item,TRUE,1,1,3\n"
    ",,,,c,Item,TRUE,1,1,2\n"
    ",,,,d,Item,TRUE,1,1,1\n"
    "greedy,5,5,TRUE,a,Item,TRUE,1,1,1\n"
    ",,,,b,Item,TRUE,1,1,2\n"
    ",,,,c,Item,TRUE,1,1,3\n"
    "nested,0,2,FALSE,always,Item,TRUE,1,1,-1\n"
    ",,,,inner,Pool,TRUE,1,1,1\n"
    ",,,,nested,Pool,TRUE,1,1,1\n"
    ",,,,other,Item,TRUE,1,1,2\n"
    "inner,1,1,FALSE,x,Item,TRUE,1,1,1\n"
    ",,,,y,Item,TRUE,1,1,3\n"
    "amounts,0,0,FALSE,whole,Item,TRUE,1,3,-1\n"
    ",,,,most,Item,TRUE,2147483647,2147483647,-1\n"
    "hundred,1000,1000,FALSE,common,Item,TRUE,1,1,990\n"
    ",,,,rare,Item,TRUE,1,1,10\n";

struct Drops : testing::Test {
    // The table must load without complaints, so later failures are about the sampling.
    Drops() { EXPECT_EQ(pools.DeserializeFromCsv(Pools), std::vector<std::string>()); }
    LootPoolTablesBlueprint pools;
};

TEST_F(Drops, ComeAsOftenAsIsStated) {
    AllOutcomes chance;
    PoolSampler sampler(pools, chance);
    for (std::string pool : {"plain", "unique", "greedy", "nested"}) {
        std::map<std::string, double> rates;
        chance.Walk([&] {
            // A rate is the chance of getting an asset at least once per roll, so duplicates
            // within a roll count once. For "coin" in "plain", one to three draws at 5/10 give
            // (0.5 + 0.75 + 0.875) / 3 = 0.708.
            std::set<std::string> ids;
            for (auto& asset : sampler.Sample(pool)) ids.insert(asset->AssetId);
            for (auto& id : ids) rates[id] += chance.Probability;
        });
        for (auto& line : sampler.PreviewDropRates(pool)) {
            // Looking up an asset that never came yields 0, so a line with a rate of 0 is compared
            // as well.
            EXPECT_NEAR(line.DropRate, rates[line.Asset->AssetId], 1e-6) << pool << " " << line.Asset->AssetId;
            // What remains after the loop was drawn but not listed.
            rates.erase(line.Asset->AssetId);
        }
        EXPECT_TRUE(rates.empty()) << pool;
    }
}

// Rates are computed fast, however many draws a pool makes.
TEST_F(Drops, RatesOfManyDraws) {
    LootPoolTablesBlueprint rich;
    rich.DeserializeFromCsv(
        "DropPoolId,MinDropCount,MaxDropCount,ExcludeSelected,ElementId,AssetType,IsInteger,MinValue,MaxValue,Weight\n"
        "rain,1,100000000,FALSE,drop,Item,TRUE,1,1,999999\n"
        ",,,,pearl,Item,TRUE,1,1,1\n");
    AllOutcomes chance;
    auto lines = PoolSampler(rich, chance).PreviewDropRates("rain");
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_FLOAT_EQ(lines[0].DropRate, 1);
    // The pearl has a chance of 1 in 1,000,000 per draw. Averaged over 1 to 100,000,000 draws, the
    // chance of no pearl is about 1,000,000 / 100,000,000 = 0.01.
    EXPECT_NEAR(lines[1].DropRate, 0.99, 1e-6); // a hundredth of the numbers of draws never reaches it
}

TEST_F(Drops, AmountsAndExclusions) {
    AllOutcomes chance;
    PoolSampler sampler(pools, chance);
    std::map<float, double> amounts;
    chance.Walk([&] {
        auto assets = sampler.Sample("amounts");
        // The pool makes no draws at all; both entries come from their weight of -1, in the order
        // of the rows.
        ASSERT_EQ(assets.size(), 2u);
        amounts[assets[0]->Amount] += chance.Probability;
        // MaxValue is inclusive, and for the largest int max + 1 would overflow. A float cannot
        // hold 2147483647, so the amount is rounded to 2147483648.
        EXPECT_EQ(assets[1]->Amount, 2147483648.f);
    });
    EXPECT_EQ(amounts.size(), 3u);
    for (auto& [amount, probability] : amounts) EXPECT_NEAR(probability, 1.0 / 3, 1e-9);

    chance.Walk([&] {
        std::vector<std::string> ids;
        // With "b" excluded two entries are left for five draws, and each comes once. The ids are
        // sorted because the order differs between outcomes.
        for (auto& asset : sampler.Sample("greedy", {"b"})) ids.push_back(asset->AssetId);
        std::sort(ids.begin(), ids.end());
        EXPECT_EQ(ids, (std::vector<std::string>{"a", "c"}));
    });
    EXPECT_TRUE(sampler.Sample("missing").empty());
    auto all = sampler.SampleAllMaxValues("amounts", 2);
    // The highest amount of "whole" is 3, taken twice.
    EXPECT_EQ(all[0]->Amount, 6);
}

TEST_F(Drops, ASeedGivesTheSameDropsAndTheStatedRates) {
    GlobalRandomSource chance;
    PoolSampler sampler(pools, chance);
    auto run = [&](uint32_t seed, int thousands) {
        // Seeding at the start of each run makes the shorter run a prefix of the longer one: 5
        // rolls of 1000 draws are its first 5000 letters.
        GlobalRandom::Seed(seed);
        std::string ids;
        for (int i = 0; i < thousands; ++i) {
            for (auto& asset : sampler.Sample("hundred")) ids += asset->AssetId[0];
        }
        return ids;
    };
    std::string drops = run(7, 200);
    EXPECT_EQ(drops.substr(0, 5000), run(7, 5));
    EXPECT_NE(drops.substr(0, 5000), run(8, 5));
    // 200,000 draws at 1 %: the standard deviation is 45.
    EXPECT_NEAR(std::count(drops.begin(), drops.end(), 'r'), 2000, 180);
}

// ---- Enemies

struct UsedTables : IOneTimeDropTracker {
    bool IsDropTableUsed(const std::string& id) const override { return Ids.contains(id); }
    void MarkDropTableUsed(const std::string& id) override { Ids.insert(id); }
    // Stays readable, so a test can see which tables a roll has used up.
    std::set<std::string> Ids;
};

struct EnemyDrops : testing::Test {
    EnemyDrops() {
        // Both pools give their one item for certain, so what drops depends on the rolled rarity
        // alone.
        pools.DeserializeFromCsv("DropPoolId,ElementId,AssetType,IsInteger,MinValue,MaxValue,Weight\n"
                                 "bone,bone,Item,TRUE,1,1,-1\ncrown,crown,Item,TRUE,1,1,-1\n");
        auto mistakes = tables.DeserializeFromCsv("Id,Option,ModType,IsOneTimeDrop,DropRate,Common,Rare,Epic,Legendary,"
                                                  "Mythic,CommonPoolId,RarePoolId,EpicPoolId,"
                                                  "LegendaryPoolId,MythicPoolId,OnlyEnemyIds\n"
                                                  "BasePlayerLevelDrop,1,Addition,FALSE,2,6,2,0,0,0,bone,bone,,,,\n"
                                                  ",10,Addition,FALSE,2,0,0,1,0,0,,,bone,,,\n"
                                                  "LuckModifier,1,Addition,FALSE,0,0,1,0,0,0,,,,,,\n"
                                                  "LevelGapModifier,-5,Addition,FALSE,0,0,0,8,0,0,,,,,,\n"
                                                  ",1,Addition,FALSE,-2,0,0,0,0,0,,,,,,\n"
                                                  "cave,1,Override,TRUE,2,0,0,0,0,1,,,,,\"crown,bone\",\n"
                                                  ",0,Override,TRUE,2,0,0,0,1,0,,,,crown,,\n"
                                                  "grave,0,Addition,FALSE,2,1,0,0,0,0,crown,,,,,ghost\n"
                                                  "hole,3,Override,FALSE,2,1,0,0,0,0,crown,,,,,\n");
        EXPECT_EQ(mistakes, std::vector<std::string>());
        // The bonus approaches 6 and never exceeds it; a luck of 25 reaches half, 25 × 6 / (25 +
        // 25) = 3.
        params.MaxEffectiveDropLuck = 6;
        params.DropLuckHalfSaturation = 25;
    }
    // Both levels are 1 and luck is 0. Outside of Walk the first outcome is taken, so repeated
    // rolls differ only through the tables already used.
    std::string Roll(const std::string& poi, const std::string& enemy = "wolf") {
        std::string ids;
        for (auto& drop : drops.RollEnemyDrop(1, 1, poi, enemy, 0)) {
            ids += EnumText(drop.Rarity) + " " + drop.Asset->AssetId + ";";
        }
        return ids;
    }

    // The order counts: drops is built from the members above it.
    ItemDropRateTableBlueprint tables;
    LootPoolTablesBlueprint pools;
    MiscParam params;
    UsedTables used;
    AllOutcomes chance;
    PoolSampler sampler{pools, chance};
    DropTableService drops{tables, params, used, sampler, chance};
};

TEST_F(EnemyDrops, RaritiesFollowLevelGapAndLuck) {
    // Negative luck counts as none. A gap of 0 touches neither gap row, while player 0 against
    // enemy 40 takes the row of -5 and its 8 Epic. At level 12 the row of 10 replaces the row of
    // 1, so only Epic is left.
    struct {
        int playerLevel, enemyLevel;
        float luck;
        std::array<double, 3> expected; // Common, Rare, Epic
    } cases[] = {
        {1, 1, 0, {6 / 8.0, 2 / 8.0, 0}},           {1, 1, -5, {6 / 8.0, 2 / 8.0, 0}},
        {1, 1, 5, {6 / 9.0, 3 / 9.0, 0}}, // 5 × 6 / (5 + 25) = 1 more
        {0, 40, 0, {6 / 16.0, 2 / 16.0, 8 / 16.0}}, {12, 12, 0, {0, 0, 1}},
    };
    for (auto& c : cases) {
        std::array<double, 6> rates{};
        chance.Walk([&] {
            Rarity rarity = drops.RollRarity(c.playerLevel, c.enemyLevel, c.luck);
            rates[static_cast<int>(rarity)] += chance.Probability;
        });
        // Common has index 1 in the rarities, hence the shift by one.
        for (int i = 0; i < 3; ++i) EXPECT_NEAR(rates[i + 1], c.expected[i], 1e-9) << c.playerLevel << " " << c.luck;
    }
    // The player is 4 levels above, so the gap row of 1 applies: a DropRate of 2 - 2 = 0.
    EXPECT_TRUE(drops.RollEnemyDrop(5, 1, "", "wolf", 0).empty()); // the enemy's level is far too low
}

TEST_F(EnemyDrops, PlacesAddReplaceOrDropOnce) {
    EXPECT_EQ(Roll(""), "Common bone;");
    // The filter rejects each asset. A roll that gives nothing must not use up the place, which
    // the next line proves by still getting its first drop.
    for (int i = 0; i < 2; ++i)
        EXPECT_TRUE(drops.RollEnemyDrop(1, 1, "cave", "wolf", 0, [](const Asset&) { return false; }).empty());
    EXPECT_EQ(Roll("cave"), "Legendary crown;"); // option 0 counts first, although it is the second row
    // The next option follows once the first is used. A cell may name several pools, and each of
    // them is rolled.
    EXPECT_EQ(Roll("cave"), "Mythic crown;Mythic bone;");
    // Option 0 is marked under the plain id, a later one with its number attached, so each is used
    // up separately.
    EXPECT_EQ(used.Ids, (std::set<std::string>{"cave", "cave#Option1"}));
    EXPECT_EQ(Roll("cave"), "Common bone;"); // the base table
    EXPECT_EQ(Roll("grave"), "");            // only for the enemy "ghost"
    // "Addition" rolls the place on top of the base table, where "Override" rolls it instead.
    EXPECT_EQ(Roll("grave", "ghost"), "Common bone;Common crown;");
    Log::Capture log;
    // Without an option 0 the place is passed over with a message, and the base table still drops.
    EXPECT_EQ(Roll("hole"), "Common bone;");
    EXPECT_TRUE(log.Contains("'hole' has no Option=0 row"));
}

TEST_F(EnemyDrops, ChestsHonourPity) {
    std::vector<GachaRarityRecord> chest{
        {Rarity::Common, 3, 0, "bone"}, {Rarity::Mythic, 1, 10, "crown"}, {Rarity::Epic, 5, 0, ""}};
    double crowns = 0;
    chance.Walk([&] {
        auto drawn = drops.RollGacha(chest, 2);
        ASSERT_EQ(drawn.size(), 2u);
        for (auto& drop : drawn) crowns += chance.Probability * (drop.Asset->AssetId == "crown");
    });
    // The Epic row has no pool and takes no part, so a draw gives the crown with 1 / (3 + 1), and
    // two draws give 0.5. With its weight counted it would be 2 / 9.
    EXPECT_NEAR(crowns, 0.5, 1e-9);
    // The callback's row replaces the drawn one; without it the first outcome would be Common.
    auto pity = drops.RollGacha(chest, 1, [&](auto&) { return chest[1]; });
    EXPECT_EQ(pity[0].Row.Rarity, Rarity::Mythic);
    EXPECT_EQ(pity[0].Asset->AssetId, "crown");
}

} // namespace
} // namespace Game
