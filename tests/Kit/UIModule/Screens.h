#pragma once
// The game's screens as a player has them, without a window: a scene with its roots, the screen manager, and frames in
// the application's order.

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/Testing.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/SceneDirector.h"
#include "Kit/UIModule/ScreenFlow.h"
#include "Kit/UIModule/ScreenManager.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace Kit {

struct ScreensTest : testing::Test {
    ScreensTest();
    ~ScreensTest() override;

    void Frame(float seconds = 0.02f);
    void Frames(int count) {
        while (count-- > 0) Frame();
    }
    // Runs frames until it is done, and gives its result.
    template<class T> T Finish(Task<T> task) {
        for (int i = 0; i < 500 && !task.IsDone(); ++i) Frame();
        return task.Result();
    }

    std::string folder = testing::TempDir() + "assets-of-screens-" + std::to_string(::getpid()),
                before = Assets::Folder();
    Loop loop;
    Container project;
    ScreenManager* screens;
    SceneDirector* director;
};

} // namespace Kit
