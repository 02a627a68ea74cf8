// Longest frame while dungeon rooms are loaded behind the screen wipe.

#include "Engine/Scene/EntityScene.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Game/World/GameMode/Components.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Ratio.h"
#include "Session.h"

#include <ctime>

namespace Game {
namespace {

// The longest frame, without drawing, while the dungeons' scene is read and one room replaces another. The time of an
// idle frame is included.
double LongestFrameOfARoom() {
    auto& worlds = Session::Get().Scene->Resolve<WayfarWorldController>();
    // CPU time of this thread: these frames run faster than real time, and would wait for the ground that other threads
    // build.
    auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
    };
    auto measure = [&](auto&& work) {
        const double begin = now();
        work();
        return now() - begin;
    };
    std::vector<double> longest;
    for (int run = 0; run < 11; ++run) {
        worlds.Initialize(GameStates::InGame);
        World& world = *worlds.WorldInstance();
        auto frame = [] { Session::Get().Program.Frame(1 / 60.f); };
        for (int i = 0; i < 10; ++i) frame();
        Entity scene;
        double busy = measure([&] {
            scene = LoadEntityScene(world, SceneId::Of("DungeonHolder"), false);
            frame();
        });
        for (int room = 1; room <= 3; ++room) {
            const Entity section = world.Get<SectionElement>(scene)[room].Section;
            world.Add(section, RequestSection{});
            for (int i = 0; i < 20; ++i) busy = std::max(busy, measure(frame));
            if (!world.Any<With<PortalElementComponent, GameObjectHybridLink>>()) throw Error("No portal can be seen");
            world.Remove<RequestSection>(section);
        }
        longest.push_back(busy);
        worlds.Cleanup();
    }
    std::ranges::nth_element(longest, longest.begin() + 5);
    return longest[5];
}

RATIO("Longest frame while a dungeon's rooms come and go, against 8 ms", 1, [] {
    auto spin = [](double seconds) {
        return [=] {
            for (const auto begin = std::chrono::steady_clock::now();
                 std::chrono::steady_clock::now() - begin < std::chrono::duration<double>(seconds);) {}
        };
    };
    return Ratio{spin(LongestFrameOfARoom()), spin(0.008)};
});

} // namespace
} // namespace Game
