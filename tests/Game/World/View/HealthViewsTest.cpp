// Hit animation, and the signal for the hero's health.

#include "Game/World/View/HealthViews.h"

#include "Engine/Entities/Transform.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/Image.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/ViewSystems/HealthBar.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/FleesFromHero.h"
#include "Support/Worlds.h"

namespace Game {

// Changes health or positions in a running world and checks what the views make of it: hit
// animations, the colour and visibility of health bars, layers of a damaged object, a translucent
// boss and a butterfly that flies up. Views appear some time after their entities, so tests that
// need one wait until FindView returns it. Changes are written to the entity's components, and the
// view is read some frames later.
TEST_F(WorldsTest, TheTrainingDummySwaysUnderABlow) {
    const Entity hero = AddHero({30, 0, 0}), dummy = AddEnemy("TrainingDummy");
    ASSERT_TRUE(Comes([&] { return FindView<VisualController>(World(), dummy); }));
    // No health in this test is negative, so -1 would show that the signal never came.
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
    // The bar changes at different shares on the way down and up, so the order matters. Falling to
    // 0.22 leaves it healthy and 0.19 makes it faint; rising to 0.24 keeps it faint, and only 0.26
    // brings the healthy colour back.
    const std::pair<float, bool> shares[] = {{0.22f, false}, {0.19f, true}, {0.24f, true}, {0.26f, false}};
    for (auto [share, isFaint] : shares) {
        World().Edit<StatHashMap>(hero).SetStatValue(StatName::Health, most * share);
        Frames(20);
        EXPECT_EQ(bar.Color != healthy, isFaint) << share;
    }
}

TEST_F(WorldsTest, TheTrainingDummysBarHidesWhenItHasRecovered) {
    const Entity dummy = AddEnemy("TrainingDummy");
    ASSERT_TRUE(Comes([&] { return FindView<VisualController>(World(), dummy); }));
    const Object& bar = FindView<VisualController>(World(), dummy)->healthBarView->uiHpBarView->Owner();
    const float most = Stat(dummy, StatName::MaxHealth);
    // Full health comes first and last, so the bar must be hidden both before any damage and after
    // recovery.
    for (auto [health, isShown] : {std::pair(most, false), {most - 9, true}, {most, false}}) {
        World().Edit<StatHashMap>(dummy).SetStatValue(StatName::Health, health);
        Frames(3);
        EXPECT_EQ(bar.IsSetActive(), isShown) << health;
    }
}

TEST_F(WorldsTest, LayersShowTheDamage) {
    auto model = Template::Parse("Cart  LayeredItem\n"
                                 "    whole  LayerObjectSetting statPercentValue=0.7\n"
                                 "    torn  LayerObjectSetting statPercentValue=0.35\n"
                                 "    broken  LayerObjectSetting\n",
                                 "Cart");
    Object& cart = model->Instantiate();
    auto& layers = *cart.Get<LayeredItem>();
    layers.InitStatView({StatName::MaxHealth, 200});
    // With a maximum of 200 the limits are 0.7 * 200 = 140 and 0.35 * 200 = 70. The limit itself
    // still belongs to the better layer: 140 is whole, 139 torn, 69 broken. The last layer holds
    // down to 0, and below that none is shown.
    for (auto [health, expected] :
         {std::pair(200.f, "whole"), {140, "whole"}, {139, "torn"}, {69, "broken"}, {0, "broken"}, {-10, ""}}) {
        layers.UpdateStatView({StatName::Health, health}, 0);
        std::string shown;
        // The names of all active layers are joined, so two layers shown at once fail the
        // comparison as well.
        for (const Object* layer : cart.Children()) shown += layer->IsSetActive() ? layer->Name : "";
        EXPECT_EQ(shown, expected) << health;
    }
    cart.Destroy();
}

TEST_F(WorldsTest, ABossWhoCoversTheHeroIsTranslucent) {
    const Entity hero = AddHero({0, 0, 2}), boss = AddEnemy("HarbourMaster");
    World().Switch<EnemyAggroComponent>(boss, false);
    ASSERT_TRUE(Comes([&] { return FindView<VisualController>(World(), boss); }));
    // The first two places differ only in the sign of z, so the side on which the hero stands
    // decides, not just how near he is.
    for (auto [z, isCovered] : {std::pair(1.5f, true), {-1.5f, false}, {8, false}}) {
        World().Edit<LocalTransform>(hero).Position = {0.3f, 0, z};
        Frames(30);
        EXPECT_EQ(FindView<VisualController>(World(), boss)->skeletonAnimation->Tint.a < 0.5f, isCovered) << z;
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
    // The wings are at the origin, so x is the hero's distance: at 3 they stay down, at 2 they
    // rise to 4. They stay up for as long as he is there, and come down within a second once he is
    // 9 away.
    EXPECT_EQ(height(3, 1), 0);
    EXPECT_EQ(height(2, 1), 4);
    EXPECT_EQ(height(2, 13), 4) << "he is still there";
    EXPECT_EQ(height(9, 1), 0);
    land.Destroy();
}

} // namespace Game
