// Overdraw and number of vertices at the fullest places of region 1.

#include "Engine/Application/Application.h"
#include "Engine/Render/WorldPainter.h"
#include "Engine/Scene/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/SceneManager.h"
#include "Game/Start/Installers/GameProjectInstaller.h"

#include <gtest/gtest.h>
#include <SDL2/SDL.h>

using namespace Engine;

namespace {

// Measures how much a phone has to paint at four crowded places. The test runs the game without a
// window, moves the hero to each place, paints the world into a batch and checks its vertices and
// the area of its triangles. Fills adds up that area in units of this screen, so overlapping
// triangles count each time.
constexpr Vector2 Screen{1080, 1920};

// Total area of all visible triangles, in screens.
float Fills(const Batch& batch) {
    float area = 0;
    const std::span<const Corner> corners = batch.Corners();
    const std::span<const int> order = batch.Order();
    for (size_t i = 0; i < order.size(); i += 3) {
        std::vector<Corner> seen{corners[order[i]], corners[order[i + 1]], corners[order[i + 2]]};
        // Cuts the triangle at the four edges, so that what lies outside costs nothing. The right
        // and lower limits are written with negated signs: x <= 1080 becomes -x >= -1080.
        CutPolygon(seen, {1, 0}, 0);
        CutPolygon(seen, {0, 1}, 0);
        CutPolygon(seen, {-1, 0}, -Screen.x);
        CutPolygon(seen, {0, -1}, -Screen.y);
        // Splits what is left into a fan around its first corner: five corners give three
        // triangles, fewer than three add nothing.
        for (size_t k = 2; k < seen.size(); ++k) {
            const Vector2 a = seen[k - 1].Position - seen[0].Position, b = seen[k].Position - seen[0].Position;
            area += std::abs(a.x * b.y - a.y * b.x) / 2;
        }
    }
    return area / (Screen.x * Screen.y);
}

} // namespace

TEST(BusyPlacesTest, APhonePaintsThemInTime) {
    Options options;
    options.Headless = true;
    options.Data = testing::TempDir() + "busy-places";
    Application game(options);
    Game::InstallGame(game.Services());
    game.Services().Start();
    SceneManager::Load("Region1Holder").Forget();
    game.Frame(1 / 60.f);
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, Screen.x, Screen.y, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_Renderer* target = SDL_CreateSoftwareRenderer(surface);
    {
        // The cache lives in a block of its own so that it is gone before the renderer it was made
        // with is destroyed.
        TextureCache textures(target);
        Batch batch;
        for (Vector2 place : {Vector2{-25, 95}, {45, 105}, {-25, -15}, {-115, -5}}) { // of 640 that were looked at
            Scene::Find("Hero")->SetPosition({place.x, 0, place.y});
            for (int i = 0; i < 3; ++i) { // until the ground is there
                game.Frame(1 / 60.f);
                textures.BeginFrame(true);
                textures.Complete([&] {
                    // Starts each painting from nothing, so the numbers below belong to one
                    // picture and are not a sum.
                    batch.Clear();
                    WorldPainter(textures, batch).Paint(*Camera::Main(), Screen);
                });
            }
            EXPECT_LT(Fills(batch), 4) << place.x << "," << place.y;
            EXPECT_LT(batch.Corners().size(), 15000u) << place.x << "," << place.y;
            // Without a lower limit an empty picture would pass both checks above.
            EXPECT_GT(batch.Corners().size(), 1000u) << "there is nothing to be seen";
        }
    }
    SDL_DestroyRenderer(target);
    SDL_FreeSurface(surface);
}
