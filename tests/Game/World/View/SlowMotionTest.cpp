// The time scale is 1 again when the last SlowMotion has ended.

#include "Game/World/View/SlowMotion.h"

#include <gtest/gtest.h>

namespace Game {

TEST(SlowMotionTest, TheSlowestCountsUntilAllHaveEnded) {
    {
        Loop loop;
        SlowMoment(0.3f, 0.4f).Forget();
        {
            const SlowMotion slower(0.1f);
            EXPECT_EQ(Clock::TimeScale(), 0.1f);
        }
        EXPECT_EQ(Clock::TimeScale(), 0.3f);
        loop.Update(0.15f, 0.5f);
        EXPECT_EQ(Clock::TimeScale(), 1);
        SlowMoment(0.3f, 0.4f).Forget();
    }
    EXPECT_EQ(Clock::TimeScale(), 1) << "the game has ended meanwhile";
}

} // namespace Game
