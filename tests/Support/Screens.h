#pragma once
// Fixture for screen tests: the game's assets, frames without a window, and a temporary save. A test installs the
// module it tests, opens a screen, presses buttons and reads texts:
//
//     TEST_F(ScreensTest, TheNoticeCloses) {
//         Open<NoticePopupPresenter>(NoticePopupModel{"The bridge is broken."});    // needs no module
//         EXPECT_EQ(TextOf("txtMss"), "The bridge is broken.");
//         Press("btnOk");
//         Frames(30);
//         EXPECT_FALSE(IsShown("NoticePopupView"));
//     }
//
// Tables, saves, localisation, screens and scenes are installed. An unexpected error in the log fails the test; expect
// one with a Log::Capture.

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

    // Starts the container and loads the player's data. Open() does it, too.
    void Start();

    // Returns when the opening animation has finished.
    template<class P, class... Model> std::shared_ptr<P> Open(Model&&... model) {
        Start();
        return Finish(screens->OpenScreen<P>(std::forward<Model>(model)...));
    }

    void Frame(float seconds = 0.02f) { application.Frame(seconds); }
    void Frames(int count) {
        while (count-- > 0) Frame();
    }
    // Runs frames until the task is finished, and returns its result.
    template<class T> T Finish(Engine::Task<T> task) {
        for (int i = 0; i < 500 && !task.IsDone(); ++i) Frame();
        return task.Result();
    }

    std::string folder; // temporary profile folder
    Engine::Application application;
    Engine::Container& project;
    Kit::ScreenManager* screens;
    Kit::SceneDirector* director;

private:
    int errors = Engine::Log::ErrorCount();
};
