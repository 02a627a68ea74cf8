#pragma once
// Fixture for battles without views: an ECS world with all game systems, and units with abilities and stats.
//
//     TEST_F(BattlesTest, TheNearestEnemyIsHit) {
//         ReadAbilities(Engine::ReadFile("tests/Foundation/REDIzar/Abilities.csv"));
//         AddUnit(1, {}, {"Shot"});
//         Entity wolf = AddUnit(2, {6, 0, 0});
//         Frames(30);
//         EXPECT_LT(Stat(wolf, "Health"), 100);
//     }
//
// Battles are reproducible. A test with systems of its own adds them to `systems` and calls Begin() again.

#include "Engine/Data/Files.h"
#include "Engine/Entities/System.h"
#include "Engine/Entities/World.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"

#include <gtest/gtest.h>

struct BattlesTest : testing::Test {
    BattlesTest();

    void Begin();                             // creates a new world, in the game state "InBattle"
    void ReadAbilities(std::string_view csv); // an error in the table fails the test

    // A unit of radius 0.5 m with 100 health, unless its stats say otherwise. Abilities are granted within three
    // frames.
    Engine::Entity AddUnit(int team, Engine::Vector3 place = {}, std::initializer_list<Engine::Name> abilities = {},
                           std::initializer_list<std::pair<Engine::Name, float>> stats = {});
    float Stat(Engine::Entity unit, Engine::Name name) const; // 0 if it was destroyed
    void Frames(int count, float seconds = 0.05f) {
        while (count-- > 0) world->Update(seconds);
    }

    Foundation::AbilityBlueprint abilities;
    Engine::Container services;
    Engine::SystemList& systems;
    std::unique_ptr<Engine::World> world;
};
