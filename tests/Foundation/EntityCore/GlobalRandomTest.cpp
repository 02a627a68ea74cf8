// Exact random numbers on which the game's balance relies.

#include "Foundation/EntityCore/GlobalRandom.h"

#include <gtest/gtest.h>
#include <thread>

using namespace Foundation;

TEST(GlobalRandom, RangesKeepTheirBoundsAndDrawOnlyWhenThereIsAChoice) {
    RandomStream stream(7);
    EXPECT_EQ(stream.Range(5, 5), 5);
    EXPECT_EQ(stream.Range(5.0f, 3.0f), 5.0f);
    // The state is still the seed 7, so neither call above drew a number; an empty or reversed
    // range gives back its first bound.
    EXPECT_EQ(stream.State(), 7u);
    for (int i = 0; i < 10000; ++i) {
        EXPECT_EQ(stream.Range(0, 1), 0);
        int whole = stream.Range(-3, 4);
        EXPECT_TRUE(whole >= -3 && whole < 4);
        float part = stream.NextFloat();
        EXPECT_TRUE(part >= 0 && part < 1);
    }
}

TEST(GlobalRandom, DrawsFollowTheStream) {
    // State 1: the draw gives 1, then moves on to 270369.
    EXPECT_TRUE(RandomStream(1).NextBool());
    EXPECT_FALSE(RandomStream(1).NextBool4()[0]);
    EXPECT_EQ(RandomStream(1).NextUInt(), 0u);
    // The drawn 1 with its sign bit flipped, whereas the unsigned result above is the drawn 1 less
    // 1.
    EXPECT_EQ(RandomStream(1).NextInt(), INT32_MIN + 1);
    RandomStream stream(1);
    stream.Draw();
    EXPECT_EQ(stream.State(), 270369u);

    // The random numbers of an ability's effects at 12.345678 seconds.
    RandomStream rolls(1234567);
    // The seed is 12.345678 × 100000 without its fraction. The first draw is thrown away, so the
    // expected values belong to the second and third.
    rolls.Draw();
    EXPECT_NEAR(rolls.NextFloat(), 0.009787f, 1e-6f);
    EXPECT_NEAR(rolls.NextFloat(), 0.8860f, 1e-4f);
}

// The first wave of the first spawner: 0 + 397 × 0 + 1.
TEST(GlobalRandom, AnIndexAlwaysGivesTheSameStream) {
    // Works out by hand the hash expected of FromIndex: index 1 plus 62 is 63, 63 ^ 61 is 2, times
    // 9 is 18, and 18 ^ (18 >> 4) is 19 before the large multiplication.
    uint32_t m = 63;
    m = (m ^ 61) ^ (m >> 16);
    m *= 9;
    m ^= m >> 4;
    m *= 668265261u;
    m ^= m >> 15;
    RandomStream stepped(m);
    // FromIndex returns a stream that has already moved on once, so the bare hash would not match
    // its state.
    stepped.Draw();
    EXPECT_EQ(RandomStream::FromIndex(1).State(), stepped.State());
    EXPECT_GT(std::abs(RandomStream::FromIndex(1).NextFloat() - RandomStream::FromIndex(2).NextFloat()), 1e-3f);
}

TEST(GlobalRandom, TheSameSeedGivesTheSameRun) {
    GlobalRandom::Seed(42);
    int first = GlobalRandom::NextInt(0, 1000000), second = GlobalRandom::NextInt(0, 1000000);
    GlobalRandom::Seed(42);
    EXPECT_EQ(GlobalRandom::NextInt(0, 1000000), first);
    EXPECT_EQ(GlobalRandom::NextInt(0, 1000000), second);
    std::thread([&] {
        GlobalRandom::Seed(42);
        EXPECT_EQ(GlobalRandom::NextInt(0, 1000000), first) << "on any thread";
    }).join();
}
