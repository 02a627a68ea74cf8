// Forced update, optional update, and no update.
#include "Kit/AppUpdate/AppUpdate.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Data/Preferences.h"

#include <gtest/gtest.h>

namespace Kit {
namespace {

// Checks the update rules first as a pure decision and then through the gate that acts on it. The
// JSON goes through Rules into AppUpdatePolicy, which weighs it against a build. The gate tests
// run the same kind of rules through AppUpdateGateService, with the fixture standing in for both
// the source of the rules and the prompt. Build information, preferences and clock are shared by
// the whole process, so the fixture and the tests set them before use and put build and clock back
// afterwards.
AppUpdateConfig Rules(std::string_view json) { return ReadJson<AppUpdateConfig>(json, {.IgnoreCase = true}); }

TEST(AppUpdatePolicy, ComparesVersionsAndBuilds) {
    struct {
        std::string_view rules;
        AppUpdateDecisionType type;
        std::string_view store;
    } cases[] = {
        {R"({"Android": {"MinVersion": "2.0.0"}})", AppUpdateDecisionType::Force,
         "market://details?id=com.wayfar.game"},
        {R"({"Android": {"MinVersion": "1.9.9", "MinBuild": "120"}})", AppUpdateDecisionType::Force, "market://"},
        {R"({"Android": {"minVersion": "1.9", "latestVersion": "1.9.9.0"}})", AppUpdateDecisionType::None, ""},
        {R"({"Android": {"LatestVersion": "1.9.10", "StoreUrl": "https://store/game"}})",
         AppUpdateDecisionType::Optional, "https://store/game"},
        {R"({"Android": {"LatestBuild": "119"}})", AppUpdateDecisionType::Optional, "market://"},
        {R"({"Android": {"LatestBuild": "118", "LatestVersion": " "}})", AppUpdateDecisionType::None, ""},
        {R"({"Ios": {"MinVersion": "2.0.0"}})", AppUpdateDecisionType::None, ""},
        // A rule that is no version would lock out everybody.
        {R"({"Android": {"MinVersion": "v0.4.0"}})", AppUpdateDecisionType::None, ""},
        {R"({"Android": {"MinVersion": "0.x", "MinBuild": "latest", "LatestVersion": "2.0"}})",
         AppUpdateDecisionType::Optional, "market://"},
        // The address is handed to the system.
        {R"({"Android": {"MinVersion": "2", "StoreUrl": "file:///bin/sh"}})", AppUpdateDecisionType::Force,
         "market://"},
        {R"({"Android": {"MinVersion": "2", "StoreUrl": "https://a\" && rm -rf ."}})", AppUpdateDecisionType::Force,
         "market://"},
    };
    Log::Capture log;
    BuildInformation build{.Version = "1.9.9", .BuildNumber = "118"};
    for (auto& c : cases) {
        AppUpdateDecision decision = AppUpdatePolicy::Evaluate(Rules(c.rules), build);
        EXPECT_EQ(decision.Type, c.type) << c.rules << decision.Reason;
        EXPECT_TRUE(decision.StoreUrl.starts_with(c.store)) << c.rules << decision.StoreUrl;
    }
    EXPECT_EQ(AppUpdatePolicy::Evaluate({}, build).Reason, "Config unavailable.");
}

struct Gate : testing::Test, IAppUpdateConfigProvider, IAppUpdatePromptService {
    Gate() {
        // The time of the next optional prompt is kept in the preferences. Left over from another
        // test, it would suppress the first prompt here.
        Preferences::Shared().DeleteAll();
        BuildInformation::Set({.Version = "1.4.0"});
    }
    ~Gate() override { BuildInformation::Set({}); }
    Task<std::optional<AppUpdateConfig>> GetConfigAsync() override {
        // Without rules the provider fails like an unreadable configuration; a test gets this case
        // by leaving `rules` unset.
        if (!rules) throw Error("unreadable");
        co_return rules;
    }
    // Every prompt shares the one `answer`. Once it is set, later prompts are answered at once, so
    // a test sets it a single time for several checks.
    Task<AppUpdatePromptResult> ShowPromptAsync(AppUpdateDecision, AppUpdateTexts texts) override {
        asked.push_back(texts.Title);
        return answer.AsTask();
    }
    AppUpdateGateResult Finish(const Task<AppUpdateGateResult>& check) {
        for (int i = 0; i < 50 && !check.IsDone(); ++i) loop.Update(0.1f);
        return check.Result();
    }
    Loop loop;
    Log::Capture log;
    LocalBrowser browser;
    std::optional<AppUpdateConfig> rules;
    std::vector<std::string> asked;
    CompletionSource<AppUpdatePromptResult> answer;
    AppUpdateGateService gate{*this, *this, browser};
};

TEST_F(Gate, HoldsThePlayerUntilTheStudioLetsHimGo) {
    rules = Rules(R"({"Android": {"MinVersion": "2.0.0"}})");
    auto check = gate.CheckForUpdateAsync();
    for (int i = 0; i < 20; ++i) loop.Update(0.1f);
    EXPECT_FALSE(check.IsDone());
    answer.Set(AppUpdatePromptResult::Update);
    // The loop has not been updated since the answer, so the store must open directly from Set.
    EXPECT_TRUE(browser.Last.starts_with("market://"));
    // The check is still running here. It must read the rules again after the visit to the store,
    // and ends because 1.4.0 now satisfies the minimum of 1.0.0.
    rules = Rules(R"({"Android": {"MinVersion": "1.0.0"}})");
    EXPECT_EQ(Finish(check).Message, "Force-update requirement cleared.");
}

TEST_F(Gate, OffersAVersionOnceADay) {
    Clock::Set({2025, 1, 31, 8, 0, 0, DateKind::Utc});
    rules = Rules(R"({"Android": {"LatestVersion": "1.5.0", "LatestBuild": "150"}})");
    answer.Set(AppUpdatePromptResult::Later);
    EXPECT_EQ(Finish(gate.CheckForUpdateAsync()).Status, AppUpdateGateStatus::OptionalShown);
    EXPECT_TRUE(Preferences::Shared().Has("VozoZiveredevo.AppUpdate.OptionalPromptNextUtcTicks.Android.1.5.0_150"));
    // It is now 7:00 on February 1st. The date has changed, but 24 hours have not passed, so the
    // pause is measured in hours and not in calendar days.
    Clock::Advance(23 * 3600);
    EXPECT_EQ(Finish(gate.CheckForUpdateAsync()).Status, AppUpdateGateStatus::OptionalSkippedByCooldown);
    // Version and build are part of the stored key, so 1.6.0 has no pause of its own yet and is
    // offered at once.
    rules->Android->LatestVersion = "1.6.0";
    EXPECT_EQ(Finish(gate.CheckForUpdateAsync()).Status, AppUpdateGateStatus::OptionalShown);
    Clock::Advance(25 * 3600);
    EXPECT_EQ(Finish(gate.CheckForUpdateAsync()).Status, AppUpdateGateStatus::OptionalShown);
    EXPECT_EQ(asked.size(), 3u);
    Clock::Reset();
}

TEST_F(Gate, LetsThePlayerInWhenTheRulesAreBroken) {
    EXPECT_EQ(Finish(gate.CheckForUpdateAsync()).Status, AppUpdateGateStatus::ConfigError);
    BuildInformation::Set({.Platform = EPlatform::Ios, .Version = "1"});
    rules = Rules(R"({"Ios": {"MinVersion": "2.0.0"}})");
    // An iOS rule without StoreUrl has no address to fall back on, unlike Android with its market
    // address. A forced update that leads nowhere must not hold the player, so nothing is asked.
    EXPECT_EQ(Finish(gate.CheckForUpdateAsync()).Message, "Missing store URL.");
    EXPECT_TRUE(asked.empty());
}

} // namespace
} // namespace Kit
