/*
 * Checks that an effect created on a unit starts at the unit's place, moves along with it, and is
 * removed after a while without a call to do so.
 */
#include "Game/Rules/Services/SpawnVfx.h"

#include "Support/Battles.h"

namespace Game {

TEST_F(BattlesTest, EffectsFollowTheirTargetAndGoByThemselves) {
    Begin();
    Entity hero = AddUnit(1, {3, 0, 0});
    Entity light = CreateVfx(*world, "Fx_LevelUp", hero, 0.5f, 2);
    EXPECT_EQ(world->Get<LocalTransform>(light).Position, Vector3(3, 0, 0));
    // Moving the hero after the spawn tells following apart from a position copied once.
    world->Edit<LocalTransform>(hero).Position = {5, 0, 0};
    Frames(10);
    ASSERT_TRUE(world->Exists(light));
    EXPECT_NEAR(world->Get<LocalTransform>(light).Position.x, 5, 0.01f);
    EXPECT_EQ(world->Get<LocalTransform>(light).Scale, 2);
    Frames(40);
    EXPECT_FALSE(world->Exists(light));
}

} // namespace Game
