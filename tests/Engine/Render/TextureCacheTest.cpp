// Texture cache: the sizes that are rasterised or only stretched, stand-ins for pictures that are not ready, eviction.
#include "Engine/Render/TextureCache.h"
#include "Engine/Animation/Skeleton.h"

#include <gtest/gtest.h>
#include <SDL2/SDL.h>

using namespace Engine;

namespace {

struct TextureCacheTest : testing::Test {
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 8, 8, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_Renderer* target = SDL_CreateSoftwareRenderer(surface);
    std::optional<TextureCache> textures{target};

    ~TextureCacheTest() override {
        textures.reset();
        SDL_DestroyRenderer(target);
        SDL_FreeSurface(surface);
    }
    // The number of different texture regions that `ask` returned.
    template<class F> size_t CountPainted(F&& ask) {
        std::set<std::tuple<int, float, float>> places;
        for (int frame = 0; frame < 100; ++frame) {
            textures->BeginFrame(false);
            textures->Complete([&] {
                Patch patch = ask(static_cast<float>(frame) / 100);
                if (patch) places.insert({patch.Page, patch.Uv.x, patch.Uv.y});
            });
            textures->Finish();
        }
        return places.size();
    }
};

} // namespace

TEST_F(TextureCacheTest, NumbersThatGrowAreNotPaintedAtEverySize) {
    float stretch = 0;
    size_t painted = CountPainted([&](float share) {
        LetterStyle style;
        style.Size = 45 + 45 * std::min(share * 2, 1.f); // grows during the first half, then rests
        return textures->Letter('5', style, stretch).Patch;
    });
    EXPECT_LT(painted, 12u);
    EXPECT_NEAR(stretch, 1, 0.06f) << "at rest it is sharp";
}

TEST_F(TextureCacheTest, FiguresThatGrowArePaintedInAFewSteps) {
    auto figure = ParseSkeleton("bone root - 0 0\nshape body root #F00 box 0 0 40 40", "box");
    Rect area;
    size_t painted = CountPainted(
        [&](float share) { return textures->Part(figure.Parts({}).front(), EPartLook::Body, 1 + share * 3, area); });
    EXPECT_EQ(painted, 5u); // from 1 to 4 in steps of 1.4
}

TEST_F(TextureCacheTest, PicturesAreThereInTheFrameThatAsksForThem) {
    int rounds = 0;
    Patch patch;
    auto frame = [&] {
        ++rounds;
        patch = textures->Picture("sword", {40, 40});
    };
    textures->BeginFrame();
    textures->Complete(frame);
    EXPECT_TRUE(patch);
    EXPECT_EQ(rounds, 2);
    textures->Complete(frame);
    EXPECT_EQ(rounds, 3) << "once it is there, a frame is gone through once";
}

// The frame goes on while a picture is rasterised; another size stands in, and without one the frame is incomplete.
TEST_F(TextureCacheTest, FramesDoNotWaitForPictures) {
    float size = 40;
    auto ask = [&] {
        Patch patch;
        textures->BeginFrame(false);
        textures->Complete([&] { patch = textures->Picture("sword", {size, size}); });
        return patch.Width;
    };
    EXPECT_EQ(ask(), 0);
    EXPECT_TRUE(textures->IsWaiting());
    for (size = 41; size < 50; ++size) ask(); // it grows meanwhile: no second size is ordered
    textures->Finish();
    EXPECT_EQ(ask(), 40);
    EXPECT_FALSE(textures->IsWaiting());
    size = 200;
    EXPECT_EQ(ask(), 40) << "stands in";
    EXPECT_TRUE(textures->IsStretched() && !textures->IsWaiting());
    textures->Finish();
    EXPECT_EQ(ask(), 200);
    EXPECT_FALSE(textures->IsStretched());
}

// Of a letter's sizes in the same face, the closest stands in until the new size is there.
TEST_F(TextureCacheTest, LettersStandInForTheirOtherSizes) {
    float stretch = 0;
    auto ask = [&](float size, bool isBold = false) {
        LetterStyle style{size, isBold};
        Patch patch;
        textures->BeginFrame(false);
        textures->Complete([&] { patch = textures->Letter('5', style, stretch).Patch; });
        return patch;
    };
    for (const float size : {10.f, 20.f}) {
        ask(size);
        textures->Finish();
    }
    const Patch closest = ask(20);
    EXPECT_EQ(ask(60).Uv, closest.Uv);
    EXPECT_EQ(stretch, 3);
    EXPECT_FALSE(textures->IsWaiting());
    EXPECT_FALSE(ask(60, true)) << "no other bold size exists";
    EXPECT_TRUE(textures->IsWaiting());
    textures->Finish();
    EXPECT_GT(ask(60).Height, closest.Height * 2);
    EXPECT_EQ(stretch, 1);
}

// The background of a popup that opens has another radius in each frame.
TEST_F(TextureCacheTest, RoundBoxesStandInForOneAnother) {
    auto ask = [&](float radius, float softness) {
        int edge = 0;
        Patch patch;
        textures->BeginFrame(false);
        textures->Complete([&] { patch = textures->RoundBox(radius, softness, edge); });
        EXPECT_EQ(textures->IsWaiting(), !patch);
        return patch.Width;
    };
    EXPECT_EQ(ask(10, 0), 0);
    textures->Finish();
    const int small = ask(10, 0);
    EXPECT_GT(small, 0);
    EXPECT_EQ(ask(12, 0), small);
    EXPECT_EQ(ask(12, 12), 0) << "soft edges look different";
    textures->Finish();
    EXPECT_GT(ask(12, 0), small);
}

// Above the budget, unused textures are removed, and their indices are used again. Plain areas always find a white texture.
TEST_F(TextureCacheTest, PlainAreasStayWhite) {
    Atlas& atlas = textures->Pages();
    for (int i = 0; i < 10; ++i) atlas.Reserve(Atlas::PageSize, Atlas::PageSize);
    EXPECT_NE(atlas.White(10).Page, 10);
    for (int i = 0; i < 2 * Atlas::Recent; ++i) atlas.BeginFrame();
    const int canvas = atlas.AddCanvas(8, 8);
    EXPECT_LT(canvas, 10) << "the index of a removed texture";
    EXPECT_NE(atlas.White(canvas).Page, canvas);
}

// A picture in use keeps only its shelf; the rest of the texture is filled again.
TEST_F(TextureCacheTest, UsedPicturesStayAndOthersAreReplaced) {
    Atlas& atlas = textures->Pages();
    std::vector<Patch> used;
    std::optional<Patch> unused;
    for (int i = 0; i < 3000; ++i) {
        atlas.BeginFrame();
        const Patch patch = atlas.Reserve(200, 50 + i % 7 * 50);
        if (i % 300 == 0)
            used.push_back(patch);
        else if (!unused)
            unused = patch;
        for (const Patch& one : used) atlas.Use(one);
        EXPECT_LT(patch.Page, Atlas::Budget / (Atlas::PageSize * Atlas::PageSize));
    }
    EXPECT_TRUE(std::ranges::all_of(used, [&](const Patch& patch) { return atlas.Has(patch); }));
    EXPECT_FALSE(atlas.Has(*unused));
}

// A new picture may come onto a shelf that nobody has used for long. It stays until it is shown.
TEST_F(TextureCacheTest, NewPicturesCountAsUsed) {
    Atlas& atlas = textures->Pages();
    atlas.Reserve(100, 100);
    for (int i = 0; i < 10; ++i) atlas.Reserve(Atlas::PageSize, Atlas::PageSize); // above the budget
    for (int i = 0; i < Atlas::Recent; ++i) atlas.BeginFrame();
    const Patch patch = atlas.Reserve(100, 100);
    atlas.BeginFrame();
    EXPECT_TRUE(atlas.Has(patch));
}
