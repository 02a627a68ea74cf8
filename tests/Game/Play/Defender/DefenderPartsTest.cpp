// Tables of the Defender mode, and the boundary of the hero.

#include "Game/Play/Defender/AbilityEffects.h"
#include "Game/Play/Defender/AbilityRoll.h"
#include "Game/Play/Defender/Boundary.h"
#include "Game/Play/Defender/DefenderStatName.h"
#include "Game/Play/Defender/Stages.h"

#include <gtest/gtest.h>

namespace Game {

// Checks rules of the Defender mode on plain records and vectors, without a world: which stage a
// number leads to, how a position is pulled back to an ellipse, and how ability numbers become
// stats, short texts and icon names.
TEST(DefenderStages, AnUnknownStageIsTheLastOne) {
    DefenderRecord mill;
    EXPECT_EQ(DefenderStageUtility::ResolveStage(mill, 1), nullptr);
    // Stage 3 isn't added last, so the highest number has to win and not the latest entry.
    for (int stage : {2, 3, 1}) mill.Stages[std::to_string(stage)].Stage = stage;
    for (auto [asked, played] : {std::pair{2, 2}, {7, 3}, {0, 3}})
        EXPECT_EQ(DefenderStageUtility::ResolveStage(mill, asked)->Stage, played);
    EXPECT_EQ(DefenderStageUtility::GetMaxStage(mill), 3);
}

TEST(DefenderBoundary, TheHeroStaysWithinTheEllipse) {
    struct {
        // The ellipse reaches 6 along x and 4 along the other axis. For (3, 3), 9/36 + 9/16 = 0.81
        // is below 1, so it stays put.
        Vector2 From, To;
    } cases[] = {{{10, 0}, {6, 0}}, {{0, 5}, {0, 4}}, {{3, 3}, {3, 3}}};
    for (auto [from, to] : cases) {
        // Compared before the call, which changes from itself.
        const bool isOutside = from != to;
        EXPECT_EQ(DefenderBoundaryUtility::TryClampToBoundary({}, from, 4), isOutside);
        EXPECT_LT(Distance(from, to), 1e-5f);
    }
}

TEST(DefenderIdeas, TheirNumbersBecomeStats) {
    DefenderAbilityLevelRecord level{.IsMultiple = true, .AtkSpeedBonus = 0.2f};
    AbilityDefenderRecord grease{"Grease", DefenderAbilityTarget::AllWeapon, DefenderAbilityType::Stats};
    using Stats = DefenderStatName::Stats;
    // As Stats, 0.2 becomes the factor 1.2 under a shared name; as Effect it stays 0.2 under the
    // ability's id.
    EXPECT_EQ(DefenderStatName::GetAbilityStats(grease, level), (Stats{{"DefenderAtkSpeedBonus", 1.2f}}));
    grease.Type = DefenderAbilityType::Effect;
    const Stats own = DefenderStatName::GetAbilityStats(grease, level);
    EXPECT_EQ(own.size(), 15u);
    EXPECT_EQ(own[1], (std::pair<Name, float>("GreaseAtkSpeedBonus", 0.2f)));
    EXPECT_EQ(own.back(), (std::pair<Name, float>("GreaseStatMagnitudeMul", 1)));
}

TEST(DefenderIdeas, AreToldInAWord) {
    EXPECT_EQ(BuildLevelDescription({.DamageBonus = 0.125f}), "+12.5%");
    // Chance is told before duration, and a cooldown alone gives no text.
    EXPECT_EQ(BuildLevelDescription({.Chance = 0.06f, .Duration = 3}), "6%");
    EXPECT_EQ(BuildLevelDescription({.Duration = 3.5f, .Cooldown = 9}), "3.5s");
    EXPECT_EQ(BuildLevelDescription({.Cooldown = 9}), "");
    EXPECT_EQ(IconOfLevel("GameIcons/mill_sacks_1", 12), "GameIcons/mill_sacks_12");
    EXPECT_EQ(IconOfLevel("mill", 2), "mill");
}

} // namespace Game
