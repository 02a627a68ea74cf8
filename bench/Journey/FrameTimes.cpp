// Main-thread time of complete frames, drawing at 1080 × 1920 included: each must fit a phone's core, which is five times
// as slow as one of a desktop. Frames run at 60 per second, so that background threads have the time they have in play.
// `FRAMES=1` in the environment also prints the ten longest frames.

#include "Engine/Render/Renderer.h"
#include "Engine/UI/Testing.h"
#include "Game/Play/Map/MapMover.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Journey/Screens.h"
#include "Ratio.h"

#include <cstdio>
#include <ctime>
#include <numeric>
#include <SDL2/SDL.h>
#include <thread>

namespace {

using namespace Game;

// A window without a display. Its driver takes all commands and draws nothing, since a graphics card would do that.
struct HiddenWindow {
    SDL_Window* Window = nullptr;

    HiddenWindow() {
        ::setenv("GALLIUM_NOOP", "1", 1);
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_RENDER_VSYNC, "0");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) Window = SDL_CreateWindow("Frames", 0, 0, 1080, 1920, 0);
        if (!Window) throw Error("There is no window to draw into: {0}", SDL_GetError());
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
    }
    ~FrameTimes() { player.EachFrame = nullptr; }

    void Begin() { // the next frame is the first that counts
        times.clear();
        isCounting = true;
    }
    // Prints what was measured. Above 1 when more than 2 of 1,000 frames took over 3.2 ms, or one over 10 ms.
    double Show(const char* name) {
        isCounting = false;
        const auto count = static_cast<double>(times.size());
        const double mean = std::accumulate(times.begin(), times.end(), 0.0) / count;
        const auto slow = std::ranges::count_if(times, [](double time) { return time > Limit; });
        const std::vector<double> order = times;
        std::ranges::sort(times, std::greater());
        std::printf("%-10s %5.0f frames  mean %5.2f  99 %% within %6.2f  longest %6.2f ms  %4d over 3.2 ms\n", name,
                    count, mean * 1e3, times[times.size() / 100] * 1e3, times[0] * 1e3, static_cast<int>(slow));
        for (size_t i = 0; std::getenv("FRAMES") && i < 10; ++i) {
            const auto at = std::ranges::find(order, times[i]) - order.begin();
            std::printf("    frame %5d  %6.2f ms\n", static_cast<int>(at), times[i] * 1e3);
        }
        return std::max(times[times.size() / 500] / Limit, times[0] / 0.01);
    }

private:
    static constexpr double Limit = 0.0032;

    void Draw() {
        renderer.Draw();
        if (isCounting) times.push_back(MainThreadSeconds() - begin);
        next = std::max(next + std::chrono::microseconds(16667), std::chrono::steady_clock::now());
        std::this_thread::sleep_until(next);
        begin = MainThreadSeconds();
    }

    Player& player;
    HiddenWindow window;
    Renderer renderer{*window.Window};
    std::vector<double> times;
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
    for (int i = 0; i < 300; ++i) {
        if (i < 60) map.Zoom(1 + static_cast<float>(i) / 20);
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

} // namespace
