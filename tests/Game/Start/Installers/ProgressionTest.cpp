// Levels open more room and higher levels, once each, and never take back what a player has.

#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/PlayerLevel/PlayerProgressionManager.h"
#include "Support/Worlds.h"

namespace Game {

TEST_F(WorldsTest, LevelsOpenRoomAndHigherLevels) {
    auto& user = Get<UserDataManager>();
    auto& progression = Get<PlayerProgressionManager>();
    EXPECT_EQ(user.GetTotalItemLevelCap(), 3);
    EXPECT_EQ(user.GetCurrentUnlockBackpackSlotCount(), 0);
    user.SaveBaseHeroLevelCap(40);
    while (user.PlayerLevelValue() < 3) user.ReceiveExp(10);
    EXPECT_TRUE(progression.IsProgressCompleted("Level_3"));
    EXPECT_EQ(user.GetTotalItemLevelCap(), 5);
    EXPECT_EQ(user.GetCurrentUnlockBackpackSlotCount(), 3);
    EXPECT_EQ(user.GetTotalHeroLevelCap(), 40);
    EXPECT_TRUE(user.IsFeatureUnlocked("afk"));
    EXPECT_FALSE(progression.IsProgressCompleted("Level_4"));
}

} // namespace Game
