#pragma once
// Fixture for the whole game's world: all systems and tables, a new player with his hero, and enemies from the tables.
// No region is loaded; the ground is an infinite plane.
//
//     TEST_F(WorldsTest, APuddleHurts) {
//         Entity hero = AddHero();
//         AddEnemy("Slime", 1, {2, 0, 0});
//         Frames(300);
//         EXPECT_LT(Stat(hero, "Health"), Stat(hero, "MaxHealth"));
//     }
//
// Get<UserDataManager>() returns services of the project and the play scene. An unexpected error in the log fails the
// test; expect one with a Log::Capture.

#include "Engine/Application/Application.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Math.h"
#include "Engine/Entities/World.h"
#include "Engine/Scene/Object.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Kit/Utilities/InjectionUtils.h"

#include <gtest/gtest.h>

struct WorldsTest : testing::Test {
    WorldsTest();
    ~WorldsTest() override;

    template<class T> T& Get() { return scene->Resolve<T>(); }
    Engine::World& World() { return *world; }

    Engine::Entity AddHero(Engine::Vector3 place = {}); // the one a new player has
    Engine::Entity AddEnemy(const std::string& id, int level = 1, Engine::Vector3 place = {});
    float Stat(Engine::Entity unit, Engine::Name name) const; // 0 if it was destroyed
    void Frames(int count, float seconds = 1 / 60.f) {
        while (count-- > 0) application.Frame(seconds);
    }
    static bool IsHeard(std::string_view music); // "BGM/boss_bgm.wav"
    void UnloadScene(); // as before a reload: the world is gone, the scene's services still exist
    // Runs frames until the condition is true, for at most that many seconds of play.
    template<class F> bool Comes(F&& there, float seconds = 10) {
        for (float passed = 0; passed < seconds; passed += 1 / 60.f) {
            if (there()) return true;
            Frames(1);
        }
        return there();
    }

private:
    std::string folder;
    Engine::Application application;
    std::unique_ptr<Engine::Container> scene;
    std::optional<Kit::CurrentContainer> current;
    Engine::World* world = nullptr;
    int errors = Engine::Log::ErrorCount();
};

// The same with cameras and a canvas for screens.
struct SeenWorldsTest : WorldsTest {
    SeenWorldsTest();
    ~SeenWorldsTest() override;

    Engine::Ref<Engine::Object> cameras, canvas;
};
