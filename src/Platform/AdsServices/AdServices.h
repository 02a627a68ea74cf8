#pragma once
// Advertisements, requested by placement ("revive"). The settings map a placement to an ad unit of the network.
//
//     if (ads.IsRewardedAdReady("revive")) ads.ShowRewardedAd("revive", [this] { Revive(); }, [this] { Die(); });
//
// Exactly one of the two callbacks is called, once, whatever the network does.

#include "Engine/Async/Event.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Services/Ads.h"

namespace Engine {
class Container;
}

namespace Platform {

enum class BannerAdsPosition { Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight };
using AdViewPosition = EAdPlace; // screen position of a medium rectangle

class IAdServices {
public:
    virtual ~IAdServices() = default;
    virtual void ShowBannerAd(BannerAdsPosition position, int width = 320, int height = 50) = 0;
    virtual void HideBannedAd() = 0;
    virtual void DestroyBannerAd() = 0;
    virtual bool IsInterstitialAdReady(const std::string& place) const = 0;
    virtual void ShowInterstitialAd(const std::string& place) = 0;
    virtual bool IsRewardedAdReady(const std::string& place) const = 0; // true if advertisements are removed
    virtual void ShowRewardedAd(const std::string& place, std::function<void()> onCompleted,
                                std::function<void()> onFailed) = 0;
    virtual void RemoveAds(bool revokeConsent = false) = 0; // permanently
    virtual bool IsAdsInitialized() const = 0;
    virtual bool HasAnswered() const { return IsAdsInitialized(); } // initialisation ended, maybe with an error
    virtual bool IsRemoveAds() const = 0;
};
class IAOAAdService { // shown while the game starts
public:
    virtual ~IAOAAdService() = default;
    virtual bool IsAOAReady() const = 0;
    virtual void ShowAOAAds() = 0;
};
class IMRECAdService {
public:
    virtual ~IMRECAdService() = default;
    virtual void ShowMREC(AdViewPosition position) = 0;
    virtual void HideMREC(AdViewPosition position) = 0;
    virtual void HideAllMREC() = 0;
    virtual void LoadMREC(AdViewPosition position) = 0;
    virtual bool IsMRECReady(AdViewPosition position) const = 0;
};
// While one of these returns true, no advertisement is shown, and its reward is granted at once.
class ITemporarySkipAd {
public:
    virtual ~ITemporarySkipAd() = default;
    virtual bool IsInSkipAdPeriod() const = 0;
};

// ---- Settings, in assets/GameConfigs/ThirdPartiesConfig.json

struct AppLovinSettings {
    std::string SDKKey;
    std::string DefaultBannerAdId, DefaultInterstitialAdId, DefaultRewardedAdId, DefaultAOAAdId; // ad units
    OrderedMap<std::string, std::string> CustomInterstitialAdIds, CustomRewardedAdIds;           // by placement
    OrderedMap<std::string, std::string> MRECAdIds;                                              // by EAdPlace
    bool IsAdaptiveBanner = true; // as wide as the screen
    REFLECT(AppLovinSettings, SDKKey, DefaultBannerAdId, DefaultInterstitialAdId, DefaultRewardedAdId, DefaultAOAAdId,
            CustomInterstitialAdIds, CustomRewardedAdIds, MRECAdIds, IsAdaptiveBanner)
};
struct AdSettings {
    AppLovinSettings AppLovin;
    REFLECT(AdSettings, AppLovin)
};
struct ThirdPartiesConfig {
    Platform::AdSettings AdSettings;
    REFLECT(ThirdPartiesConfig, AdSettings)
    static ThirdPartiesConfig Load();
};

// Remote configuration of advertisements, in the order of AdKeys() (Platform/RemoteConfig).
struct AdServicesConfig {
    bool EnableBannerAd, EnableInterstitialAd, EnableMRECAd, EnableAOAAd, EnableRewardedAd,
        EnableRewardedInterstitialAd, EnableNativeAd, EnableCollapsibleBanner;
    int IntervalLoadAds, MinPauseSecondToShowAoaAd; // seconds
    int AOAStartSession;
    bool UseAoaAdmob;
    int InterstitialAdInterval, InterstitialAdStartLevel;
    std::vector<std::string> InterstitialAdActivePlacements;
    int DelayFirstInterstitialAdInterval, DelayFirstInterNewSession;
    bool ResetInterAdIntervalAfterRewardAd;
    std::vector<std::string> RewardedAdFreePlacements;
    int CollapsibleBannerADInterval;
    bool EnableCollapsibleBannerFallback, CollapsibleBannerAutoRefreshEnabled, CollapsibleBannerExpandOnRefreshEnabled;
    REFLECT(AdServicesConfig, EnableBannerAd, EnableInterstitialAd, EnableMRECAd, EnableAOAAd, EnableRewardedAd,
            EnableRewardedInterstitialAd, EnableNativeAd, EnableCollapsibleBanner, IntervalLoadAds,
            MinPauseSecondToShowAoaAd, AOAStartSession, UseAoaAdmob, InterstitialAdInterval, InterstitialAdStartLevel,
            InterstitialAdActivePlacements, DelayFirstInterstitialAdInterval, DelayFirstInterNewSession,
            ResetInterAdIntervalAfterRewardAd, RewardedAdFreePlacements, CollapsibleBannerADInterval,
            EnableCollapsibleBannerFallback, CollapsibleBannerAutoRefreshEnabled,
            CollapsibleBannerExpandOnRefreshEnabled)
};

// ---- Signals. `Placement` is the placement, or the ad unit if the network does not report one.

struct BaseAdsSignal {
    std::string Placement;
};
struct BannerAdPresentedSignal : BaseAdsSignal {}; // the banner was expanded
struct BannerAdDismissedSignal : BaseAdsSignal {};
struct BannerAdLoadedSignal : BaseAdsSignal {};
struct BannerAdLoadFailedSignal : BaseAdsSignal {
    std::string Message;
};
struct BannerAdClickedSignal : BaseAdsSignal {};
struct MRecAdLoadedSignal : BaseAdsSignal {};
struct MRecAdLoadFailedSignal : BaseAdsSignal {};
struct MRecAdClickedSignal : BaseAdsSignal {};
struct MRecAdDisplayedSignal : BaseAdsSignal {};
struct MRecAdDismissedSignal : BaseAdsSignal {};
struct InterstitialAdLoadedSignal : BaseAdsSignal {
    int64_t LoadingMilis = 0;
};
struct InterstitialAdLoadFailedSignal : BaseAdsSignal {
    std::string Message;
    int64_t LoadingMilis = 0;
};
struct InterstitialAdClickedSignal : BaseAdsSignal {};
struct InterstitialAdDisplayedSignal : BaseAdsSignal {};
struct InterstitialAdClosedSignal : BaseAdsSignal {};
struct RewardedAdLoadedSignal : BaseAdsSignal {
    int64_t LoadingTime = 0;
};
struct RewardedAdLoadFailedSignal : BaseAdsSignal {
    std::string Message;
    float LoadingTime = 0;
};
struct RewardedAdClickedSignal : BaseAdsSignal {};
struct RewardedAdDisplayedSignal : BaseAdsSignal {};
struct RewardedAdCompletedSignal : BaseAdsSignal {};
struct RewardedSkippedSignal : BaseAdsSignal {};  // closed without the reward
struct RewardedAdClosedSignal : BaseAdsSignal {}; // follows one of the two signals above
struct AppOpenFullScreenContentOpenedSignal : BaseAdsSignal {};
struct AppOpenFullScreenContentFailedSignal : BaseAdsSignal {};
struct AppOpenFullScreenContentClosedSignal : BaseAdsSignal {};
struct AppOpenLoadedSignal : BaseAdsSignal {};
struct AppOpenLoadFailedSignal : BaseAdsSignal {};
struct AppOpenClickedSignal : BaseAdsSignal {};

void InstallAdServices(Container& project);

} // namespace Platform
