#pragma once
// A fight without anything to look at: a world with all that the game's worlds can do, units, and what becomes of them.
//
//     TEST_F(BattlesTest, TheNearestEnemyIsHit) {
//         ReadAbilities(Engine::ReadFile("tests/Foundation/REDIzar/Abilities.csv"));
//         AddUnit(1, {}, {"Shot"});
//         Entity wolf = AddUnit(2, {6, 0, 0});
//         Frames(30);
//         EXPECT_LT(Stat(wolf, "Health"), 100);
//     }
//
// The same battle goes the same way every time. A test with systems of its own adds them to `systems` and begins anew.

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

    void Begin();                             // a new world, in the state "InBattle"
    void ReadAbilities(std::string_view csv); // a mistake in it fails the test

    // A body of half a metre, with 100 health unless its stats say more. Its abilities are there after three frames.
    Engine::Entity AddUnit(int team, Engine::Vector3 place = {}, std::initializer_list<Engine::Name> abilities = {},
                           std::initializer_list<std::pair<Engine::Name, float>> stats = {});
    float Stat(Engine::Entity unit, Engine::Name name) const; // 0 when it has gone
    void Frames(int count, float seconds = 0.05f) {
        while (count-- > 0) world->Update(seconds);
    }

    Foundation::AbilityBlueprint abilities;
    Engine::Container services;
    Engine::SystemList& systems;
    std::unique_ptr<Engine::World> world;
};
