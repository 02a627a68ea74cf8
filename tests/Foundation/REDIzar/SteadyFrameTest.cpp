// Abilities that come and go all the time live in memory that is there already.

#include "Allocations.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/Abilities.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"

#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

using namespace Foundation;

TEST(SteadyFrame, OfTwentyCastersTakesNoMemory) {
    std::ifstream file("tests/Foundation/REDIzar/Abilities.csv");
    std::stringstream text;
    text << file.rdbuf();
    AbilityBlueprint abilities;
    ASSERT_EQ(abilities.DeserializeFromCsv(text.str()), std::vector<std::string>());
    Container services;
    services.Bind<AbilityBlueprint>().FromInstance(abilities);
    SystemList systems;
    RegisterGameState(systems);
    RegisterAbilityKit(systems);
    World world("Test", systems, &services);
    CreateGameState(world, "InBattle");
    std::vector<Entity> casters;
    for (int i = 0; i < 20; ++i) {
        casters.push_back(world.Create(LocalTransform{}, WorldTransform{}, TeamOwnerId{1}, StatHashMap{{"Armor", 0}}));
        world.Ensure<RequestAddOrUpgradeAbility>(casters.back()).emplace_back("Combo", 1);
    }
    auto frames = [&](int count) {
        for (int i = 0; i < count; ++i) world.Update(1 / 60.0f);
    };
    frames(2000);
    float before = world.Get<StatHashMap>(casters[0]).Current("Armor");
    [[maybe_unused]] size_t taken = allocations;
    frames(300);
#ifndef __SANITIZE_ADDRESS__ // it must see every block come and go: then nothing is used again
    EXPECT_EQ(allocations, taken);
#endif
    EXPECT_GE(world.Get<StatHashMap>(casters[0]).Current("Armor"), before + 12) << "three blows a second";
}
