/*
 * Experience handed to the user data reaches the world at once: the hero's text component shows
 * the amount, and a switched-off enemy modifier comes on after a large enough gain.
 */
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

struct GrowthTest : WorldsTest {};

TEST_F(GrowthTest, TheWorldSeesThatHeHasLearned) {
    const Entity hero = AddHero(), wolf = World().Create(EnemyTag{"Wolf"});
    World().AddSwitched(wolf, ApplyEnemyPowerModifier{}, false);
    auto& user = Get<UserDataManager>();
    user.ReceiveExp(3);
    EXPECT_TRUE(World().IsOn<ShowExpTextComponent>(hero));
    EXPECT_EQ(World().Get<ShowExpTextComponent>(hero).ExpAmount, 3);
    EXPECT_FALSE(World().IsOn<ApplyEnemyPowerModifier>(wolf));
    user.ReceiveExp(ToInt(user.ConvertPercentToExpValue(1)));
    // No frame runs after ReceiveExp, so the switch must happen inside that call.
    EXPECT_TRUE(World().IsOn<ApplyEnemyPowerModifier>(wolf));
}

} // namespace
} // namespace Game
