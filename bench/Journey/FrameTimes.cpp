// Main-thread time of complete frames, drawing at 1080 × 1920 included: each must fit a phone's core, which is five times
// as slow as one of a desktop. Frames run at 60 per second, so that background threads have the time they have in play.
// While a frame waits for pictures, the main thread takes no time: see what is printed as `waited`.
// `FRAMES=1` in the environment also prints the ten longest frames; `FILM=folder` saves a picture of each frame instead.

#include "Engine/Entities/Transform.h"
#include "Engine/Render/Renderer.h"
#include "Engine/UI/Testing.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Play/Map/MapMover.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Journey/Screens.h"
#include "Ratio.h"

#include <cstdio>
#include <ctime>
#include <numeric>
#include <SDL2/SDL.h>
#include <SDL2/SDL_image.h>
#include <thread>

namespace {

using namespace Game;

// A window without a display. Its driver takes all commands and draws nothing, since a graphics card would do that.
struct HiddenWindow {
    SDL_Window* Window = nullptr;

    HiddenWindow() {
        if (!std::getenv("FILM")) ::setenv("GALLIUM_NOOP", "1", 1);
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_RENDER_VSYNC, "0");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) Window = SDL_CreateWindow("Frames", 0, 0, 1080, 1920, 0);
        if (!Window) throw Error("There is no window to draw into: {0}", SDL_GetError());
    }
    void Save(const char* folder, size_t number) const {
        Engine::Pixels pixels(1080, 1920);
        SDL_RenderReadPixels(SDL_GetRenderer(Window), nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.Data.data(), 1080 * 4);
        pixels = Engine::Resize(pixels, 360, 640);
        SDL_Surface* picture =
            SDL_CreateRGBSurfaceWithFormatFrom(pixels.Data.data(), 360, 640, 32, 360 * 4, SDL_PIXELFORMAT_XRGB8888);
        IMG_SaveJPG(picture, Format("{0}/{1:00000}.jpg", folder, number).c_str(), 90);
        SDL_FreeSurface(picture);
    }
    ~HiddenWindow() {
        SDL_DestroyWindow(Window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
};

double MainThreadSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

class FrameTimes {
public:
    explicit FrameTimes(Player& player) : player(player) {
        player.EachFrame = [this] { Draw(); };
        if (Bench::IsQuick) player.FramesPerSecond = 10;
    }
    ~FrameTimes() { player.EachFrame = nullptr; }

    void Begin() { // the next frame is the first that counts
        times.clear();
        drawing.clear();
        waited = 0;
        isCounting = true;
    }
    double Mean() const { return std::accumulate(times.begin(), times.end(), 0.0) / static_cast<double>(times.size()); }
    // Prints what was measured. Above 1 when more than 2 of 1,000 frames took over 3.2 ms, or one over 10 ms.
    double Show(const std::string& name) {
        isCounting = false;
        const auto count = static_cast<double>(times.size());
        const auto slow = std::ranges::count_if(times, [](double time) { return time > Limit; });
        const std::vector<double> order = times;
        std::ranges::sort(times, std::greater());
        std::printf(
            "%-10s %5.0f frames  mean %5.2f  99 %% within %6.2f  longest %6.2f ms  %4d over 3.2 ms  waited %4.0f ms\n",
            name.c_str(), count, Mean() * 1e3, times[times.size() / 100] * 1e3, times[0] * 1e3, static_cast<int>(slow),
            waited * 1e3);
        for (size_t i = 0; std::getenv("FRAMES") && i < 10; ++i) {
            const auto at = std::ranges::find(order, times[i]) - order.begin();
            std::printf("    frame %5d  %6.2f ms, drawing %6.2f\n", static_cast<int>(at), times[i] * 1e3,
                        drawing[static_cast<size_t>(at)] * 1e3);
        }
        return std::max(times[times.size() / 500] / Limit, times[0] / 0.01);
    }

private:
    static constexpr double Limit = 0.0032;

    void Draw() {
        const double drawn = MainThreadSeconds();
        const auto began = std::chrono::steady_clock::now();
        renderer.Draw();
        waited += std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count() -
                  (MainThreadSeconds() - drawn);
        if (isCounting) {
            times.push_back(MainThreadSeconds() - begin);
            drawing.push_back(MainThreadSeconds() - drawn);
        }
        if (const char* folder = std::getenv("FILM"); folder && isCounting) window.Save(folder, times.size());
        next = std::max(next + std::chrono::microseconds(16667), std::chrono::steady_clock::now());
        if (!Bench::IsQuick) std::this_thread::sleep_until(next);
        begin = MainThreadSeconds();
    }

    Player& player;
    HiddenWindow window;
    Renderer renderer{*window.Window};
    std::vector<double> times, drawing; // seconds of the main thread for each frame, and the part of them for drawing
    double waited = 0; // seconds in which drawing didn't run; on a busy computer also because others ran
    double begin = 0;
    bool isCounting = false;
    std::chrono::steady_clock::time_point next;
};

Ratio Against1(double ratio) {
    auto spin = [](double seconds) {
        return [=] {
            for (const double begin = MainThreadSeconds(); MainThreadSeconds() - begin < seconds;) {}
        };
    };
    return {spin(ratio * 1e-3), spin(1e-3)};
}

// Ten seconds of a fight in the middle of many enemies, each with about `space` square metres. Returns the mean time of a
// frame against `mostMean` in seconds, or if that is 0, the long frames against the few that are allowed.
double Fight(int enemies, float space, double mostMean) {
    Player player;
    FrameTimes frames(player);
    player.Start();
    player.WalkTo({0, 0, -14});
    StatHashMap& stats = player.World().Edit<StatHashMap>(player.Hero());
    stats.Find(StatName::MaxHealth)->SetBaseValue(1e7f);
    stats.SetStatValue(StatName::Health, 1e7f);
    constexpr const char* kinds[] = {"Slime", "Wolf", "Wisp"};
    auto& factory = player.Get<EnemyPrefabFactory>();
    for (int i = 0; i < enemies; ++i) {
        const std::string kind = kinds[i % std::size(kinds)];
        const float angle = static_cast<float>(i) * 2.4f, far = 3 + std::sqrt(static_cast<float>(i) * space / Pi);
        const Vector3 place = player.Place() + Vector3{std::cos(angle), 0, std::sin(angle)} * far;
        const Entity enemy = factory.CreateEntity(player.World(), {player.Get<EnemyBlueprint>().GetDataById(kind), 1},
                                                  {"Bench", place, kind, 2});
        player.World().Edit<LocalTransform>(enemy).Position = place;
    }
    player.Wait(1);
    frames.Begin();
    player.Wait(10);
    const double longFrames = frames.Show(Format("{0} enemies", enemies));
    return mostMean > 0 ? frames.Mean() / mostMean : longFrames;
}

RATIO("Opening story: long frames, against the few that are allowed", 1, [] {
    Player player;
    player.IsShownTheWay = true;
    FrameTimes frames(player);
    player.Start();
    player.Wait(0.1f);
    frames.Begin();
    player.Wait(30);
    return Against1(frames.Show("Story"));
});

RATIO("Region map, zoomed in and moved: long frames, against the few that are allowed", 1, [] {
    Player player;
    FrameTimes frames(player);
    player.Start();
    player.Wait(1);
    player.Tap("OpenFullMapBtn");
    player.Wait(1);
    auto& map = *Engine::Testing::FindControl("RegionMapScreenView").GetInChildren<MapMover>();
    frames.Begin();
    for (int i = 0; i < 600; ++i) {
        const float time = static_cast<float>(i) / 60;
        map.Zoom(Lerp(map.uxConfig.minScale, map.uxConfig.maxScale, 0.5f - 0.5f * std::cos(time)));
        map.CenterOn({400 * std::sin(time * 1.3f), 700 * std::sin(time * 0.7f)});
        player.Wait(1 / 60.f);
    }
    return Against1(frames.Show("Map"));
});

RATIO("Opening all screens: long frames, against the few that are allowed", 1, [] {
    Player player;
    FrameTimes frames(player);
    player.Start();
    player.Wait(0.1f);
    frames.Begin();
    OpenAllScreens(player);
    return Against1(frames.Show("Screens"));
});

// Through the gate of the Hollow Oak, into the first room and its first fight.
RATIO("Entering a dungeon: long frames, against the few that are allowed", 1, [] {
    Player player;
    FrameTimes frames(player);
    player.Start();
    const Vector3 gate{16, 0, 95.5f};
    player.World().Edit<LocalTransform>(player.Hero()).Position = gate - Vector3{8, 0, 0};
    player.Wait(5);
    frames.Begin();
    player.WalkTo(gate);
    if (!player.Until([&] { return player.Get<DungeonGameState>().IsOnDungeon; }, 10))
        throw Error("The gate doesn't lead into the dungeon");
    player.Wait(8);
    return Against1(frames.Show("Dungeon"));
});

// The largest wave has 11 enemies; in the last stage of the mill, 40 come from one side in all.
RATIO("Fight with 12 enemies: long frames, against the few that are allowed", 1,
      [] { return Against1(Fight(12, 7, 0)); });
RATIO("Fight with 40 enemies: long frames, against the few that are allowed", 1,
      [] { return Against1(Fight(40, 7, 0)); });

// All over a region of six zones, 80 m long and wide each.
RATIO("Fight with 1,000 enemies: mean of a frame, against 3.5 ms", 1,
      [] { return Against1(Fight(1000, 6 * 80 * 80 / 1000.f, 0.0035)); });

} // namespace
