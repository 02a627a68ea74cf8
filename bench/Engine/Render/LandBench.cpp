// Terrain: lands outside the view must not cost anything.
#include "Engine/Base/LineReader.h"
#include "Engine/Render/Land.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/WorldPainter.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Ratio.h"

#include <SDL2/SDL.h>

using namespace Engine;

namespace {

constexpr float width = 1080, height = 1920;

// Two lands with a plant in every square metre, far apart, and a camera that moves over one of them. Only the triangles
// are built; nothing is drawn.
struct Lands {
    Scene scene{"Bench"};
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_Renderer* target = SDL_CreateSoftwareRenderer(surface);
    Camera* eye = nullptr;
    // Shared by both walks, so a run of either one moves the camera on for the other too.
    float walked = 0;

    Lands() {
        RegisterRender();
        Camera::SetScreen({width, height});
        // The name of the asset is the side of the land: "100" gives a plan that starts with `size
        // 100 100`. A plant in every square metre makes 10,000 of them, and "32" gives 32 * 32 =
        // 1,024. The loader must be set before the lands are added below.
        Assets::SetLoader<LandPlan>([](const std::string& side) {
            return std::make_shared<LandPlan>(
                LandPlan::Parse(Format("size {0} {0}\nsow tuft,oak every 1 sway 0.1\n", side), "Bench.land"));
        });
        scene.MakeActive();
        eye = &Object::Create("Eye").Add<Camera>();
        eye->OrthographicSize = 8.8f;
        eye->Owner().SetEuler({45, 0, 0});
        Object::Create("100").Add<Land>();
        // Stands 1000 metres to the east, so a camera over one land has the other far outside its
        // view.
        Object::Create("32").SetPosition({1000, 0, 0});
        Scene::Find("32")->Add<Land>();
    }
};

// One camera path with its own textures and batch. `lands` has to stay the first member, because
// `textures` is initialised from its renderer.
struct Walk {
    std::shared_ptr<Lands> lands;
    float x;
    TextureCache textures{lands->target};
    Batch batch;

    void Frame() {
        // Goes 3 metres in steps of 2 cm and then starts again, so the view changes from frame to
        // frame but stays over the same land.
        lands->walked = std::fmod(lands->walked + 0.02f, 3.f);
        lands->eye->Owner().SetPosition({x + lands->walked, 20, -20});
        textures.BeginFrame();
        batch.Clear();
        WorldPainter(textures, batch).Paint(*lands->eye, {width, height});
        // The corners are the only result of the frame; using their number keeps the work from
        // being optimised away.
        Bench::Use(batch.Corners().size());
    }
};

} // namespace

RATIO("A frame of a land with 10,000 things, against one with 1,000", 1.3, [] {
    auto lands = std::make_shared<Lands>();
    // The starting points 0 and 1000 are the positions of the large and the small land.
    auto large = std::make_shared<Walk>(lands, 0.f), small = std::make_shared<Walk>(lands, 1000.f);
    return Ratio{[=] { large->Frame(); }, [=] { small->Frame(); }};
});

// The reference: the same plans without their `sow` rules.
RATIO("Read and sow the ten zones of region 1, against reading them", 10, [] {
    std::vector<std::string> zones, strokes;
    // All files are read here, before the timing, so both sides measure parsing and sowing but no
    // disk access.
    for (const std::string& file : Assets::FilesEnding(".land")) {
        std::string text = Assets::ReadText(file), rest;
        LineReader line(text, file);
        while (line.Next()) {
            // Copies every line except those whose first word is `sow`, and ends each with a line
            // break again.
            if (line.Peek() != "sow") rest.append(line.Rest()).append("\n");
        }
        zones.push_back(text);
        strokes.push_back(rest);
    }
    auto read = [](const std::vector<std::string>& texts) {
        for (const std::string& text : texts) Bench::Use(LandPlan::Parse(text, "Bench.land").Things.size());
    };
    return Ratio{[=] { read(zones); }, [=] { read(strokes); }};
});
