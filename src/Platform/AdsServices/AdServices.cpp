/*
 * Connects advertisements to the project: it loads the local settings, copies remote values into
 * AdServicesConfig, and binds the wrapper, the preloader and their signals. The config object is
 * filled in place, so those who hold a reference to it see new values after each fetch. Paid
 * revenue takes a separate path, from the network's events to the signal bus and the analytics.
 */
#include "Platform/AdsServices/AdServices.h"

#include "Engine/Data/JsonObjects.h"
#include "Engine/Scene/Assets.h"
#include "Platform/AdsServices/AppLovinAdsWrapper.h"
#include "Platform/AnalyticServices/AnalyticServices.h"
#include "Platform/RemoteConfig/RemoteConfig.h"

namespace Platform {

namespace {

// Reads the remote configuration, now and after each fetch.
class AdServicesConfigReader {
public:
    // The callback keeps references to the arguments, so all three must live as long as the
    // subscription. The direct call fills the config without waiting for a fetch.
    AdServicesConfigReader(AdServicesConfig& config, IRemoteConfig& remote, RemoteConfigSetting& setting,
                           SignalBus& bus)
        : following(bus.Subscribe<RemoteConfigFetchedSucceededSignal>([&] { Fill(config, remote, setting); })) {
        Fill(config, remote, setting);
    }

private:
    static void Fill(AdServicesConfig& config, const IRemoteConfig& remote, const RemoteConfigSetting& setting) {
        const auto& fields = TypeOf<AdServicesConfig>().Fields;
        const auto keys = AdKeys();
        // Fields and keys are paired by position alone. This compares just their counts, so two
        // swapped entries would pass and exchange their values.
        assert(fields.size() == keys.size());
        for (size_t i = 0; i < fields.size(); ++i) {
            const TypeInfo& type = fields[i].Type();
            const std::string_view key = keys[i].Key;
            void* value = fields[i].In(&config);
            // A field must be a bool, an int or a vector of strings. The last branch casts without
            // a check, so a field of another type needs a branch of its own.
            if (type.Shape == Shape::Bool)
                type.SetInt(value, RemoteConfigHelpers::GetBoolRemoteValue(remote, setting, key));
            else if (type.Shape == Shape::Int)
                type.SetInt(value, RemoteConfigHelpers::GetIntRemoteValue(remote, setting, key));
            else
                *static_cast<std::vector<std::string>*>(value) =
                    Split(RemoteConfigHelpers::GetStringRemoteValue(remote, setting, key));
        }
    }
    static std::vector<std::string> Split(std::string_view text) {
        std::vector<std::string> parts;
        // For "a,b" the size is 3: begin goes 0, 2, 4 and yields "a" and "b". Because begin may
        // equal the size, "a," yields "a" and an empty text, and an empty input yields one empty
        // text. Blanks are kept.
        for (size_t begin = 0; begin <= text.size();) {
            const size_t end = std::min(text.find(',', begin), text.size());
            parts.emplace_back(text.substr(begin, end - begin));
            begin = end + 1;
        }
        return parts;
    }

    Subscription following;
};

// Tracks the revenue of every advertisement, whatever its format.
class ApplovinAdRevenueTracker {
public:
    ApplovinAdRevenueTracker(IAds& network, IAnalyticServices& analytics, SignalBus& bus)
        : following(network.OnEvent.Subscribe([&](const AdEvent& event) {
              // The other events of the network pass here too, and just the payments count.
              if (event.Kind != EAdEvent::RevenuePaid) return;
              const AdsRevenueEvent revenue{AdsRevenueEvent::ARSourceAppLovinMAX,
                                            event.Network,
                                            event.Unit,
                                            EnumText(event.Format),
                                            event.Placement,
                                            "USD",
                                            event.Revenue};
              bus.Fire(AdRevenueSignal{revenue});
              analytics.Track(revenue);
          })) {}

private:
    Subscription following;
};

} // namespace

ThirdPartiesConfig ThirdPartiesConfig::Load() {
    std::string file = Assets::FindFile("GameConfigs/ThirdPartiesConfig", {"json"});
    // Without the file all ad unit ids stay empty, and the wrapper then shows and loads nothing
    // for them. With a file, reading is strict and unknown fields are refused.
    return file.empty() ? ThirdPartiesConfig()
                        : ReadJson<ThirdPartiesConfig>(Assets::ReadText(file),
                                                       {.Strict = true, .RefuseUnknown = true, .Name = file});
}

void InstallAdServices(Container& project) {
    project.Bind<ThirdPartiesConfig>().FromFactory(
        [] { return std::make_shared<ThirdPartiesConfig>(ThirdPartiesConfig::Load()); });
    project.Bind<AdServicesConfig>();
    // Nothing asks for this reader or for the revenue tracker below. They work through their
    // subscriptions alone, so they must be created without a request.
    project.Bind<AdServicesConfigReader>().NonLazy();
    // Bound under its own type as well, because PreloadAdService needs the load methods that the
    // interfaces do not have.
    project.BindInterfacesAndSelf<AppLovinAdsWrapper, IAdServices, IMRECAdService, IAOAAdService>();
    project.Bind<PreloadAdService>();
    project.Bind<ApplovinAdRevenueTracker>().NonLazy();
    project.DeclareSignal<
        BannerAdPresentedSignal, BannerAdDismissedSignal, BannerAdLoadedSignal, BannerAdLoadFailedSignal,
        BannerAdClickedSignal, MRecAdLoadedSignal, MRecAdLoadFailedSignal, MRecAdClickedSignal, MRecAdDisplayedSignal,
        MRecAdDismissedSignal, InterstitialAdLoadedSignal, InterstitialAdLoadFailedSignal, InterstitialAdClickedSignal,
        InterstitialAdDisplayedSignal, InterstitialAdClosedSignal, RewardedAdLoadedSignal, RewardedAdLoadFailedSignal,
        RewardedAdClickedSignal, RewardedAdDisplayedSignal, RewardedAdCompletedSignal, RewardedSkippedSignal,
        RewardedAdClosedSignal, AppOpenFullScreenContentOpenedSignal, AppOpenFullScreenContentFailedSignal,
        AppOpenFullScreenContentClosedSignal, AppOpenLoadedSignal, AppOpenLoadFailedSignal, AppOpenClickedSignal>();
}

} // namespace Platform
