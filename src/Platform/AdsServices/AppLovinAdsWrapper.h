/*
 * Declares the wrapper that serves banners, rectangles, interstitials, rewarded and app open
 * advertisements through one network object, and the service that keeps rewarded ones loaded. The
 * wrapper must be initialised before its event handlers run, and it holds the state between a
 * request and its events. The preloader has no ad state of its own: it asks the wrapper what is
 * ready and requests the rest.
 */
#pragma once
// Implementation of `IAdServices` and its sister interfaces for the ad mediation network.

#include "Engine/Inject/Container.h"
#include "Platform/AdsServices/AdServices.h"

namespace Engine {
class IDevice;
}

namespace Platform {

class AppLovinAdsWrapper final : public IAdServices,
                                 public IMRECAdService,
                                 public IAOAAdService,
                                 public IInitializable {
public:
    // `settings` refers into the given config, so that object must outlive the wrapper.
    AppLovinAdsWrapper(IAds& network, IDevice& device, ThirdPartiesConfig& config, SignalBus& bus, Container& container)
        : network(network), device(device), settings(config.AdSettings.AppLovin), bus(bus), container(container) {}
    void Initialize() override;

    void ShowBannerAd(BannerAdsPosition position, int width, int height) override;
    void HideBannedAd() override;
    void DestroyBannerAd() override;
    bool IsInterstitialAdReady(const std::string& place) const override;
    void ShowInterstitialAd(const std::string& place) override;
    void LoadInterstitialAd(const std::string& place);
    bool IsRewardedAdReady(const std::string& place) const override;
    void ShowRewardedAd(const std::string& place, std::function<void()> onCompleted,
                        std::function<void()> onFailed) override;
    void LoadRewardAds(const std::string& place);
    void RemoveAds(bool revokeConsent) override;
    bool IsAdsInitialized() const override { return isInit; }
    // Also true after a failed attempt, while further attempts are still running.
    bool HasAnswered() const override { return isInit || hasFailed; }
    bool IsRemoveAds() const override;

    void ShowMREC(AdViewPosition position) override;
    void HideMREC(AdViewPosition position) override;
    void HideAllMREC() override;
    void LoadMREC(AdViewPosition position) override;
    bool IsMRECReady(AdViewPosition position) const override;

    bool IsAOAReady() const override;
    void ShowAOAAds() override;

    const AppLovinSettings& AdNetworkSettings() const { return settings; }

private:
    // A rewarded advertisement, from the request until it has closed.
    struct Reward {
        std::string Place;
        // One of the two is called when the request ends, chosen by IsEarned. Either may be empty.
        std::function<void()> OnCompleted, OnFailed;
        // IsDisplayed stops the time limit; IsEarned decides between completed and skipped.
        bool IsDisplayed = false, IsEarned = false;
    };

    Task<> Start();
    Task<bool> Connect();
    // `number` is the value of rewardNumber at the request, so a late wait cannot end a newer one.
    Task<> GiveUpIfItDoesNotCome(int number);
    void FinishReward();
    std::string RewardedUnit(const std::string& place) const;
    std::string InterstitialUnit(const std::string& place) const;
    std::string MRECUnit(AdViewPosition position) const;

    void OnEvent(const AdEvent& event);
    void OnBanner(const AdEvent& event);
    void OnRectangle(const AdEvent& event);
    void OnInterstitial(const AdEvent& event);
    void OnRewarded(const AdEvent& event);
    void OnAppOpen(const AdEvent& event);

    IAds& network;
    IDevice& device;
    const AppLovinSettings& settings;
    SignalBus& bus;
    Container& container;

    bool isInit = false, hasFailed = false, isShowingAppOpen = false;
    // Holds a value only while a request is pending, so there is at most one at a time.
    std::optional<Reward> reward;
    int rewardNumber = 0;
    std::string interstitial; // placement of the one that is shown
    // Position, width and height of the placed banner, also while it is hidden; empty if none is
    // placed.
    std::optional<std::tuple<BannerAdsPosition, int, int>> banner;
    std::vector<std::shared_ptr<ITemporarySkipAd>> skips;
    Subscription following;
    // Its token is passed to the waits between attempts, for the connection and for the display of
    // a rewarded advertisement.
    CancelSource lifetime;
};

// Keeps a rewarded advertisement loaded for every placement.
class PreloadAdService final : public IInitializable {
public:
    PreloadAdService(AppLovinAdsWrapper& ads, AdServicesConfig& config, SignalBus& bus)
        : ads(ads), config(config), bus(bus) {}
    void Initialize() override;
    void StartLoadAds(); // starts the regular check; further calls do nothing

private:
    Task<> Run();
    void LoadPass();
    void Reload(const std::string& place);

    AppLovinAdsWrapper& ads;
    // Kept as a reference, so that values from a later fetch reach the running loop.
    AdServicesConfig& config;
    SignalBus& bus;
    // Set by the first StartLoadAds and not cleared again.
    bool isLoadingAds = false;
    Subscriptions following;
    CancelSource lifetime;
};

} // namespace Platform
