/*
 * Runs the whole application inside a test, without a window. StartGame must come first, as it
 * creates the application that the other helpers advance; after that, time passes only when Frame
 * is called, which Comes does until a control appears. A second StartGame keeps the folder, so
 * progress survives it, while each new fixture begins with an empty one.
 */
#pragma once
// The game from its first frame on, with or without story and tutorials, in a folder of its own. It can be restarted;
// errors fail the test.

#include "Engine/Application/Application.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/UI/Testing.h"
#include "Game/Start/Installers/GameProjectInstaller.h"
#include "Game/Start/Installers/GameSceneDirector.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

struct StartedGame : testing::Test {
    StartedGame() { std::filesystem::remove_all(folder); }
    ~StartedGame() override {
        // The game goes first, so that it no longer uses the folder when that is deleted, and
        // errors logged while it closes are still counted.
        game.reset();
        Engine::Clock::Reset();
        std::filesystem::remove_all(folder);
        EXPECT_EQ(Engine::Log::ErrorCount(), errors);
    }

    void StartGame(bool isShownTheWay = true) {
        // Preferences are written out before the old game is destroyed, so the next one can find
        // them.
        if (game) Engine::Preferences::Shared().Flush();
        game.reset();
        Engine::Options options;
        options.Headless = true;
        options.Data = folder;
        game = std::make_unique<Engine::Application>(options);
        // The switch is set once the application has its folder, but before the game's services
        // are installed and started.
        Engine::Preferences::Shared().Set("EnableFTUE", isShownTheWay ? 1 : 0);
        Game::InstallGame(game->Services());
        game->Services().Start();
        Engine::SceneManager::Load(Game::GameSceneDirector::LoadingScene).Forget();
    }
    // Skips all parts of the story.
    void SkipStory() {
        for (int i = 0; i < 3; ++i) {
            ASSERT_TRUE(Comes("skipAllBtn"));
            Engine::Testing::Press("skipAllBtn");
        }
        ASSERT_TRUE(Comes("MainScreenView"));
    }
    bool Comes(std::string_view control, float seconds = 20) {
        // A frame runs before each look, so 20 seconds are about 1200 looks. A time of zero runs
        // no frame and gives false.
        for (; seconds > 0; seconds -= 1 / 60.f) {
            game->Frame(1 / 60.f);
            if (Sees(control)) return true;
        }
        return false;
    }
    static bool Sees(std::string_view control) {
        try {
            return Engine::Testing::IsShown(control);
        } catch (const Engine::Error&) { return false; }
    }

    const std::string folder = testing::TempDir() + "started-" + std::to_string(::getpid());
    std::unique_ptr<Engine::Application> game;
    // The count at the start is kept, so errors of earlier tests in the same process are not
    // blamed on this one.
    const int errors = Engine::Log::ErrorCount();
};
