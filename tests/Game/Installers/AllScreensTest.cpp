// Wherever a screen is shown, nothing is cut off, and nothing lies on anything else.

#include "Engine/UI/Testing.h"
#include "Journey/Screens.h"

#include <gtest/gtest.h>

TEST(AllScreensTest, FitPhonesAndTabletsInEveryLanguage) {
    Player player(testing::TempDir() + "all-screens");
    LookAtAllScreens(player, [](const std::string& name, Engine::Object& view) {
        EXPECT_EQ(Engine::Testing::FindLayoutFaults(view), "") << name;
    });
}
