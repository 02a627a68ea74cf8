// Wherever a screen is shown, nothing is cut off, and nothing lies on anything else; however quickly it is left, the game
// goes on.

#include "Engine/Base/Log.h"
#include "Engine/UI/Testing.h"
#include "Journey/Screens.h"

#include <gtest/gtest.h>

TEST(AllScreensTest, FitPhonesAndTabletsInEveryLanguage) {
    Player player(testing::TempDir() + "all-screens");
    LookAtAllScreens(player, [](const std::string& name, Engine::Object& view) {
        EXPECT_EQ(Engine::Testing::FindLayoutFaults(view), "") << name;
    });
}

TEST(AllScreensTest, CanBeLeftBeforeTheyAreThere) {
    Player player(testing::TempDir() + "all-screens");
    const int errors = Engine::Log::ErrorCount();
    EXPECT_NO_THROW(RushThroughAllScreens(player));
    EXPECT_EQ(Engine::Log::ErrorCount(), errors);
}
