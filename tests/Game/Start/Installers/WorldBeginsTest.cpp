// The loading animation continues while the world is created.

#include "Engine/Application/Application.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/UI/Testing.h"
#include "Game/Start/Installers/GameProjectInstaller.h"
#include "Game/Start/Installers/GameSceneDirector.h"

#include <ctime>
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace {

// CPU time of this thread.
double Milliseconds() {
    timespec time{};
    ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}
bool IsThere(std::string_view control) {
    try {
        return Engine::Testing::IsShown(control);
    } catch (const Engine::Error&) { return false; }
}

TEST(WorldBegins, NoFrameDoesMostOfIt) {
    Engine::Options options;
    options.Headless = true;
    options.Data = testing::TempDir() + "world-begins-" + std::to_string(::getpid());
    {
        Engine::Application game(options);
        Engine::Preferences::Shared().Set("EnableFTUE", 0); // no story
        Game::InstallGame(game.Services());
        game.Services().Start();
        Engine::SceneManager::Load(Game::GameSceneDirector::LoadingScene).Forget();
        for (int i = 0; i < 1000 && !IsThere("WayfarLoadingScreenView"); ++i) game.Frame(1 / 60.f);
        ASSERT_TRUE(IsThere("WayfarLoadingScreenView"));
        double all = 0, longest = 0;
        for (int i = 0; i < 1000 && !IsThere("MainScreenView"); ++i) {
            const double begin = Milliseconds();
            game.Frame(1 / 60.f);
            const double spent = Milliseconds() - begin;
            all += spent;
            longest = std::max(longest, spent);
            if (std::getenv("FRAMES") && spent > 5) std::fprintf(stderr, "frame %d  %.1f ms\n", i, spent);
        }
        ASSERT_TRUE(IsThere("MainScreenView"));
        EXPECT_LT(longest, all / 2);
        if (std::getenv("FRAMES")) std::fprintf(stderr, "longest %.1f ms of %.1f\n", longest, all);
    }
    std::filesystem::remove_all(options.Data);
}

} // namespace
