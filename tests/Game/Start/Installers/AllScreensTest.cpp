// All screens, at all sizes: nothing is cut off, nothing overlaps, and leaving one at any moment does no harm.

#include "Engine/Base/Log.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/Testing.h"
#include "Journey/Screens.h"

#include <gtest/gtest.h>

TEST(AllScreensTest, FitPhonesAndTabletsInEveryLanguage) {
    Player player;
    LookAtAllScreens(player, [&](const std::string& name, Engine::Object& view) {
        EXPECT_EQ(Engine::Testing::FindLayoutFaults(view), "") << name;
        const Engine::Vector2 upright = Engine::Interface::ScreenSize();
        if (upright != Engine::Vector2{1080, 2340}) return;
        Engine::Interface::SetScreen({upright.y, upright.x});
        player.Wait(0.05f);
        EXPECT_EQ(Engine::Testing::FindLayoutFaults(view), "") << name << ", on its side";
    });
}

TEST(AllScreensTest, CanBeLeftBeforeTheyAreThere) {
    Player player;
    const int errors = Engine::Log::ErrorCount();
    EXPECT_NO_THROW(RushThroughAllScreens(player));
    EXPECT_EQ(Engine::Log::ErrorCount(), errors);
}
