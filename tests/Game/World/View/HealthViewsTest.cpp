// Hit animation, and the signal for the hero's health.

#include "Game/World/View/HealthViews.h"

#include "Engine/Entities/Transform.h"
#include "Engine/UI/Image.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/ViewSystems/HealthBar.h"
#include "Game/World/View/FleesFromHero.h"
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

TEST_F(WorldsTest, TheBarOfAHeroWhoMayFallBeats) {
    const Entity hero = AddHero();
    ASSERT_TRUE(Comes([&] { return FindView<VisualController>(World(), hero); }));
    const Image& bar = *FindView<VisualController>(World(), hero)->healthBarView->uiHpBarView->hpBar;
    const Color healthy = bar.Color;
    const float most = Stat(hero, StatName::MaxHealth);
    const std::pair<float, bool> shares[] = {{0.22f, false}, {0.19f, true}, {0.24f, true}, {0.26f, false}};
    for (auto [share, isFaint] : shares) {
        World().Edit<StatHashMap>(hero).SetStatValue(StatName::Health, most * share);
        Frames(20);
        EXPECT_EQ(bar.Color != healthy, isFaint) << share;
    }
}

// A butterfly flees from the hero and returns later.
TEST_F(WorldsTest, SmallLifeFlees) {
    const Entity hero = AddHero({10, 0, 0});
    Object& land = Object::Create("land");
    Object& wings = Object::Create("wings");
    wings.SetParent(&land, Keep::Local);
    wings.Add<FleesFromHero>();
    auto height = [&](float x, float seconds) {
        World().Edit<LocalTransform>(hero).Position = {x, 0, 0};
        Frames(static_cast<int>(seconds * 60));
        return wings.Position().y;
    };
    EXPECT_EQ(height(3, 1), 0);
    EXPECT_EQ(height(2, 1), 4);
    EXPECT_EQ(height(2, 13), 4) << "he is still there";
    EXPECT_EQ(height(9, 1), 0);
    land.Destroy();
}

} // namespace Game
