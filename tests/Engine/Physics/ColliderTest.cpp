// Overlap tests with round numbers: shapes that just touch overlap, those slightly apart don't.

#include "Engine/Physics/Collider.h"
#include "Engine/Physics/BroadPhase.h"

#include <gtest/gtest.h>
#include <random>

using namespace Engine;

namespace {

using Collider = PhysicsCollider;

// The matrix is written as axes, so that the test needs no quaternions.
Matrix4 At(Vector3 place, float scale = 1) { return {{scale, 0, 0}, {0, scale, 0}, {0, 0, scale}, place}; }
Matrix4 TurnedAt(Vector3 place, float degrees, float scale = 1) { // around y
    // The scale is multiplied into the axes. At 90 degrees the local x axis points to -z, so a
    // turned Pill lies along z.
    float c = std::cos(degrees * DegToRad) * scale, s = std::sin(degrees * DegToRad) * scale;
    return {{c, 0, -s}, {0, scale, 0}, {s, 0, c}, place};
}

// Boxes take full sizes, not half ones: two Cubes touch when their centres are 2 apart. Plate has
// no thickness at all, and Pair leaves a gap from x = -2 to 2 between its balls.
const Collider Ball = Collider::Sphere({}, 1);
const Collider Cube = Collider::Box({}, {2, 2, 2});
const Collider Plate = Collider::Box({}, {4, 0, 4});
const Collider Pill = Collider::Capsule({-1, 0, 0}, {1, 0, 0}, 1); // 4 long
const Collider Pair = Collider::Compound({{{-3, 0, 0}, 1}, {{3, 0, 0}, 1}});

TEST(Collider, TouchingShapesOverlapAndOthersDoNot) {
    // Each case gives one placement in contact and a step that ends it. For "balls askew" the
    // radii are 2 and 3 and the centres lie sqrt(9 + 16) = 5 apart. The ball at the cube's corner
    // has radius 3, and the nearest corner (1, 2, 2) is exactly 3 away.
    struct Case {
        const char* what;
        const Collider& a;
        Matrix4 placeA;
        const Collider& b;
        Matrix4 touching;
        Vector3 apart; // a small step out of contact
    } cases[] = {
        {"balls", Ball, At({10, 0, 10}), Ball, At({10, 0, 12}), {0, 0, 0.001f}},
        {"balls askew", Ball, At({}, 2), Ball, At({3, 0, 4}, 3), {0.001f, 0, 0}},
        {"ball on plate", Ball, At({0, 1, 0}), Plate, At({}), {0, -0.001f, 0}},
        {"ball at the corner of a cube", Ball, At({0, 0, 0}, 3), Cube, At({2, 3, 3}), {0, 0.001f, 0}},
        {"pill end on", Pill, At({}), Ball, At({3, 0, 0}), {0.001f, 0, 0}},
        {"pill sideways", Pill, At({}), Ball, At({1, 2, 0}), {0, 0.001f, 0}},
        {"pill turned by a right angle", Pill, TurnedAt({}, 90), Ball, At({0, 0, 3}), {0, 0, 0.001f}},
        {"crossed pills", Pill, At({}), Pill, TurnedAt({0, 2, 0}, 90), {0, 0.001f, 0}},
        {"parallel pills", Pill, At({}), Pill, At({1, 0, 2}), {0, 0, 0.001f}},
        {"pill on cube", Pill, At({}), Cube, At({2, 2, 1}), {0, 0.001f, 0}},
        {"pill through a plate's edge", Pill, At({}), Plate, At({4, 0, 0}), {0.001f, 0, 0}},
        {"cubes", Cube, At({}), Cube, At({2, 2, 2}), {0.001f, 0, 0}},
        {"a turned cube keeps its size", Cube, TurnedAt({100, 0, 100}, 90), Cube, At({102, 0, 100}), {0.001f, 0, 0}},
        {"plates in one plane", Plate, At({}), Plate, At({4, 0, 0}), {0, 0.001f, 0}},
        {"an edge against a corner",
         Cube,
         TurnedAt({}, 45),
         Cube,
         At({1 + std::sqrt(2.f) - 1e-5f, 0, 0}),
         {0.001f, 0, 0}},
        {"compound", Pair, At({}), Ball, At({3, 0, 2}), {0, 0, 0.001f}},
        {"nothing between the parts", Pair, TurnedAt({}, 90), Ball, At({0, 0, 1}), {0, 0, -0.5f}},
    };
    for (const Case& c : cases) {
        Matrix4 apart = c.touching;
        // The step may also lead inwards. In the last case the ball moves from z = 1 to 0.5, so it
        // reaches only 1.5, while the part at z = 3 begins at 2.
        apart.T += c.apart;
        PlacedCollider a(c.a, c.placeA);
        for (bool touches : {true, false}) {
            PlacedCollider b(c.b, touches ? c.touching : apart);
            EXPECT_EQ(Overlap(a, b).has_value(), touches) << c.what;
            EXPECT_EQ(Overlap(b, a).has_value(), touches) << c.what << ", the other way round";
            // Overlapping shapes must have overlapping bounds, or a search by bounds would lose
            // the contact. The reverse isn't demanded: bounds may overlap while the shapes are
            // apart.
            EXPECT_TRUE(!touches || a.Bounds.Overlaps(b.Bounds)) << c.what;
        }
    }
    EXPECT_FALSE(Overlap({Collider::Compound({}), At({})}, {Ball, At({})}));
    // The key is the index of the touched part: the ball at x = 3 meets the second part, number 1.
    EXPECT_EQ(Overlap({Ball, At({3, 0, 0})}, {Pair, At({})})->KeyB, 1u);
}

// Compares capsule–box tests with a brute-force search over many points.
TEST(Collider, PillsAndBoxesAgreeWithASearch) {
    // The fixed seed repeats the same rounds in each run, so a reported round number can be looked
    // up again.
    std::mt19937 dice(7);
    auto number = [&](float from, float to) { return std::uniform_real_distribution<float>(from, to)(dice); };
    int touching = 0;
    for (int round = 0; round < 2000; ++round) {
        Vector3 from{number(-4, 4), number(-4, 4), number(-4, 4)}, to{number(-4, 4), number(-4, 4), number(-4, 4)};
        Vector3 size{number(0, 4), number(0, 4), number(0, 4)};
        float radius = number(0, 1), nearest = 1e9f;
        // Samples 501 points of the pill's axis. Clamping a point to the box gives the box's
        // nearest point to it, also for points inside, where the distance is 0.
        for (int i = 0; i <= 500; ++i) {
            Vector3 p = Lerp(from, to, i / 500.f), half = size * 0.5f;
            Vector3 inside{std::clamp(p.x, -half.x, half.x), std::clamp(p.y, -half.y, half.y),
                           std::clamp(p.z, -half.z, half.z)};
            nearest = std::min(nearest, Distance(p, inside));
        }
        // The axis is at most 8 * sqrt(3), about 13.9, long, so the samples lie at most 0.028
        // apart and the true nearest point is within 0.014 of one of them. Rounds closer to
        // contact than 0.02 could be judged wrongly by the search.
        if (std::abs(nearest - radius) < 0.02f) continue; // within the accuracy of the search
        bool touches =
            Overlap({Collider::Capsule(from, to, radius), At({})}, {Collider::Box({}, size), At({})}).has_value();
        EXPECT_EQ(touches, nearest < radius) << "round " << round;
        touching += touches;
    }
    // Keeps the comparison meaningful: if hardly any round touched, an Overlap that finds nothing
    // would nearly pass.
    EXPECT_GT(touching, 300);
}

// Builds the expected pairs by testing each item against all later ones, then demands the same
// list from the broad phase. The cases range from a crowded area to a wide, thin one, and from all
// items reporting to one in 61.
TEST(BroadPhase, FindsWhatAComparisonOfAllFinds) {
    struct {
        float edge;           // of the area, from its centre
        int count, reporting; // every so many items report
        size_t least;         // pairs
    } cases[] = {{60, 600, 2, 500}, {200, 3000, 61, 50}, {1000, 3000, 1, 10}};
    for (auto c : cases) {
        SCOPED_TRACE(c.edge);
        std::mt19937 dice(3);
        auto number = [&](float from, float to) { return std::uniform_real_distribution<float>(from, to)(dice); };
        std::vector<BroadPhase::Item> items;
        for (int i = 0; i < c.count; ++i) {
            // Some are as large as a region, some have no size.
            float size = i % 50 == 0 ? 100 : i % 7 == 0 ? 0 : number(0.1f, 5);
            Vector3 center{std::round(number(-c.edge, c.edge)), number(-2, 2), std::round(number(-c.edge, c.edge))};
            // Whole-numbered centres make many borders coincide exactly, for example a box of size
            // 100 and a point 50 from its centre. The categories cycle through 1, 2 and 4, each
            // fifth item accepts only category 1, and each fourth one doesn't move.
            items.push_back({Bounds::Around(center, {size / 2, 1, size / 2}), 1u << i % 3, i % 5 ? 7u : 1u, i % 4 != 0,
                             i % c.reporting == 0});
        }
        const float nowhere = std::numeric_limits<float>::quiet_NaN();
        // Three unusable boxes: one with NaN, one whose upper end overflows to infinity, and one
        // with its corners swapped. The loop below lets b run only to c.count, so none of them is
        // expected in a pair.
        items.push_back({Bounds::Around({nowhere, 0, 0}, {1, 1, 1})});
        items.push_back({Bounds::Around({3e38f, 0, 0}, {3e38f, 1, 1})});
        items.push_back({Bounds{{1, 1, 1}, {-1, -1, -1}}});

        std::vector<BroadPhase::Pair> expected;
        for (uint32_t a = 0; a < items.size(); ++a) {
            // Starting at a + 1 gives each pair once, with the smaller index first and in
            // ascending order. Find must return that very order, since the vectors are compared
            // element by element.
            for (uint32_t b = a + 1; b < static_cast<uint32_t>(c.count); ++b) {
                const auto &x = items[a], &y = items[b];
                if (x.Box.Overlaps(y.Box) && (x.BelongsTo & y.CollidesWith) && (y.BelongsTo & x.CollidesWith) &&
                    (x.Moves || y.Moves) && (x.Reports || y.Reports)) {
                    expected.push_back({a, b});
                }
            }
        }
        BroadPhase broadPhase;
        // Guards against a setup with so few pairs that the comparison would prove little.
        EXPECT_GT(expected.size(), c.least);
        EXPECT_EQ(broadPhase.Find(items), expected);
        EXPECT_EQ(broadPhase.Find(items), expected) << "the second time";
        // An empty search after a full one must not return pairs of the earlier run.
        EXPECT_TRUE(broadPhase.Find({}).empty());
    }
}

} // namespace
