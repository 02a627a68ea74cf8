// What trackers receive of an event.
#include "Platform/AnalyticServices/AnalyticServices.h"

#include "Engine/Async/Background.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Inject/Container.h"
#include "Engine/Services/Reports.h"
#include "Engine/Services/Services.h"
#include "Platform/AnalyticServices/SessionController.h"
#include "Platform/AnalyticServices/Trackers.h"

#include <gtest/gtest.h>

namespace Platform {
namespace {

// The names that trackers receive are derived from the code: HeroFell becomes "hero_fell" and
// ByWhom becomes "by_whom". Renaming the type or a field therefore changes what is reported.
struct HeroFell {
    int HeroLevel = 0;
    std::string ByWhom;
    REFLECT(HeroFell, HeroLevel, ByWhom)
};

// Start() runs from the initialiser of `service`, so everything it uses is declared above that
// member. It starts the container but not the analytics: each test calls analytics.Start() itself
// and can look at the time before.
struct Analytics : testing::Test {
    Container& Start() {
        Preferences::Shared().DeleteAll();
        InstallServices(game);
        InstallAnalyticServices(game);
        config.appsflyerDevKeyAndroid = "key";
        game.Rebind<AnalyticConfig>().FromInstance(config);
        game.Start();
        return game;
    }
    // Names of the calls in the order in which the service received them, user properties
    // included.
    std::vector<std::string> Told() const {
        std::vector<std::string> names;
        for (const Report& call : service.Calls) names.push_back(call.What);
        return names;
    }
    Loop loop;
    Log::Capture log;
    AnalyticConfig config;
    Container game;
    LocalAnalytics& service = Start().Resolve<LocalAnalytics>();
    IAnalyticServices& analytics = game.Resolve<IAnalyticServices>();
};

TEST_F(Analytics, WaitForTheStartAndKeepTheirOrder) {
    analytics.UserProperties().Set("AccountLevel", 3);
    analytics.Track(HeroFell{7, "Wolf"});
    EXPECT_TRUE(service.Calls.empty());
    analytics.Start();
    std::vector<std::string> told = Told();
    // This part is about the order of events, so the calls for user properties are taken out. The
    // new session comes before "hero_fell", although that event was tracked earlier and had to
    // wait.
    std::erase(told, "SetUserProperty");
    EXPECT_EQ(told, (std::vector<std::string>{"session_started", "hero_fell", "game_launched"}));
    EXPECT_EQ(service.Find("hero_fell")->Parameters, Json::Object({{"hero_level", 7}, {"by_whom", "Wolf"}}));
    EXPECT_EQ(service.Find("session_started")->Parameters["first_launch"], Json(true));
    EXPECT_EQ(service.Find("game_launched")->Parameters["first_launch"], Json(false)) << "only the first one is it";

    // Changed user properties are sent with the next event, once.
    service.Calls.clear();
    analytics.UserProperties().Set("AccountLevel", 4);
    // 4 is replaced by 5 before any event leaves, so one call carries "5", as text. Setting 5
    // again is no change, and the second event goes out alone.
    analytics.UserProperties().Set("AccountLevel", 5);
    analytics.Track(FocusIn());
    analytics.UserProperties().Set("AccountLevel", 5);
    analytics.Track(FocusIn());
    EXPECT_EQ(Told(), (std::vector<std::string>{"SetUserProperty", "focus_in", "focus_in"}));
    EXPECT_EQ(service.Calls[0].Parameters, Json::Object({{"account_level", "5"}}));
    // The user's identifier has a call of its own and does not wait for the next event.
    analytics.UserProperties().Set("UserId", "me");
    EXPECT_EQ(service.Calls.back().What, "SetUserId");
}

TEST_F(Analytics, KeepToTheRulesOfTheService) {
    struct {
        std::string name;
        bool isFine;
    } names[] = {{std::string(40, 'a'), true},
                 {std::string(41, 'a'), false},
                 {"1st", false},
                 {"a-b", false},
                 {"ga_x", false},
                 {"", false}};
    // NameError() returns an empty text for a good name. The pairs mark the borders: 40 characters
    // pass and 41 do not; a leading digit, a hyphen, the prefix "ga_" and an empty name are
    // refused.
    for (auto& c : names) EXPECT_EQ(FirebaseExtension::NameError(c.name).empty(), c.isFine) << c.name;
    analytics.Start();
    service.Calls.clear();
    // In strict mode one value that is too long, here 101 characters, stops the whole event, as
    // the hyphen in the next name does.
    analytics.Track(HeroFell{1, std::string(101, 'x')});
    analytics.Track(CustomEvent{"no-name", Json::Object()});
    EXPECT_TRUE(service.Calls.empty());
    // The switch is read when an event is tracked, so it works after the start, and the same event
    // now goes out.
    config.firebaseStrictMode = false;
    analytics.Track(HeroFell{1, std::string(101, 'x')});
    EXPECT_EQ(Told(), std::vector<std::string>{"hero_fell"});

    auto& customization = game.Resolve<AnalyticsEventCustomizationConfig>();
    customization.Ignore<HeroFell>();
    // The key is the name of the type, "FocusOut", not the derived "focus_out". The single
    // "hero_fell" expected below is the one from before Ignore().
    customization.CustomEventKeys["FocusOut"] = "gone";
    analytics.Track(HeroFell{1, "Wolf"});
    analytics.Track(FocusOut());
    EXPECT_EQ(Told(), (std::vector<std::string>{"hero_fell", "gone"}));
}

TEST_F(Analytics, MoneyIsToldInTheServicesOwnWords) {
    analytics.Start();
    // The event names no currency here, yet the report has to carry one.
    analytics.Track(AdsRevenueEvent{.AdsRevenueSourceId = "applovin_max_sdk", .AdNetwork = "Local", .Revenue = 0.5});
    EXPECT_EQ(service.Find("ad_impression")->Parameters["currency"].AsText(), "USD");
    auto& attribution = game.Resolve<LocalAttribution>();
    analytics.Track(IapTransactionDidSucceed{
        .Receipt = R"({"Store": "s", "TransactionID": "t", "Payload": "real"})", .OfferSku = "gems", .Price = 4.5});
    // The purchase reaches the attribution service under that service's own event name, with the
    // price as text. The analytics service gets the event as well, but without the receipt.
    EXPECT_EQ(attribution.Find("af_purchase")->Parameters["af_price"].AsText(), "4.5");
    EXPECT_FALSE(service.Find("iap_transaction_did_succeed")->Parameters.Find("receipt")) << "too long for it";
}

TEST_F(Analytics, ASessionEndsWithALongAbsence) {
    analytics.Start();
    auto& session = game.Resolve<SessionController>();
    // With a set clock an absence lasts exactly as long as Advance() says, which the border below
    // needs.
    Clock::Set({2025, 1, 31, 8, 0, 0, DateKind::Utc});
    // Leaves the game, lets the time pass, comes back and returns the last report of the return.
    // Earlier calls are cleared first.
    auto leaveFor = [&](double seconds) {
        service.Calls.clear();
        Engine::OnBackground(true);
        Clock::Advance(seconds);
        Engine::OnBackground(false);
        return Told().back();
    };
    const std::string first = session.SessionId;
    // The border belongs to the old session: 600 seconds keep its identifier, and a tenth of a
    // second more begins a new one.
    EXPECT_EQ(leaveFor(600), "focus_in");
    EXPECT_EQ(session.SessionId, first);
    EXPECT_EQ(leaveFor(600.1), "session_started");
    EXPECT_NE(session.SessionId, first);
    // The clock is shared by the whole process, so later tests need the real time back.
    Clock::Reset();

    service.Calls.clear();
    // Two sessions have begun by now. If the timer of the first still ran beside the second, 61
    // seconds would bring more than two beats.
    for (int second = 0; second < 61; ++second) loop.Update(1);
    EXPECT_EQ(Told(), (std::vector<std::string>{"heartbeat", "heartbeat"})) << "one heart beats";
}

} // namespace
} // namespace Platform
