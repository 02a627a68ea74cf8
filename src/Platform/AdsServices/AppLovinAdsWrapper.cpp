/*
 * Turns requests by placement into calls on the ad network, and the network's events into signals
 * and callbacks. Initialize subscribes to the events and then connects in the background, trying
 * again until it succeeds. OnEvent hands each event to the handler of its format. Rewarded
 * advertisements carry the most state: one pending request, ended by an event, a time limit or the
 * next request. PreloadAdService listens to the resulting signals and asks the wrapper to load
 * again.
 */
#include "Platform/AdsServices/AppLovinAdsWrapper.h"

#include "Engine/Async/Timeout.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Services/Device.h"
#include "Engine/Services/NextTry.h"

namespace Platform {

namespace {

// Its presence in the preferences is what counts; the stored number is not read here.
constexpr std::string_view RemovedKey = "EM_REMOVE_ADS";
constexpr double LongestOpening = 10; // seconds for initialisation, and for showing an advertisement

EAdPlace PlaceOf(BannerAdsPosition position) {
    switch (position) {
    case BannerAdsPosition::Top: return EAdPlace::TopCenter;
    case BannerAdsPosition::Bottom: return EAdPlace::BottomCenter;
    case BannerAdsPosition::TopLeft: return EAdPlace::TopLeft;
    case BannerAdsPosition::TopRight: return EAdPlace::TopRight;
    case BannerAdsPosition::BottomLeft: return EAdPlace::BottomLeft;
    case BannerAdsPosition::BottomRight: return EAdPlace::BottomRight;
    }
    // Reached only with a value outside the enumeration, since each position returns above.
    return EAdPlace::Centered;
}

std::string Find(const OrderedMap<std::string, std::string>& units, const std::string& place) {
    auto found = units.find(place);
    // A missing placement gives an empty text, which callers treat as "no ad unit".
    return found == units.end() ? "" : found->second;
}

} // namespace

// ---- Initialisation

void AppLovinAdsWrapper::Initialize() {
    Log::Info("Applovin is trying to initialize!");
    // Subscribed before connecting, so that events sent during the initialisation are not missed.
    following = network.OnEvent.Subscribe([this](const AdEvent& event) { OnEvent(event); });
    Start().Forget();
}

Task<> AppLovinAdsWrapper::Start() {
    bool isThere = co_await Connect();
    // Resolved after the first attempt, whether or not it succeeded. Until then the list is empty
    // and IsRemoveAds sees just the stored key.
    skips = container.ResolveAll<ITemporarySkipAd>(); // the purchase that removes advertisements counts offline, too
    while (!isThere) {
        co_await NextTry(lifetime.Token());
        isThere = co_await Connect();
    }
    isInit = true;
    // The empty placement stands for the default unit.
    LoadRewardAds("");
    Log::Info("AppLovin Ads Services has been initialized!");
}

// Turns an error into false, so that Start can simply loop. A failure also makes HasAnswered true,
// so whoever waits for an answer can go on while the attempts continue.
Task<bool> AppLovinAdsWrapper::Connect() {
    try {
        Task<> answer = network.Initialize(settings.SDKKey, device.Information().Id);
        Task<> inTime = WithTimeout(answer, LongestOpening, lifetime.Token());
        co_await inTime;
        hasFailed = false;
    } catch (const Error& error) {
        Log::Warning("There are no advertisements: {0}", error.what());
        hasFailed = true;
    }
    co_return !hasFailed;
}

bool AppLovinAdsWrapper::IsRemoveAds() const {
    return Preferences::Shared().Has(RemovedKey) ||
           std::ranges::any_of(skips, [](const auto& skip) { return skip->IsInSkipAdPeriod(); });
}
void AppLovinAdsWrapper::RemoveAds(bool) { Preferences::Shared().Set(RemovedKey, -1); }

void AppLovinAdsWrapper::OnEvent(const AdEvent& event) {
    switch (event.Format) {
    case EAdFormat::Banner: return OnBanner(event);
    case EAdFormat::MediumRectangle: return OnRectangle(event);
    case EAdFormat::Interstitial: return OnInterstitial(event);
    case EAdFormat::Rewarded: return OnRewarded(event);
    case EAdFormat::AppOpen: return OnAppOpen(event);
    }
}

// ---- Rewarded

// A placement without an ad unit of its own uses the default unit.
std::string AppLovinAdsWrapper::RewardedUnit(const std::string& place) const {
    std::string own = place.empty() ? "" : Find(settings.CustomRewardedAdIds, place);
    // An entry with an empty unit falls back to the default as well.
    return own.empty() ? settings.DefaultRewardedAdId : own;
}

void AppLovinAdsWrapper::LoadRewardAds(const std::string& place) {
    const std::string unit = RewardedUnit(place);
    if (!unit.empty()) network.Load(EAdFormat::Rewarded, unit);
}

bool AppLovinAdsWrapper::IsRewardedAdReady(const std::string& place) const {
    // Lets callers offer the reward even without an advertisement, since ShowRewardedAd then
    // grants it at once.
    if (IsRemoveAds()) return true;
    const std::string unit = RewardedUnit(place);
    return !unit.empty() && network.IsReady(EAdFormat::Rewarded, unit);
}

void AppLovinAdsWrapper::ShowRewardedAd(const std::string& place, std::function<void()> onCompleted,
                                        std::function<void()> onFailed) {
    // This path fires no signals and leaves a pending request alone.
    if (IsRemoveAds()) {
        if (onCompleted) onCompleted();
        return;
    }
    if (reward) FinishReward(); // ends the previous request, whose callbacks would never run
    const std::string unit = RewardedUnit(place);
    if (unit.empty()) {
        if (onFailed) onFailed();
        return;
    }
    // Stored before the network is called, so that an event raised during Show already finds the
    // request.
    reward = Reward{place, std::move(onCompleted), std::move(onFailed)};
    // The number ties the time limit to this request. If request 1 ends after 3 seconds and
    // request 2 starts at once, the first wait wakes at 10 seconds, finds number 2 and does
    // nothing. Request 2 keeps its full time, until 13 seconds.
    GiveUpIfItDoesNotCome(++rewardNumber).Forget();
    network.Show(EAdFormat::Rewarded, unit, place);
}

Task<> AppLovinAdsWrapper::GiveUpIfItDoesNotCome(int number) {
    co_await DelayReal(LongestOpening, lifetime.Token());
    // An advertisement on screen may run longer than the limit, so once displayed it is ended by
    // its own events.
    if (reward && number == rewardNumber && !reward->IsDisplayed) FinishReward();
}

// Needs a pending request. The callback runs first, then the completed or skipped signal, and the
// closed signal last.
void AppLovinAdsWrapper::FinishReward() {
    const Reward over = std::move(*reward);
    reward.reset(); // first: a callback may request the next one
    const auto& tell = over.IsEarned ? over.OnCompleted : over.OnFailed;
    if (tell) tell();
    if (over.IsEarned)
        bus.Fire(RewardedAdCompletedSignal{over.Place});
    else
        bus.Fire(RewardedSkippedSignal{over.Place});
    bus.Fire(RewardedAdClosedSignal{over.Place});
}

void AppLovinAdsWrapper::OnRewarded(const AdEvent& event) {
    switch (event.Kind) {
    case EAdEvent::Loaded:
        return bus.Fire(RewardedAdLoadedSignal{event.Placement, static_cast<int64_t>(event.Latency)});
    case EAdEvent::LoadFailed:
        return bus.Fire(RewardedAdLoadFailedSignal{{"empty"}, event.Message, static_cast<float>(event.Latency)});
    case EAdEvent::Clicked: return bus.Fire(RewardedAdClickedSignal{event.Placement});
    case EAdEvent::Displayed:
        // From here on the time limit no longer ends the request.
        if (reward) reward->IsDisplayed = true;
        return bus.Fire(RewardedAdDisplayedSignal{event.Placement});
    case EAdEvent::RewardEarned:
        // Only noted here. The callback waits until the advertisement is hidden, so the game does
        // not go on behind it.
        if (reward) reward->IsEarned = true;
        return;
    case EAdEvent::Hidden:
    case EAdEvent::DisplayFailed: {
        // Copied first, since FinishReward clears the request and its callback may start another.
        // Without a request, for example after the time limit, the empty placement loads the
        // default unit.
        const std::string place = reward ? reward->Place : "";
        if (reward) FinishReward();
        return LoadRewardAds(place); // preloads the next one
    }
    default: return;
    }
}

// ---- Interstitial

std::string AppLovinAdsWrapper::InterstitialUnit(const std::string& place) const {
    // Unlike rewarded placements, a named one does not fall back to the default unit. Without an
    // entry the unit is empty, and nothing is loaded or shown.
    return place.empty() ? settings.DefaultInterstitialAdId : Find(settings.CustomInterstitialAdIds, place);
}
void AppLovinAdsWrapper::LoadInterstitialAd(const std::string& place) {
    const std::string unit = InterstitialUnit(place);
    if (!unit.empty()) network.Load(EAdFormat::Interstitial, unit);
}
bool AppLovinAdsWrapper::IsInterstitialAdReady(const std::string& place) const {
    const std::string unit = InterstitialUnit(place);
    return !unit.empty() && network.IsReady(EAdFormat::Interstitial, unit);
}
void AppLovinAdsWrapper::ShowInterstitialAd(const std::string& place) {
    const std::string unit = InterstitialUnit(place);
    if (unit.empty()) return;
    // Kept for the Hidden event, which uses it for the closed signal and to load the same unit
    // again.
    interstitial = place;
    network.Show(EAdFormat::Interstitial, unit, place);
}
void AppLovinAdsWrapper::OnInterstitial(const AdEvent& event) {
    const auto latency = static_cast<int64_t>(event.Latency);
    switch (event.Kind) {
    case EAdEvent::Loaded: return bus.Fire(InterstitialAdLoadedSignal{event.Placement, latency});
    case EAdEvent::LoadFailed: return bus.Fire(InterstitialAdLoadFailedSignal{{event.Unit}, event.Message, latency});
    case EAdEvent::Clicked: return bus.Fire(InterstitialAdClickedSignal{event.Placement});
    case EAdEvent::Displayed: return bus.Fire(InterstitialAdDisplayedSignal{event.Placement});
    case EAdEvent::Hidden: bus.Fire(InterstitialAdClosedSignal{interstitial}); return LoadInterstitialAd(interstitial);
    default: return;
    }
}

// ---- Banner

void AppLovinAdsWrapper::ShowBannerAd(BannerAdsPosition position, int width, int height) {
    const std::string& unit = settings.DefaultBannerAdId;
    if (IsRemoveAds() || unit.empty()) return;
    const std::tuple wanted(position, width, height);
    // An empty banner differs from any wanted one, so the first call places it. Calling again with
    // Bottom, 320 and 50 just shows it; a change to Top removes the old view and places a new one.
    if (banner != wanted) {
        if (banner) DestroyBannerAd();
        // An adaptive banner passes 0 as its width, so the requested width is used only for fixed
        // ones.
        network.Place(EAdFormat::Banner, unit, PlaceOf(position), settings.IsAdaptiveBanner ? 0 : width, height);
        banner = wanted;
    }
    network.Show(EAdFormat::Banner, unit, "");
}
void AppLovinAdsWrapper::HideBannedAd() {
    // The view stays placed and `banner` keeps its value, so the next ShowBannerAd needs no new
    // placement.
    if (!settings.DefaultBannerAdId.empty()) network.Hide(EAdFormat::Banner, settings.DefaultBannerAdId);
}
void AppLovinAdsWrapper::DestroyBannerAd() {
    if (!settings.DefaultBannerAdId.empty()) network.Remove(EAdFormat::Banner, settings.DefaultBannerAdId);
    // Makes the next ShowBannerAd place the view again, even with the same arguments.
    banner.reset();
}
void AppLovinAdsWrapper::OnBanner(const AdEvent& event) {
    switch (event.Kind) {
    case EAdEvent::Loaded: return bus.Fire(BannerAdLoadedSignal{event.Placement});
    case EAdEvent::LoadFailed: return bus.Fire(BannerAdLoadFailedSignal{{"empty"}, event.Message});
    case EAdEvent::Clicked: return bus.Fire(BannerAdClickedSignal{event.Placement});
    // Presented and dismissed stand for expanding and collapsing; merely showing a banner fires
    // neither.
    case EAdEvent::Expanded: return bus.Fire(BannerAdPresentedSignal{event.Placement});
    case EAdEvent::Collapsed: return bus.Fire(BannerAdDismissedSignal{event.Placement});
    default: return;
    }
}

// ---- Medium rectangle

std::string AppLovinAdsWrapper::MRECUnit(AdViewPosition position) const {
    // The settings use the enumerator's text as key, so each screen position has at most one unit.
    return Find(settings.MRECAdIds, EnumText(position));
}
void AppLovinAdsWrapper::ShowMREC(AdViewPosition position) {
    const std::string unit = MRECUnit(position);
    if (unit.empty()) return;
    // Fired on request, not when the network reports a display; OnRectangle ignores such events.
    // The signals of rectangles carry the ad unit as their placement.
    bus.Fire(MRecAdDisplayedSignal{unit});
    network.Place(EAdFormat::MediumRectangle, unit, position, 0, 0);
    network.Show(EAdFormat::MediumRectangle, unit, "");
}
void AppLovinAdsWrapper::HideMREC(AdViewPosition position) {
    const std::string unit = MRECUnit(position);
    if (unit.empty()) return;
    bus.Fire(MRecAdDismissedSignal{unit});
    network.Hide(EAdFormat::MediumRectangle, unit);
}
void AppLovinAdsWrapper::HideAllMREC() {
    // Goes through all configured rectangles, shown or not, and fires no dismissed signals.
    for (const auto& [position, unit] : settings.MRECAdIds) network.Hide(EAdFormat::MediumRectangle, unit);
}
void AppLovinAdsWrapper::LoadMREC(AdViewPosition position) {
    if (const std::string unit = MRECUnit(position); !unit.empty()) network.Load(EAdFormat::MediumRectangle, unit);
}
bool AppLovinAdsWrapper::IsMRECReady(AdViewPosition position) const {
    return network.IsReady(EAdFormat::MediumRectangle, MRECUnit(position));
}
void AppLovinAdsWrapper::OnRectangle(const AdEvent& event) {
    if (event.Kind == EAdEvent::Loaded) bus.Fire(MRecAdLoadedSignal{event.Unit});
    if (event.Kind == EAdEvent::LoadFailed) bus.Fire(MRecAdLoadFailedSignal{event.Unit});
    if (event.Kind == EAdEvent::Clicked) bus.Fire(MRecAdClickedSignal{event.Unit});
}

// ---- App open

bool AppLovinAdsWrapper::IsAOAReady() const {
    const std::string& unit = settings.DefaultAOAAdId;
    // Not ready while one is on screen, even if the network has the next one loaded.
    return !unit.empty() && !isShowingAppOpen && network.IsReady(EAdFormat::AppOpen, unit);
}
void AppLovinAdsWrapper::ShowAOAAds() {
    if (!settings.DefaultAOAAdId.empty()) network.Show(EAdFormat::AppOpen, settings.DefaultAOAAdId, "");
}
void AppLovinAdsWrapper::OnAppOpen(const AdEvent& event) {
    switch (event.Kind) {
    case EAdEvent::Displayed:
        // Cleared again by Hidden. A failed display leaves the flag as it is.
        isShowingAppOpen = true;
        return bus.Fire(AppOpenFullScreenContentOpenedSignal{event.Unit});
    case EAdEvent::DisplayFailed: return bus.Fire(AppOpenFullScreenContentFailedSignal{event.Unit});
    case EAdEvent::Loaded: return bus.Fire(AppOpenLoadedSignal{event.Unit});
    case EAdEvent::LoadFailed: return bus.Fire(AppOpenLoadFailedSignal{event.Unit});
    case EAdEvent::Clicked: return bus.Fire(AppOpenClickedSignal{event.Unit});
    case EAdEvent::Hidden:
        isShowingAppOpen = false;
        bus.Fire(AppOpenFullScreenContentClosedSignal{""});
        // Loads the next one as soon as this one has closed.
        return network.Load(EAdFormat::AppOpen, event.Unit);
    default: return;
    }
}

// ---- Preloading

void PreloadAdService::Initialize() {
    // A request ends with either of these two signals, so the closed signal that follows needs no
    // handler.
    following += bus.Subscribe<RewardedAdCompletedSignal>([this](const auto& signal) { Reload(signal.Placement); });
    following += bus.Subscribe<RewardedSkippedSignal>([this](const auto& signal) { Reload(signal.Placement); });
    // Interstitials are checked only after one has closed; the regular pass covers rewarded units
    // alone.
    following += bus.Subscribe<InterstitialAdClosedSignal>([this](const auto& signal) {
        if (!ads.IsInterstitialAdReady(signal.Placement)) ads.LoadInterstitialAd(signal.Placement);
    });
}

void PreloadAdService::StartLoadAds() {
    // The exchange sets the flag and returns its old value, so only the first call starts the
    // loop.
    if (!std::exchange(isLoadingAds, true)) Run().Forget();
}

Task<> PreloadAdService::Run() {
    while (true) {
        LoadPass();
        // Read anew in each round, so a fetched interval applies from the next wait. Zero or less
        // becomes 5 seconds, which keeps the loop from running without a pause.
        co_await Delay(config.IntervalLoadAds > 0 ? config.IntervalLoadAds : 5, lifetime.Token());
    }
}

void PreloadAdService::LoadPass() {
    // Checked in each pass, so loading resumes by itself when a period without advertisements
    // ends.
    if (ads.IsRemoveAds()) return;
    Reload(""); // the default unit serves all placements without a unit of their own
    for (const auto& [place, unit] : ads.AdNetworkSettings().CustomRewardedAdIds) Reload(place);
}

void PreloadAdService::Reload(const std::string& place) {
    // Asks the network only when nothing is ready, so the signals and the regular pass can both
    // call this for the same placement.
    if (!ads.IsRewardedAdReady(place)) ads.LoadRewardAds(place);
}

} // namespace Platform
