#pragma once
// Screens as a player has them, without a window: the game's own assets, its frames, a save that is forgotten. A test
// installs the module it is about, opens, presses and reads:
//
//     TEST_F(ScreensTest, TheShopSellsSwords) {
//         InstallShop(project);
//         Open<ShopPresenter>(ShopModel{"Swords"});
//         Press("btnBuy");
//         EXPECT_EQ(TextOf("txtGold"), "120");
//     }
//
// The kit is there: tables, saved data, texts, screens and scenes. An error in the log that nobody expects (by a
// Log::Capture) fails the test.

#include "Engine/Application/Application.h"
#include "Engine/Base/Log.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Testing.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/SceneDirector.h"
#include "Kit/UIModule/ScreenManager.h"

#include <gtest/gtest.h>

using namespace Engine::Testing;

struct ScreensTest : testing::Test {
    ScreensTest();
    ~ScreensTest() override;

    // Brings up everything that is installed, and the player's data. Open does it too.
    void Start();

    // Done when its opening animation is.
    template<class P, class... Model> std::shared_ptr<P> Open(Model&&... model) {
        Start();
        return Finish(screens->OpenScreen<P>(std::forward<Model>(model)...));
    }

    void Frame(float seconds = 0.02f) { application.Frame(seconds); }
    void Frames(int count) {
        while (count-- > 0) Frame();
    }
    // Runs frames until it is done, and gives its result.
    template<class T> T Finish(Engine::Task<T> task) {
        for (int i = 0; i < 500 && !task.IsDone(); ++i) Frame();
        return task.Result();
    }

    std::string folder; // the player's own, empty
    Engine::Application application;
    Engine::Container& project;
    Kit::ScreenManager* screens;
    Kit::SceneDirector* director;

private:
    int errors = Engine::Log::ErrorCount();
};
