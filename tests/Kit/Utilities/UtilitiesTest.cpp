/*
 * Checks small independent helpers for versions, logging, lists, names and containers, largely by
 * comparing results with fixed values. Build information, the log and the current container are
 * shared by the process, so tests that change them restore them, by hand or through an object that
 * does so at the end of its scope.
 */
#include "Engine/Base/Log.h"
#include "Engine/Services/Device.h"
#include "Kit/Utilities/ApplicationVersionService.h"
#include "Kit/Utilities/Extensions.h"
#include "Kit/Utilities/InjectionUtils.h"
#include "Kit/Utilities/LogService.h"
#include "Kit/Utilities/VersionComparer.h"

#include <gtest/gtest.h>

namespace Kit {
namespace {

TEST(VersionComparer, ComparesPartByPart) {
    // Parts compare as numbers, so 10 is above 9. Missing parts count as zero and empty ones are
    // skipped: 1..2 equals 1.2. A number ranks below a word, and a number too long for 64 bits
    // still ranks above 1.
    struct {
        const char *left, *right;
        int order;
    } cases[] = {{"0.4.10", "0.4.9", 1}, {"1.2", "1.2.0", 0},       {"1.2-beta", "1.2-Alpha", 1},
                 {" 12 ", "9", 1},       {"1..2", "1.2", 0},        {"", "0", 0},
                 {"1.2.3", "1.2.x", -1}, {"0.5.0", "0.5.0+34", -1}, {"99999999999999999999", "1", 1}};
    for (auto& c : cases) {
        EXPECT_EQ(VersionComparer::Compare(c.left, c.right), c.order) << c.left << " " << c.right;
        // Swapping the sides must flip the sign, or sorting by this order would break.
        EXPECT_EQ(VersionComparer::Compare(c.right, c.left), -c.order) << c.left << " " << c.right;
    }
    EXPECT_TRUE(VersionComparer::IsBelow("0.4.4", "0.4.5"));
    // A blank version is not below anything here, although Compare takes an empty one for 0.
    EXPECT_FALSE(VersionComparer::IsBelow(" ", "0.4.5"));
}

TEST(ApplicationVersion, TellsWhatIsRunning) {
    BuildInformation before = BuildInformation::Current();
    ApplicationVersionService version;
    BuildInformation::Set({.Version = " ", .BuildNumber = ""});
    EXPECT_EQ(version.GetFullVersionText(), "Version Unknown");
    BuildInformation::Set({.Version = "1.2", .BuildNumber = "34"});
    version.SetGameInfo(" Production ", "5", "");
    // The environment is trimmed and shortened to pro, and the empty last argument adds nothing.
    EXPECT_EQ(version.GetFullVersionText(), "Version 1.2 (34)-pro (bp v5)");
    BuildInformation::Set(before);
}

TEST(LogService, WritesInColour) {
    Log::Capture log;
    LogService service;
    service.LogWithColor("OnChangeMapLayout", {0, 1, 0.5f, 1});
    service.Log("hidden", LogLevel::EXCEPTION);
    service.Warning("beware");
    // Three calls leave two lines, as the one with level EXCEPTION is not written.
    ASSERT_EQ(log.Lines.size(), 2);
    // Channels are cut, not rounded: 0.5 * 255 = 127.5 gives 127, which is 7F. Alpha is left out.
    EXPECT_EQ(log.Lines[0].second, "<color=#00FF7F>OnChangeMapLayout</color>");
    EXPECT_EQ(log.Lines[1].first, Log::Level::Warning);
    EXPECT_THROW(service.Log("", LogLevel(9)), Error);
}

TEST(Extensions, DoWhatTheySay) {
    std::vector<int> list{1, 2, 3, 2};
    EXPECT_TRUE(RemoveFirst(list, [](int i) { return i == 2; }));
    EXPECT_FALSE(RemoveFirst(list, [](int i) { return i == 7; }));
    // From 1, 3, 2 the 9 goes to index 1. Index 4 is then the size, so 8 is appended, and the
    // invalid -1 appends 7 as well.
    TryInsert(list, 9, 1);
    TryInsert(list, 8, 4);
    TryInsert(list, 7, -1);
    EXPECT_EQ(list, (std::vector{1, 9, 3, 2, 8, 7}));
    list.clear();
    EXPECT_THROW(PickRandom(list), Error);
    // Each capital starts a word of its own, so abbreviations fall apart into letters.
    EXPECT_EQ(ToSnakeCase("UWPFamily"), "u_w_p_family");
    EXPECT_EQ(ToSnakeCase("GameLaunched"), "game_launched");
}

struct Payment {
    virtual ~Payment() = default;
};
struct Coins final : Payment {};
struct Gems final : Payment {};

TEST(InjectionUtils, FindsTheContainerOfTheNewestScene) {
    EXPECT_EQ(InjectionUtils::FindCurrentContainer(), nullptr);
    Container project;
    CurrentContainer run(project);
    InjectionUtils::BindAll<Payment, Coins, Gems>(project);
    {
        auto child = project.CreateChild();
        // Declared after the child, so it stops being current before the child is destroyed.
        CurrentContainer scene(*child);
        EXPECT_EQ(&InjectionUtils::GetCurrentContainer(), child.get());
        // The child binds no payments itself, so both come from its parent.
        EXPECT_EQ(InjectionUtils::GetCurrentContainer().ResolveAll<Payment>().size(), 2);
    }
    EXPECT_EQ(&InjectionUtils::GetCurrentContainer(), &project);
}

} // namespace
} // namespace Kit
