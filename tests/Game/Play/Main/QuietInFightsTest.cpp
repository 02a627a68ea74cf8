// Controls are dimmed while enemies are near.

#include "Game/Play/Main/QuietInFights.h"
#include "Engine/UI/Groups.h"
#include "Game/World/CommonSystems/Components.h"
#include "Support/Worlds.h"

namespace Game {

using QuietInFightsTest = WorldsTest;

// The group sits on a child of the object that carries QuietInFights, so the dimming has to reach
// down the hierarchy. Alpha must return to exactly 1 once the wolf is gone, not just rise again.
TEST_F(QuietInFightsTest, WhatHasNothingToDoWithItStepsBack) {
    AddHero();
    Object &edge = Object::Create("edge"), &shop = Object::Create("shop", &edge);
    edge.Add<QuietInFights>();
    auto& group = shop.Add<CanvasGroup>();
    Frames(10);
    EXPECT_EQ(group.Alpha, 1);
    const Entity wolf = AddEnemy("Wolf", 1, {2, 0, 0});
    EXPECT_TRUE(Comes([&] { return group.Alpha < 0.5f; }, 5));
    World().Destroy(wolf);
    EXPECT_TRUE(Comes([&] { return group.Alpha == 1; }, 5));
    edge.Destroy();
}

} // namespace Game
