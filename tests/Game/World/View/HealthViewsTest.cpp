// Wounds are seen on who stands still, and the hero's are told.

#include "Game/World/View/HealthViews.h"

#include "Foundation/EntityCore/ViewLink.h"
#include "Support/Worlds.h"

namespace Game {

TEST_F(WorldsTest, TheTrainingDummySwaysUnderABlow) {
    const Entity hero = AddHero({30, 0, 0}), dummy = AddEnemy("TrainingDummy");
    ASSERT_TRUE(Comes([&] { return FindView<VisualController>(World(), dummy); }));
    float told = -1;
    const Subscription ear =
        Get<SignalBus>().Subscribe<CharacterHealthChangedSignal>([&](const auto& now) { told = now.NewHealth; });
    auto plays = [&](std::string_view what) {
        return FindView<VisualController>(World(), dummy)->skeletonAnimation->Animation().Current(0)->Name == what;
    };
    EXPECT_TRUE(plays("Idle"));
    for (Entity unit : {dummy, hero}) World().Edit<StatHashMap>(unit).SetStatValue(StatName::Health, 50);
    EXPECT_TRUE(Comes([&] { return plays("Hit"); }, 0.2f));
    EXPECT_EQ(told, 50);
    EXPECT_TRUE(Comes([&] { return plays("Idle"); }, 2));
}

} // namespace Game
