// The lands of the first region side by side, at a phone's resolution.
#include "Engine/Render/Country.h"
#include "Engine/Animation/Animation.h"
#include "Engine/Animation/SkeletonView.h"
#include "Engine/Navigation/NavMesh.h"
#include "Engine/Render/Dim.h"
#include "Engine/Render/Land.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/WorldPainter.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/Template.h"

#include <gtest/gtest.h>
#include <SDL2/SDL.h>

using namespace Engine;

namespace {

// The load of one frame on the graphics card.
struct Cost {
    // 1 means that every pixel is painted once on average. Triangles that lie over each other
    // count each time, as the card has to fill them all.
    float Fills = 0; // area of all triangles, in screens
    size_t Corners = 0, Calls = 0;
};

// A screen of 1080 by 1920 in memory: the renderer draws by software into the surface, whose
// pixels can be read afterwards. Each Phone has its own texture cache, so two of them can be
// compared with different histories.
struct Phone {
    Vector2 size{1080, 1920};
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 1080, 1920, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_Renderer* target = SDL_CreateSoftwareRenderer(surface);
    // Optional, so that the destructor can end the cache while its renderer still exists.
    std::optional<TextureCache> textures{target};

    ~Phone() {
        // The order is the reverse of the creation: textures belong to the renderer, and the
        // renderer draws into the surface.
        textures.reset();
        SDL_DestroyRenderer(target);
        SDL_FreeSurface(surface);
    }
    // Moves the main camera until the ground point "at" is in the middle of the screen, paints one
    // frame into a batch and measures it. The y of "at" is the world's z. Nothing is drawn on the
    // surface. isExact is passed on to the cache's BeginFrame.
    Cost Look(Vector2 at, bool isExact = true) {
        Camera& eye = *Camera::Main();
        // The result of AtHeight is used unchecked, so the camera has to look at the ground.
        Vector3 seen = *eye.ScreenToRay(size / 2).AtHeight(0);
        eye.Owner().SetPosition(eye.Owner().Position() + Vector3{at.x, 0, at.y} - seen);
        Batch batch;
        textures->BeginFrame(isExact);
        textures->Complete([&] {
            // Each painting begins with an empty batch; if it is repeated within Complete, the
            // corners don't add up.
            batch.Clear();
            WorldPainter(*textures, batch).Paint(eye, size);
        });
        Cost cost{0, batch.Corners().size(), batch.Calls()};
        auto order = batch.Order();
        // Three consecutive indices form a triangle.
        for (size_t i = 0; i < order.size(); i += 3) {
            std::vector<Corner> triangle;
            for (size_t k = i; k < i + 3; ++k) triangle.push_back(batch.Corners()[static_cast<size_t>(order[k])]);
            // Cuts the triangle at the four sides of the screen, since only the visible part costs
            // filling. Each call keeps the side its normal points to: {-1, 0} with -1080 keeps x
            // up to 1080. The polygon may gain a corner per cut, so it can have up to seven, or
            // none if it lies outside.
            CutPolygon(triangle, {1, 0}, 0);
            CutPolygon(triangle, {-1, 0}, -size.x);
            CutPolygon(triangle, {0, 1}, 0);
            CutPolygon(triangle, {0, -1}, -size.y);
            float area = 0;
            for (size_t k = 0; k < triangle.size(); ++k) {
                Vector2 a = triangle[k].Position, b = triangle[(k + 1) % triangle.size()].Position;
                // The sum of cross products gives twice the signed area. The sign depends on the
                // direction of the corners, hence the abs below. A triangle over half the screen
                // adds 0.5 to Fills.
                area += a.x * b.y - a.y * b.x;
            }
            cost.Fills += std::abs(area) / 2 / (size.x * size.y);
        }
        return cost;
    }
};

// Pictures lie elsewhere in the atlas of each renderer, so that some of their edges differ.
constexpr float MostDifferent = 0.02f;
// Returns the share of pixels whose green differs by more than 3 of 255 steps; smaller differences
// count as rounding. Both pictures need the same, non-zero number of pixels, because the loop runs
// over the first one's length and divides by it. With a limit of 0.02, a picture of 300 by 400 may
// differ in fewer than 2400 pixels.
float DifferentShare(std::span<const uint32_t> one, std::span<const uint32_t> other) {
    auto differ = [](uint32_t a, uint32_t b) {
        return std::abs(static_cast<int>(a >> 8 & 255) - static_cast<int>(b >> 8 & 255)) > 3; // green
    };
    size_t different = 0;
    for (size_t i = 0; i < one.size(); ++i) different += differ(one[i], other[i]);
    return static_cast<float>(different) / static_cast<float>(one.size());
}

// Sets up a camera, ten lands and the town. The lands' middles are 80 metres apart, so neighbours
// meet 40 metres from each middle, for example Buttercup and Wood at z = 40. Phone::Look and the
// other tests rely on this camera being Camera::Main().
struct CountryTest : testing::Test {
    Scene scene{"Region"};

    CountryTest() {
        RegisterAnimation();
        RegisterRender();
        Camera::SetScreen({1080, 1920});
        scene.MakeActive();
        auto& eye = Object::Create("eye").Add<Camera>();
        // Half the visible height in metres: 1920 pixels show 17.6 metres, about 109 pixels a
        // metre.
        eye.OrthographicSize = 8.8f;
        // At 45 degrees, a camera 20 metres up and 20 back looks at the origin.
        eye.Owner().SetPosition({0, 20, -20});
        eye.Owner().SetEuler({45, 0, 0});
        struct {
            const char* plan;
            float x, z;
        } zones[] = {{"Buttercup", 0, 0}, {"Wood", 0, 80},     {"Quarry", -80, 80},    {"Mill", 80, 0},
                     {"Marsh", 80, 80},   {"Orchard", -80, 0}, {"Shoulder", -80, 160}, {"Fair", 80, 160},
                     {"Hedge", 0, 160},   {"Garden", 0, 240}};
        for (auto& zone : zones) {
            // The object's name is the name of the plan, and LandsRunIntoOneAnother later tells
            // the lands apart by it.
            Object& land = Object::Create(zone.plan);
            land.SetPosition({zone.x, 0, zone.z});
            land.Add<Land>();
        }
        Assets::Load<Template>("Town")->Instantiate();
    }
};

// The densest woods, borders of zones, and the town.
TEST_F(CountryTest, BusyPlacesFitAPhone) {
    Phone phone;
    for (Vector2 at : {Vector2{-40, 56}, {40, 104}, {-40, 96}, {0, 8}}) {
        Cost cost = phone.Look(at);
        EXPECT_LE(cost.Fills, 4) << at.x << "," << at.y;
        EXPECT_LE(cost.Corners, 15000u) << at.x << "," << at.y;
    }
}

// Above its memory budget, the atlas drops the preloaded pictures of the next land. They are back when it comes into view.
TEST_F(CountryTest, NothingIsMissingOnTheWayIntoAnotherLand) {
    Phone phone;
    Vector2 at{0, 104};
    for (int i = 0; i < 300 + Atlas::Recent; ++i) phone.Look(at); // preloads all lands
    // Fills the atlas with a hundred large reservations, which pushes it over its budget.
    for (int i = 0; i < 100; ++i) phone.textures->Pages().Reserve(Atlas::MaxPicture, 200, true);
    for (int i = 0; i < Atlas::Refresh; ++i) phone.Look(at);
    int incomplete = 0;
    // Goes from z = 104 to 150 in steps of 0.1 metres, across the border between Wood and Hedge at
    // z = 120.
    for (; at.y < 150; at.y += 0.1f) { // 6 m a second
        phone.Look(at, false);
        // Has to be read before Finish, which completes the waiting pictures. A frame thus counts
        // only if something new was missing in it, not something left over from an earlier one.
        incomplete += phone.textures->IsWaiting();
        phone.textures->Finish();
    }
    EXPECT_LE(incomplete, 1) << "only a shadow, on the ground that is painted beyond the screen";
}

// Each land determines its own ground, two are blended at their border, and the ground continues beyond the last one.
TEST_F(CountryTest, LandsRunIntoOneAnother) {
    auto shares = [](Vector2 at) {
        std::map<std::string, float> shares;
        // Collects the share of each land at a point in whole percent. The blend is 3 metres wide,
        // 1.5 on either side of the border: at z = 38 Buttercup still has everything, at 41.5 Wood
        // does.
        Country::Mix(at, 3,
                     [&](const Land& land, float share) { shares[land.Owner().Name] = std::round(share * 100); });
        return shares;
    };
    using Shares = std::map<std::string, float>;
    EXPECT_EQ(shares({0, 38}), (Shares{{"Buttercup", 100}}));
    EXPECT_EQ(shares({0, 40}), (Shares{{"Buttercup", 50}, {"Wood", 50}}));
    EXPECT_EQ(shares({0, 41.5f}), (Shares{{"Wood", 100}}));
    // The corner where Buttercup, Wood, Mill and Marsh meet.
    EXPECT_EQ(shares({40, 40}).size(), 4u);
    // The Garden ends at z = 280, and its ground goes on beyond that.
    EXPECT_EQ(shares({0, 300}), (Shares{{"Garden", 100}}));
}

// The cached ground is the same whether the camera scrolled there or jumped.
TEST_F(CountryTest, GroundIsTheSameHoweverOneGotThere) {
    Camera::SetScreen({300, 400});
    Object& eye = Camera::Main()->Owner();
    auto look = [&](Renderer& renderer, Vector3 at) {
        eye.SetPosition(at);
        return renderer.TakePicture();
    };
    // Two renderers, so that the second has no ground cached from the walk of the first.
    Renderer walks({300, 400}), jumps({300, 400});
    const Vector3 from{-4, 20, 10}, to{9, 20, -31};
    // Stops one step short of the end; the last picture is taken at exactly the same place as the
    // jump.
    for (int i = 0; i < 12; ++i) look(walks, Lerp(from, to, i / 12.f));
    Pixels walked = look(walks, to), jumped = look(jumps, to);
    EXPECT_LT(DifferentShare(walked.Data, jumped.Data), MostDifferent);
}

// SDL draws nothing of a mesh with a texture coordinate above 1: the ground vanished for a frame whenever the view touched
// the edge of the cached part.
TEST_F(CountryTest, TheViewMayTouchTheEdgeOfTheCachedGround) {
    Phone phone;
    Camera& eye = *Camera::Main();
    eye.OrthographicSize = 9.6f; // 100 pixels a metre
    Batch batch;
    // At 100 pixels a metre each number is a shift by whole pixels, so the last four move the view
    // over the edge pixel by pixel.
    for (int pixels : {0, 190, 191, 192, 193}) {
        eye.Owner().SetPosition({static_cast<float>(pixels) / 100, 20, 0});
        phone.textures->BeginFrame();
        phone.textures->Complete([&] {
            batch.Clear();
            WorldPainter(*phone.textures, batch).Paint(eye, phone.size);
        });
        for (const Corner& corner : batch.Corners())
            ASSERT_TRUE(corner.Uv.x <= 1 && corner.Uv.y <= 1) << pixels << " pixels from the middle";
    }
}

// A window's frames don't wait for pictures, so the ground is first painted with enlarged ones.
TEST_F(CountryTest, GroundIsSharpAfterZoomingIn) {
    // The first phone zooms in from a wide view, the second begins with the near one. Both must
    // end with the same picture.
    Phone zooms, starts;
    Camera& eye = *Camera::Main();
    eye.Owner().SetPosition({80, 20, 60});
    auto look = [&](Phone& phone, float height) {
        eye.OrthographicSize = height;
        Batch batch;
        // Finish supplies the pictures that a frame lacked, and the next frame can use them. The
        // batch is cleared for each painting, so only the last frame is drawn.
        for (int frame = 0; frame < 3; ++frame) {
            phone.textures->BeginFrame(false);
            phone.textures->Complete([&] {
                batch.Clear();
                WorldPainter(*phone.textures, batch).Paint(eye, phone.size);
            });
            phone.textures->Finish();
        }
        batch.Draw(phone.target, phone.textures->Pages());
        // The span points into the phone's surface and is overwritten by its next look. The two
        // pictures compared below come from different phones, so both are still valid.
        return std::span(static_cast<const uint32_t*>(phone.surface->pixels), 1080 * 1920);
    };
    look(zooms, 20);
    const auto zoomed = look(zooms, 4), started = look(starts, 4);
    EXPECT_LT(DifferentShare(zoomed, started), MostDifferent);
}

// While the camera moves, new ground is painted in strips a few pixels wide.
TEST_F(CountryTest, ARoadIsPaintedAcrossANarrowStrip) {
    Phone phone;
    Batch batch;
    phone.textures->BeginFrame();
    WorldPainter painter(*phone.textures, batch);
    // Makes the painter work on an area only 7 pixels wide.
    painter.Paint(*Camera::Main(), {7, 1920});
    // Adds a band between two cross sections and returns how many triangles that put into the
    // batch. It compares the number of indices before and after, as the batch already holds the
    // painted ground.
    auto trianglesOfBand = [&](float from, float to) {
        auto at = [](float x) { return WorldPainter::BandPoint{{x, 80}, {x, 81}, {x, 119}, {x, 120}}; };
        const WorldPainter::BandPoint band[] = {at(from), at(to)};
        const size_t before = batch.Order().size();
        painter.AddBand(band, Color::White());
        return (batch.Order().size() - before) / 3;
    };
    // Both ends lie outside the strip, yet the band crosses it and must not be dropped. Four
    // points across make three quads, which are six triangles.
    EXPECT_EQ(trianglesOfBand(-50, 60), 6u);
    EXPECT_EQ(trianglesOfBand(20, 60), 0u) << "beside the strip";
}

TEST_F(CountryTest, NoBankRunsThroughTheWater) {
    Camera::SetScreen({200, 200});
    Camera& eye = *Camera::Main();
    eye.OrthographicSize = 0.6f;
    // Aims at x = 80.4, z = -4.8 in the Mill, since at 45 degrees the view meets the ground 20
    // metres further on. The picture shows only 1.2 by 1.2 metres.
    eye.Owner().SetPosition({80.4f, 20, -24.8f});
    size_t earth = 0;
    // A pixel counts as earth if its red is stronger than its green.
    for (uint32_t pixel : Renderer({200, 200}).TakePicture().Data) earth += (pixel >> 16 & 255) > (pixel >> 8 & 255);
    EXPECT_EQ(earth, 0u);
}

// Every zone can be reached from the town, and nobody can leave the region or walk on water.
TEST_F(CountryTest, OneWalksFromTheTownToEveryZone) {
    std::vector<Floor> floors;
    for (const Land* land : Country::Lands()) {
        Floor& floor = floors.emplace_back();
        // Outlines are relative to the middle of their land and are moved into the world here; the
        // plan's y becomes z.
        for (Vector2 corner : land->Data().Floor())
            floor.Outline.push_back({land->Middle().x + corner.x, 0, land->Middle().y + corner.y});
    }
    NavMesh mesh(floors);
    auto locate = [&](Vector2 at) {
        // The search box reaches further at its corners than half a metre, so the distance is
        // checked as well. A place without ground that near gives an empty location, and no path
        // leads to it.
        NavLocation there = mesh.Locate({at.x, 0, at.y}, {0.5f, 1, 0.5f});
        return Distance(there.Position, {at.x, 0, at.y}) < 0.5f ? there : NavLocation();
    };
    const NavLocation town = locate({0, 5});
    ASSERT_TRUE(town);
    Buffer<Vector3> corners;
    // places where groups of enemies wait
    for (Vector2 at : {Vector2{0, -27},
                       {-13, 60},
                       {-64, 67},
                       {56, 15},
                       {61.5f, 85},
                       {-93, 10},
                       {-80, 165},
                       {80, 160},
                       {-13.6f, 146.4f},
                       {0, 240}}) {
        EXPECT_EQ(mesh.FindPath(town, locate(at), corners), PathStatus::Complete) << at.x << "," << at.y;
    }
    EXPECT_EQ(mesh.FindPath(locate({-104.5f, 96.5f}), locate({-104.5f, 101}), corners), PathStatus::Complete);
    // The path leaves out its start, so a single corner is the goal itself and the way is
    // straight.
    EXPECT_EQ(corners.size(), 1u) << "straight up the stairs of the quarry";
    for (Vector2 wet : {Vector2{-20, -2.2f}, {12, -1.8f}, {113, 30}})
        EXPECT_FALSE(locate(wet)) << wet.x << "," << wet.y;
    for (Vector2 edge : {Vector2{-119, 0}, {20, -39}, {119, 160}, {30, 279}}) {
        NavLocation there = locate(edge);
        // Ground at the rim is allowed as long as no complete path from the town leads there.
        EXPECT_TRUE(!there || mesh.FindPath(town, there, corners) != PathStatus::Complete) << edge.x << "," << edge.y;
    }
}

// Fog over a land, in a scene without any other objects. The distance functions are static and
// take in all fogs of the scene, so the number of Cover calls decides what they return.
struct DimTest : testing::Test {
    Scene scene{"Test"};
    DimTest() { scene.MakeActive(); }

    static Dim& Cover(Vector3 at) {
        Object& fog = Object::Create("fog");
        fog.SetPosition(at);
        return fog.Add<Dim>();
    }
    static void Wait(float seconds) {
        // The margin keeps rounding from adding a step: Wait(0.5f) is five updates of 0.1 seconds.
        for (float t = 0; t < seconds - 0.01f; t += 0.1f) Scene::Update(0.1f);
    }
};

// The distance is positive outside the fog, negative inside and infinite if there is none. The fog
// around z = 80 therefore begins somewhere between z = 35 and 50.
TEST_F(DimTest, FogsThatTouchAreOne) {
    EXPECT_EQ(Dim::Distance({0, 0}), INFINITY);
    Cover({0, 0, 80});
    EXPECT_GT(Dim::Distance({0, 35}), 0);
    EXPECT_LT(Dim::Distance({0, 50}), 0);
    EXPECT_GT(Dim::Distance({40, 80}), 0);
    Cover({80, 0, 80});
    // This point was outside the first fog, and by symmetry it is outside the second. A plain
    // minimum of the two distances would stay positive; the fogs have to close the gap between
    // them.
    EXPECT_LT(Dim::Distance({40, 80}), -7);
}

// A canvas in the world is drawn over the fog, which would leave the text of a hidden sign.
TEST_F(DimTest, HidesTheTextOfSigns) {
    Object& eye = Object::Create("eye");
    eye.SetRotation(Quaternion::Euler({45, 0, 0}));
    eye.Add<Camera>();
    Cover({0, 0, 80});
    // Frame multiplies or sets the alpha of a fresh draw state, so 1 means fully visible and 0
    // hidden.
    auto alphaAt = [](Vector3 place) {
        Object& words = Object::Create("words");
        words.SetPosition(place);
        DrawState state;
        words.Add<HiddenByDim>().Frame(state);
        return state.Alpha;
    };
    EXPECT_EQ(alphaAt({0, 0, 30}), 1);
    EXPECT_EQ(alphaAt({0, 3, 60}), 0);
    // At 45 degrees the view through a point 8 metres up meets the ground 8 metres further on, at
    // z = 46.
    EXPECT_EQ(alphaAt({0, 8, 38}), 0) << "so high that the fog behind it covers it";
}

TEST_F(DimTest, RunsAwayFromALampWithinASecond) {
    Dim& dim = Cover({0, 0, 80});
    // The lamp at z = 45 is 5 metres from the near point and 19 from the far one, so the opening
    // reaches them one after the other.
    Vector2 near{0, 50}, far{0, 64};
    dim.OpenFrom({0, 0, 45});
    Wait(0.5f);
    EXPECT_GT(Dim::Distance(near), 0);
    EXPECT_LT(Dim::Distance(far), 0);
    Wait(0.5f);
    // Once it is fully open, the fog no longer counts at all, and its object is switched off.
    EXPECT_EQ(Dim::Distance(far), INFINITY);
    EXPECT_FALSE(dim.Owner().IsActive());
    // Close must bring the fog back even from this inactive state.
    dim.Close();
    EXPECT_LT(Dim::Distance(near), 0);
}

} // namespace
