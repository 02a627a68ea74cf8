// Steady frames of a battle allocate no memory.

#include "Allocations.h"
#include "Engine/Data/Files.h"
#include "Support/Battles.h"

using SteadyFrame = BattlesTest;

TEST_F(SteadyFrame, OfTwentyCastersTakesNoMemory) {
    ReadAbilities(Engine::ReadFile("tests/Foundation/REDIzar/Abilities.csv"));
    std::vector<Engine::Entity> casters;
    for (int i = 0; i < 20; ++i) casters.push_back(AddUnit(1, {}, {"Combo"}, {{"Armor", 0}}));
    // These frames come first so that pools and buffers reach their full size before the count is
    // taken.
    Frames(2000, 1 / 60.0f);
    float before = Stat(casters[0], "Armor");
    [[maybe_unused]] size_t taken = allocations;
    Frames(300, 1 / 60.0f);
#ifndef __SANITIZE_ADDRESS__ // pools are disabled under AddressSanitizer
    EXPECT_EQ(allocations, taken);
#endif
    // Five seconds at that rate are 15 blows; without this check an idle battle would pass.
    EXPECT_GE(Stat(casters[0], "Armor"), before + 12) << "three blows a second";
}
