// What the mill's tables, looks and limits are made of.

#include "Game/Play/Defender/AbilityEffects.h"
#include "Game/Play/Defender/AbilityRoll.h"
#include "Game/Play/Defender/Boundary.h"
#include "Game/Play/Defender/DefenderStatName.h"
#include "Game/Play/Defender/DefendObjectViews.h"
#include "Game/Play/Defender/Stages.h"

#include <gtest/gtest.h>

namespace Game {

TEST(DefenderStages, AnUnknownStageIsTheLastOne) {
    DefenderRecord mill;
    EXPECT_EQ(DefenderStageUtility::ResolveStage(mill, 1), nullptr);
    for (int stage : {2, 3, 1}) mill.Stages[std::to_string(stage)].Stage = stage;
    for (auto [asked, played] : {std::pair{2, 2}, {7, 3}, {0, 3}})
        EXPECT_EQ(DefenderStageUtility::ResolveStage(mill, asked)->Stage, played);
    EXPECT_EQ(DefenderStageUtility::GetMaxStage(mill), 3);
}

TEST(DefenderBoundary, TheHeroStaysWithinTheEllipse) {
    struct {
        Vector2 From, To;
    } cases[] = {{{10, 0}, {6, 0}}, {{0, 5}, {0, 4}}, {{3, 3}, {3, 3}}};
    for (auto [from, to] : cases) {
        const bool isOutside = from != to;
        EXPECT_EQ(DefenderBoundaryUtility::TryClampToBoundary({}, from, 4), isOutside);
        EXPECT_LT(Distance(from, to), 1e-5f);
    }
}

TEST(DefenderIdeas, TheirNumbersBecomeStats) {
    DefenderAbilityLevelRecord level{.IsMultiple = true, .AtkSpeedBonus = 0.2f};
    AbilityDefenderRecord grease{"Grease", DefenderAbilityTarget::AllWeapon, DefenderAbilityType::Stats};
    using Stats = DefenderStatName::Stats;
    EXPECT_EQ(DefenderStatName::GetAbilityStats(grease, level), (Stats{{"DefenderAtkSpeedBonus", 1.2f}}));
    grease.Type = DefenderAbilityType::Effect;
    const Stats own = DefenderStatName::GetAbilityStats(grease, level);
    EXPECT_EQ(own.size(), 15u);
    EXPECT_EQ(own[1], (std::pair<Name, float>("GreaseAtkSpeedBonus", 0.2f)));
    EXPECT_EQ(own.back(), (std::pair<Name, float>("GreaseStatMagnitudeMul", 1)));
}

TEST(DefenderIdeas, AreToldInAWord) {
    EXPECT_EQ(BuildLevelDescription({.DamageBonus = 0.125f}), "+12.5%");
    EXPECT_EQ(BuildLevelDescription({.Chance = 0.06f, .Duration = 3}), "6%");
    EXPECT_EQ(BuildLevelDescription({.Duration = 3.5f, .Cooldown = 9}), "3.5s");
    EXPECT_EQ(BuildLevelDescription({.Cooldown = 9}), "");
    EXPECT_EQ(IconOfLevel("GameIcons/mill_sacks_1", 12), "GameIcons/mill_sacks_12");
    EXPECT_EQ(IconOfLevel("mill", 2), "mill");
}

// Its looks change at a quarter, a half, three quarters; the last one is for the very end.
TEST(DefendObjectViews, TheMillLosesItsColours) {
    Object& object = Object::Create("Mill");
    auto& looks = object.Add<DefendObjectSpineExecutor>();
    looks.skeletonAnimation = object.Add<SkeletonView>();
    looks.skeletonAnimation->Address = "DefendMill";
    auto stat = [](Name name, float value) { return StatDataElement(name, value); };
    looks.InitStatView(stat(StatName::MaxHealth, 200));
    looks.InitStatView(stat(StatName::Health, 200));
    const SkeletonAnimation& figure = looks.skeletonAnimation->Animation();
    EXPECT_EQ(figure.Current(0)->Name, "100_idle");
    looks.UpdateStatView(stat(StatName::Health, 180), -20);
    looks.UpdateStatView(stat(StatName::Health, 170), -10);
    EXPECT_EQ(figure.Current(1)->Name, "100_damaged");
    struct {
        float Health;
        const char* Look;
    } cases[] = {{150, "75"}, {52, "50"}, {50, "25"}, {12, "25"}, {10, "0"}};
    for (auto [health, look] : cases) {
        looks.UpdateStatView(stat(StatName::Health, health), -1);
        figure.Current(0);
        for (int i = 0; i < 200; ++i) looks.skeletonAnimation->Animation().Update(0.1f);
        EXPECT_EQ(figure.Current(0)->Name, std::string(look) + "_idle") << health;
    }
    object.DestroyNow();
}

} // namespace Game
