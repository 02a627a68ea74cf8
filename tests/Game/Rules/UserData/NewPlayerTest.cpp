#include "Support/GameScreens.h"

// Data that every screen relies on from the first frame.
TEST_F(GameScreensTest, ANewPlayerHasAHeroAndAPurse) {
    EXPECT_TRUE(User().GetSelectedCharacter());
    Own("gold", 100);
    EXPECT_EQ(Owned("gold"), 100);
    Own("gold", 7);
    EXPECT_EQ(Owned("gold"), 7);
}
