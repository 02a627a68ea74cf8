/*
 * Feeds short land plans as text to the parser and checks what is derived from them: distances to
 * strokes, footsteps, sown and placed things, drawing colours, error messages and the walkable
 * floor. Each test parses its own plans through one helper, so no plan passes between them.
 * Expected values follow from the coordinates in the text, where the number after a colon is a
 * stroke's half width or radius.
 */
#include "Engine/Base/Error.h"
#include "Engine/Render/Art.h"
#include "Engine/Render/LandPlan.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

LandPlan Parse(std::string_view text) { return LandPlan::Parse(text, "Test.land"); }

// Casts a ray towards +x and flips at each edge it crosses, so an odd count means inside. Treating
// only one end of an edge as closed counts a shared corner once, and level edges fail the first
// condition before they could divide by zero.
bool IsInside(const std::vector<Vector2>& outline, Vector2 at) {
    bool inside = false;
    for (size_t i = 0; i < outline.size(); ++i) {
        Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
        if ((a.y <= at.y) != (b.y <= at.y) && a.x + (at.y - a.y) / (b.y - a.y) * (b.x - a.x) > at.x) inside = !inside;
    }
    return inside;
}

// Distance to a stroke: inside, at its edge and outside.
TEST(Land, KnowsHowFarAStrokeIs) {
    // The second point of the road gives no width and keeps the 2: at 15,0 the end is 5 away,
    // which leaves 3. A plural asks by kind, and Spawner finds Spawner_1.
    LandPlan plan = Parse("path road #FFFFFF -10,0:2 10,0\nwater pond #0000FF 0,20:3\narea Spawner_1 30,30:5\n");
    struct {
        std::string_view name;
        Vector2 at;
        float expected;
    } cases[] = {{"road", {0, 0}, -2},    {"road", {0, 5}, 3},  {"road", {15, 0}, 3},    {"paths", {0, -2}, 0},
                 {"waters", {0, 20}, -3}, {"pond", {0, 25}, 2}, {"Spawner", {30, 24}, 1}};
    for (auto& c : cases)
        EXPECT_NEAR(plan.Distance(c.name, c.at), c.expected, 0.06f) << c.name << c.at.x << "," << c.at.y;
    EXPECT_EQ(plan.Distance("Spawn", {30, 24}), INFINITY); // no stroke has this name
}

TEST(Land, KnowsWhatAStepSoundsLike) {
    // At 0,0 road, brook and bridge overlap and the bridge's own sound wins. The point 1.4,5 lies
    // 0.4 outside the brook and still counts as water.
    LandPlan plan = Parse("path road #FFFFFF -10,0:1 10,0\nwater brook #0000FF 0,-10:1 0,10\narea bridge 0,0:1.5\n"
                          "steps wood bridge\n");
    struct {
        Vector2 at;
        Name expected;
    } cases[] = {{{0, 0}, "wood"}, {{5, 0}, "path"}, {{1.4f, 5}, "water"}, {{5, 5}, "grass"}};
    for (auto& c : cases) EXPECT_EQ(plan.FootingAt(c.at), c.expected) << c.at.x << "," << c.at.y;
}

TEST(Land, AnswersManyQuestionsAsExactlyAsOne) {
    LandPlan plan = Parse("path road #FFFFFF -40,-30:1 -10,5:3 12,-8:1 40,30\npath lane #FFFFFF 0,0:0.5 5,35:2\n");
    LandField field(plan.Area(), {&plan.Strokes[0], &plan.Strokes[1]});
    for (int i = 0; i < 2000; ++i) {
        Vector2 at{HashAt(i, 0, 1) * 80 - 40, HashAt(i, 1, 1) * 80 - 40};
        float exact = plan.Distance("paths", at), quick = field.Distance(at);
        // Beyond Far the field only has to say that it is far, not how far.
        if (exact < LandField::Far) {
            EXPECT_NEAR(quick, exact, 1e-4f) << at.x << "," << at.y;
        } else {
            EXPECT_GE(quick, LandField::Far);
        }
    }
}

TEST(Land, SowsOnlyWhereItsRuleAllows) {
    LandPlan plan =
        Parse("path road #FFFFFF -40,0:2 40,0\narea wood 0,20:8\n"
              "sow oak every 2 in wood\nsow tuft every 1 at road 0..0.5\nsow daisy every 2 off road 1 off wood 0\n");
    std::map<std::string, int> count;
    for (const LandThing& thing : plan.Things) {
        float road = plan.Distance("road", thing.At), wood = plan.Distance("wood", thing.At);
        ++count[thing.Picture.ToString()];
        if (thing.Picture == "oak") { EXPECT_LE(wood, 0); }
        if (thing.Picture == "tuft") { EXPECT_TRUE(road >= 0 && road <= 0.5f) << road; }
        if (thing.Picture == "daisy") { EXPECT_TRUE(road >= 1 && wood >= 0); }
    }
    // The wood covers about 201 square units, and cells of 2 by 2 make that about 50 oaks; cells
    // cut by the rim need the tolerance.
    EXPECT_NEAR(count["oak"], 8 * 8 * Pi / 4, 12); // one in each cell
    EXPECT_GT(count["tuft"], 40);
    EXPECT_GT(count["daisy"], 1000);
}

// A new line in a plan must not move existing trees.
TEST(Land, NewLinesMoveNoTree) {
    auto oaks = [](std::string_view text) {
        std::set<std::pair<float, float>> places;
        LandPlan plan = Parse(text);
        for (const LandThing& thing : plan.Things) {
            if (thing.Picture == "oak") places.insert({thing.At.x, thing.At.y});
        }
        return places;
    };
    auto before = oaks("sow oak every 3 share 0.5\n");
    // With few trees the equality below could hold by chance, or for two empty sets.
    EXPECT_GT(before.size(), 200u);
    EXPECT_EQ(before, oaks("sow fir every 2\nsow   oak every 3 share 0.5\narea nothing 0,0\n"));
    EXPECT_NE(before, oaks("sow oak every 3 share 0.51\n"));
}

// A drawing serves all lands, each in its own colours; without replaceable colours its address stays the same.
TEST(Land, GivesDrawingsItsColors) {
    LandPlan plan = Parse("put tuft 0,0\ncolor leaf #FF0000\nput tuft 2,0\nput oak 4,0\n");
    // Keyed by x, which differs for the three things that are put.
    std::map<float, Name> pictures;
    for (const LandThing& thing : plan.Things) pictures[thing.At.x] = thing.Picture;
    auto reds = [](Name picture) {
        Pixels pixels = Art::Paint(picture, 46, 34);
        return std::count(pixels.Data.begin(), pixels.Data.end(), 0xFFFF0000);
    };
    EXPECT_EQ(pictures[0], "tuft");
    EXPECT_EQ(reds(pictures[0]), 0);
    EXPECT_GT(reds(pictures[2]), 20);
    EXPECT_EQ(pictures[4], "oak");
}

TEST(Land, KeepsWhatIsPutFreeOfPlants) {
    LandPlan plan = Parse("put house 0,0 4\nsow tuft every 0.5\nsow oak every 1\n");
    for (const LandThing& thing : plan.Things) {
        // The house itself stands at 0,0 and is not sown, so it must be left out here.
        if (thing.Sown) {
            EXPECT_FALSE(std::abs(thing.At.x) < 1.5f && std::abs(thing.At.y) < 0.25f) << thing.Picture.View();
        }
    }
}

TEST(Land, SaysWhichLineIsWrong) {
    // Each fault stands in the second line, so the message has to count lines from 1, blank ones
    // included.
    for (std::string_view text :
         {"size 80 80\npath road red", "\nsow oak evry 2", "\nput oak 1;2", "\nground #12", "\nuse nothing"}) {
        try {
            Parse(text);
            ADD_FAILURE() << text;
        } catch (const std::exception& error) {
            if (text != "\nuse nothing") {
                EXPECT_NE(std::string(error.what()).find("Test.land, line 2"), std::string::npos) << error.what();
            }
        }
    }
}

// Water and hedges block the way; paths cross the brook and reach the very border, and stairs lead up a ledge.
TEST(Land, FloorsComeFromTheSameStrokes) {
    // The size of 40 spans -20 to 20. At 5,0 the path bridges the brook, while 7,0 is 1 beyond the
    // path's edge and stays water.
    auto floor = Parse("size 40 40\nwater brook #0000FF -20,0:1.5 20,0\npath road #FFFFFF 5,-20:1 5,20\n"
                       "wall hedge -15,10:0.5 0,10\nledge step #888888 1 8,-10 16,-10\nput steps 14.4,-10.5 lies\n")
                     .Floor();
    struct {
        Vector2 at;
        bool floor;
    } cases[] = {{{-10, 0}, false},     {{-10, 1.2f}, false}, {{-10, 2}, true},     {{5, 0}, true},
                 {{7, 0}, false},       {{-8, 10}, false},    {{-8, 11}, true},     {{2, 10}, true},
                 {{12, -10.6f}, false}, {{12, -9}, true},     {{14, -10.6f}, true}, {{14, -10}, true},
                 {{19.9f, 15}, true},   {{20.1f, 15}, false}, {{5, 19.95f}, true},  {{-19.95f, -19.95f}, true}};
    for (auto& c : cases) EXPECT_EQ(IsInside(floor, c.at), c.floor) << c.at.x << "," << c.at.y;
}

} // namespace
