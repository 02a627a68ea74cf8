// Formatting of stat values.

#include "Game/Rules/Services/FormatStatService.h"

#include <gtest/gtest.h>

namespace Game {

// A share is multiplied by 100 only when the symbol is asked for too: 0.125 gives "12.5%", while
// 0.5 without the symbol stays "0.5". 2.125 is exact in binary, and its tie does not go up.
TEST(FormatStat, SharesBecomePercent) {
    struct {
        float Value;
        bool IsPercentage, WithSymbol;
        std::string_view Text;
    } cases[] = {{0.125f, true, true, "12.5%"},
                 {0.5f, true, false, "0.5"},
                 {2.125f, false, false, "2.12"},
                 {3, false, true, "3"}};
    for (auto& one : cases)
        EXPECT_EQ(FormatStatService::NormalizationString(one.Value, one.IsPercentage, one.WithSymbol), one.Text);
    EXPECT_TRUE(FormatStatService::CharacterStatIsPercentage("Armor"));
    EXPECT_FALSE(FormatStatService::CharacterStatIsPercentage("Health"));
    // The same stat name is judged per table.
    EXPECT_FALSE(FormatStatService::WeaponStatIsPercentage("Armor"));
    EXPECT_FALSE(FormatStatService::IsBuildingBonusPercentage("Increase_scrap"));
}

} // namespace Game
