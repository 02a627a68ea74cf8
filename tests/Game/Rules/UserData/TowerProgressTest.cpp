// Tower progress: saved per tower, reset in each cycle.

#include "Game/Rules/UserData/TowerProgress.h"

#include <gtest/gtest.h>

namespace Game {

TEST(TowerProgress, ClimbsFloorByFloorUntilANewCycleBegins) {
    TowerUserDataService progress;
    progress.Data = std::make_shared<TowerUserData>();
    EXPECT_EQ(progress.GetCurrentFloor("Windy"), 1);
    // Floor 20 can still be advanced: the result, 21, stands for a finished tower. Towers are
    // counted apart, so Leaning stays at the starting floor 1.
    progress.SetCurrentFloor("Windy", 20);
    progress.AdvanceFloor("Windy");
    EXPECT_EQ(progress.GetCurrentFloor("Windy"), 21) << "all are done";
    EXPECT_EQ(progress.GetCurrentFloor("Leaning"), 1);
    progress.SetCurrentFloor("", 5);
    EXPECT_EQ(progress.GetCurrentFloor(""), 1);

    EXPECT_FALSE(progress.TryResetForNewCycle("Windy", ""));
    EXPECT_EQ(progress.GetCurrentFloor("Windy"), 21);
    // A new cycle puts the tower back to floor 1, and advancing gives 2. Naming the same cycle
    // again must leave that 2 alone.
    EXPECT_TRUE(progress.TryResetForNewCycle("Windy", "spring"));
    progress.AdvanceFloor("Windy");
    EXPECT_FALSE(progress.TryResetForNewCycle("Windy", "spring"));
    EXPECT_EQ(progress.GetCurrentFloor("Windy"), 2);
}

} // namespace Game
