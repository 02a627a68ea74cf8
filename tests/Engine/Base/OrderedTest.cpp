/*
 * Checks that the ordered containers iterate in the order of insertion, whatever is removed or
 * overwritten in between. The map is compared with a plain list after every change; the set goes
 * through one short sequence.
 */
#include "Engine/Base/Ordered.h"
#include "Engine/Base/Random.h"

#include <gtest/gtest.h>

using namespace Engine;

// After random insertions and removals, the map equals a plain list of pairs, in the same order.
TEST(OrderedMap, KeepsOrderThroughManyChanges) {
    OrderedMap<std::string, int> map;
    std::vector<std::pair<std::string, int>> plain;
    // The fixed seed makes a failure repeatable.
    Random random(3);
    for (int i = 0; i < 5000; ++i) {
        // The first half fills the map from 200 keys; the second hits just 20 of them, so these
        // are removed, added again and overwritten often.
        std::string key = "key" + std::to_string(random.NextInt(0, i < 2500 ? 200 : 20));
        auto found = std::find_if(plain.begin(), plain.end(), [&](auto& pair) { return pair.first == key; });
        ASSERT_EQ(map.contains(key), found != plain.end());
        if (random.NextInt(0, 3) == 0) {
            EXPECT_EQ(map.erase(key), found != plain.end() ? 1u : 0u);
            if (found != plain.end()) plain.erase(found);
        } else if (found != plain.end()) {
            // A present key refuses emplace, while assignment changes its value without moving it.
            EXPECT_FALSE(map.emplace(key, -1).second);
            map[key] = found->second = i;
        } else {
            map[key] = i;
            plain.emplace_back(key, i);
        }
        ASSERT_TRUE(std::equal(map.begin(), map.end(), plain.begin(), plain.end()));
    }
    // The copy must own its entries, or clearing the map would empty it too.
    auto copy = map;
    map.clear();
    EXPECT_TRUE(map.empty() && !map.contains(plain[0].first));
    EXPECT_EQ(copy.at(plain.back().first), plain.back().second);
    EXPECT_THROW(copy.at("nobody"), std::out_of_range);
}

TEST(OrderedSet, HoldsEachOnceWhereItFirstCame) {
    // The second 3 is ignored, giving 3, 1, 2. Once erased, 3 loses its place and returns at the
    // end.
    OrderedSet<int> set{3, 1, 3, 2};
    EXPECT_FALSE(set.insert(1).second);
    set.erase(3);
    set.insert(3);
    EXPECT_EQ(std::vector<int>(set.begin(), set.end()), (std::vector<int>{1, 2, 3}));
}
