// Exactly one callback of a rewarded advertisement is called, whatever the network does.
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Services/Cloud.h"
#include "Engine/Services/Services.h"
#include "Platform/AdsServices/AppLovinAdsWrapper.h"
#include "Platform/AnalyticServices/AnalyticServices.h"
#include "Platform/RemoteConfig/RemoteConfig.h"

#include <gtest/gtest.h>

namespace Platform {
namespace {

// The members are initialised in the order they are declared, and the initialiser of `network`
// calls Start(), so the loop, the log, the configuration and `skip` have to stand above it. The
// constructor body then lets a second pass, so that the first advertisement can load before a test
// begins.
struct Ads : testing::Test {
    Ads() { Run(1); }
    // Stored preferences go first, so no test sees the removal of advertisements that another one
    // stored. Rebind() comes after the installers and before game.Start(), so the services start
    // with this configuration. Tests change `config` and `skip` later and expect the services to
    // notice.
    Container& Start() {
        Preferences::Shared().DeleteAll();
        InstallServices(game);
        InstallRemoteConfig(game);
        InstallAnalyticServices(game);
        InstallAdServices(game);
        config.AdSettings.AppLovin.DefaultRewardedAdId = "usual";
        game.Rebind<ThirdPartiesConfig>().FromInstance(config);
        game.Bind<ITemporarySkipAd>().FromInstance(skip);
        game.Start();
        return game;
    }
    void Run(double seconds) {
        // Run(0) makes no update at all. Run(1) makes eleven, because ten additions of 0.1 give
        // slightly less than 1.
        for (double passed = 0; passed < seconds; passed += 0.1) loop.Update(0.1f);
    }
    // 1 for each reward, -1 for each failure.
    std::vector<int> Show(double seconds = 1) {
        // Both callbacks write to this local vector, so the advertisement has to end within the
        // given seconds. Two entries would mean that it ended twice.
        std::vector<int> told;
        ads.ShowRewardedAd(
            "revive", [&] { told.push_back(1); }, [&] { told.push_back(-1); });
        Run(seconds);
        return told;
    }
    struct Skip : ITemporarySkipAd {
        bool Now = false;
        bool IsInSkipAdPeriod() const override { return Now; }
    };
    Loop loop;
    Log::Capture log;
    ThirdPartiesConfig config;
    Skip skip;
    Container game;
    LocalAds& network = Start().Resolve<LocalAds>();
    IAdServices& ads = game.Resolve<IAdServices>();
};

TEST_F(Ads, TellOnceHowTheyEnded) {
    EXPECT_TRUE(ads.IsRewardedAdReady("revive")) << "the place has no unit of its own";
    EXPECT_EQ(Show(), std::vector{1});
    network.EarnsReward = false;
    EXPECT_EQ(Show(), std::vector{-1}) << "the next one was loaded";
    network.Answer = EAnswer::Fails;
    EXPECT_EQ(Show(), std::vector{-1});
    // No answer arrives to end the waiting, so the failure has to come from a time limit. The 20
    // seconds leave room for it.
    network.Answer = EAnswer::NeverComes;
    EXPECT_EQ(Show(20), std::vector{-1});
    config.AdSettings.AppLovin.DefaultRewardedAdId = "";
    EXPECT_EQ(Show(), std::vector{-1});
    EXPECT_FALSE(ads.IsRewardedAdReady("revive"));

    // With removed advertisements the reward is granted at once.
    skip.Now = true;
    EXPECT_TRUE(ads.IsRewardedAdReady("revive"));
    // With 0 seconds the loop does not run, so the reward has to be given inside ShowRewardedAd()
    // itself.
    EXPECT_EQ(Show(0), std::vector{1});
    // The skip period ends first, so that RemoveAds() is the one reason left for the reward.
    skip.Now = false;
    ads.RemoveAds();
    EXPECT_EQ(Show(0), std::vector{1});
}

// Advertisements were removed, and the device is offline.
TEST_F(Ads, PeaceNeedsNoNetwork) {
    skip.Now = true;
    network.Answer = EAnswer::Fails;
    // The wrapper of the fixture loaded its advertisement while the network still answered. A
    // second one over the same network begins with the failure.
    AppLovinAdsWrapper again(network, game.Resolve<IDevice>(), config, game.Signals(), game);
    again.Initialize();
    Run(1);
    EXPECT_FALSE(again.IsAdsInitialized());
    EXPECT_TRUE(again.IsRewardedAdReady("revive"));
}

TEST_F(Ads, OneIsAlwaysReady) {
    auto& preload = game.Resolve<PreloadAdService>();
    preload.Initialize();
    // The advertisement that is already loaded can still be shown; the failure hits its successor.
    network.Answer = EAnswer::Fails;
    Show(); // used up, and the next one does not come
    EXPECT_FALSE(ads.IsRewardedAdReady(""));
    network.Answer = EAnswer::Succeeds;
    preload.StartLoadAds();
    Run(1);
    EXPECT_TRUE(ads.IsRewardedAdReady(""));
}

// One placement has an ad unit of its own. All others share the default unit, which has failed to load.
TEST_F(Ads, TheDefaultUnitIsLoadedAgainBesideThoseOfPlacements) {
    config.AdSettings.AppLovin.CustomRewardedAdIds["bridge"] = "own";
    auto& preload = game.Resolve<PreloadAdService>();
    network.Answer = EAnswer::Fails;
    Show();
    EXPECT_FALSE(ads.IsRewardedAdReady("revive"));
    network.Answer = EAnswer::Succeeds;
    // One call has to load two units: "revive" has no entry of its own and falls back to "usual",
    // while "bridge" uses "own".
    preload.StartLoadAds();
    Run(1);
    EXPECT_TRUE(ads.IsRewardedAdReady("revive"));
    EXPECT_TRUE(ads.IsRewardedAdReady("bridge"));
}

TEST_F(Ads, ABannerStaysWhereItWasPut) {
    config.AdSettings.AppLovin.DefaultBannerAdId = "banner";
    ads.ShowBannerAd(BannerAdsPosition::Top, 320, 50);
    Run(1);
    // Places are kept by format and unit, so the banner is found under the identifier set above.
    // The requested width of 320 is not passed on.
    auto& placed = network.Places.at({EAdFormat::Banner, "banner"});
    EXPECT_EQ(placed.Where, EAdPlace::TopCenter);
    EXPECT_EQ(placed.Width, 0) << "as wide as the screen";
}

TEST_F(Ads, TheStudioChangesTheSwitches) {
    // This reference is taken before the remote values arrive. The same object has to change in
    // place, since its holders do not resolve it again.
    auto& settings = game.Resolve<AdServicesConfig>();
    EXPECT_EQ(settings.IntervalLoadAds, 5);
    EXPECT_TRUE(settings.EnableBannerAd);
    EXPECT_FALSE(settings.EnableCollapsibleBanner);
    EXPECT_EQ(settings.RewardedAdFreePlacements, std::vector<std::string>{""});
    auto& remote = game.Resolve<LocalRemoteConfiguration>();
    // The number replaces the default 5. "maybe" is no boolean and turns the switch off, although
    // its default is on. The list is split at each comma, and the empty part between two commas
    // stays an entry.
    remote.Values =
        Json::Object({{"interval_load_ads", 9}, {"enable_banner_ad", "maybe"}, {"Rewared_ad_free_placements", "a,,b"}});
    game.Resolve<IRemoteConfig>().Initialize();
    Run(1);
    EXPECT_EQ(settings.IntervalLoadAds, 9);
    EXPECT_FALSE(settings.EnableBannerAd);
    EXPECT_EQ(settings.RewardedAdFreePlacements, (std::vector<std::string>{"a", "", "b"}));
}

} // namespace
} // namespace Platform
