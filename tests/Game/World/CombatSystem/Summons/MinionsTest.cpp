/*
 * Checks the life of called children in one long story: they appear after a delay, a call is held
 * back while there are enough of them, and they vanish on request or with their mother, along with
 * calls still pending.
 */
#include "Foundation/REDIzar/AbilityMainFlow/Components.h"
#include "Game/World/CombatSystem/Summons/Summons.h"
#include "Game/World/CommonSystems/Components.h"
#include "Support/Worlds.h"

namespace Game {

TEST_F(WorldsTest, ChildrenComeWhenCalledAndGoWithTheirMother) {
    AddHero({60, 0, 0});
    const Entity mother = AddEnemy("Slime", 1, {0, 0, 0});
    Frames(3);
    auto children = [&] { return World().CountOf<With<MinionTag>>(); };
    auto call = [&](float delay) {
        return World().Create(LocalTransform{{3, 0, 0}}, WorldTransform{}, CasterComponent{mother},
                              SpawnMinionMonster{"Wolf", 2, 2, 3, true, delay, 0});
    };
    // 0.7 seconds are 42 frames: nobody after 30, two after 50.
    call(0.7f);
    Frames(30);
    EXPECT_EQ(children(), 0) << "a mark tells that they will come";
    Frames(20);
    EXPECT_EQ(children(), 2);
    call(0);
    Frames(2);
    EXPECT_EQ(children(), 4);
    // With two children a call is still served, with four it is held back. It keeps its component,
    // so it must be destroyed or it might be served later.
    const Entity third = call(0);
    Frames(2);
    EXPECT_EQ(children(), 4) << "there are enough of them";
    EXPECT_TRUE(World().Has<SpawnMinionMonster>(third));
    World().Destroy(third);
    const Entity end = World().Create(DestroyAllMinion{});
    EXPECT_TRUE(Comes([&] { return children() == 0; })) << "somebody sends them all away";
    World().Destroy(end);
    call(0);
    Frames(2);
    EXPECT_EQ(children(), 2);
    // Destroyed before a frame has run, so nobody comes of it.
    World().Destroy(call(0));
    call(0.7f); // the third one is pending
    Frames(2);
    World().Destroy(mother);
    // Longer than the 42 frames of the pending call, which must die with the mother.
    Frames(60);
    EXPECT_EQ(children(), 0);
}

} // namespace Game
