#include "Support/GameScreens.h"

// What every screen of the game can count on from the first moment.
TEST_F(GameScreensTest, ANewPlayerHasAHeroAndAPurse) {
    EXPECT_TRUE(User().GetSelectedCharacter());
    Own("gold", 100);
    EXPECT_EQ(Owned("gold"), 100);
    Own("gold", 7);
    EXPECT_EQ(Owned("gold"), 7);
}
