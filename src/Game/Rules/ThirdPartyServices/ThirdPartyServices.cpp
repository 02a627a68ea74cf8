/*
 * Connects the game's interfaces for sign-in, purchases, rewarded advertisements and update rules
 * to the platform's services. The adapters for the store and for advertisements only forward calls
 * and hold references, so the services must outlive them. InstallThirdPartyServices registers
 * everything in the container. Three of the objects work by reacting to startup, loaded data or a
 * signal instead of being called by game code, which is why they are bound as NonLazy.
 */
#include "Game/Rules/ThirdPartyServices/ThirdPartyServices.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Inject/Container.h"
#include "Engine/Services/Cloud.h"
#include "Engine/Services/Reports.h"
#include "Engine/Services/Store.h"
#include "Foundation/ToolsCollection/CoreServices.h"
#include "Game/Data/Blueprints/Shop.h"
#include "Game/Rules/ThirdPartyServices/CloudCodeServices.h"
#include "Game/Rules/ThirdPartyServices/PlayerSignIn.h"
#include "Game/Rules/ThirdPartyServices/RemoteConfigHandler.h"
#include "Kit/AppUpdate/AppUpdate.h"
#include "Kit/DataManager/Blueprints.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Platform/AdsServices/AppLovinAdsWrapper.h"
#include "Platform/IAPServices/IapServices.h"
#include "Platform/RemoteConfig/RemoteConfig.h"

namespace Game {

namespace {

// Stands for a game without external accounts: the pair of empty tokens means that there is none,
// and it is returned without waiting for anything.
class DummyLoginServices final : public ILoginServices {
    Task<std::pair<std::string, std::string>> SignIn() override { co_return std::pair<std::string, std::string>(); }
    void ClearSession() override {}
};

// Uses only rules received in this run, since saved ones may be outdated.
class RemoteConfigAppUpdateConfigProvider final : public IAppUpdateConfigProvider {
public:
    explicit RemoteConfigAppUpdateConfigProvider(IRemoteConfig& remote) : remote(remote) {}

    // Returns nullopt alike for a config that wasn't fetched, a blank value and a value that can't
    // be parsed, so callers can't tell these cases apart; only the log does.
    Task<std::optional<AppUpdateConfig>> GetConfigAsync() override {
        if (!remote.IsConfigFetchedSucceed()) {
            Log::Warning("[AppUpdate] Remote Config was not fetched successfully in this session. Ignoring cached "
                         "app-update values.");
            co_return std::nullopt;
        }
        const std::string text = remote.GetRemoteConfigStringValue("app_update_config_v1");
        if (text.find_first_not_of(" \t\r\n") == text.npos) co_return std::nullopt;
        try {
            // Field names may differ in upper and lower case, but an unknown field refuses the
            // whole text, so a misspelt rule is reported instead of being silently ignored.
            co_return ReadJson<AppUpdateConfig>(
                text, {.IgnoreCase = true, .RefuseUnknown = true, .Name = "app_update_config_v1"});
        } catch (const Error& error) {
            // The text is logged with the error, because the message alone may not show which
            // published value was wrong.
            Log::Error("[AppUpdate] Failed to parse remote config key 'app_update_config_v1': {0}\n{1}", error.what(),
                       text);
        }
        co_return std::nullopt;
    }

private:
    IRemoteConfig& remote;
};

// Pays prices with real money and with advertisements. ShopManager confirms orders to the store, since it records which
// were granted.
class StorePayments final : public IProductStore {
public:
    explicit StorePayments(IIapServices& store) : store(store) {}
    bool IsProductAvailable(const std::string& productId) const override { return store.IsProductAvailable(productId); }
    // Hands on the store's own task, so the caller awaits the purchase itself and sees its failure
    // unchanged.
    Task<> PurchaseProduct(std::string productId) override { return store.PurchaseProduct(std::move(productId)); }

private:
    IIapServices& store;
};
// Sets the prices of the offline store from the tables. A real store has its own prices.
class StandInPrices final : public IDataManagerLifecycle {
public:
    StandInPrices(LocalStore* store, const ExchangePackageBlueprint& packages) : store(store), packages(packages) {}
    // Visits the costs of each purchase option and enters a product for those paid with real
    // money. It fills the store's table in place, so running it again overwrites the same entries.
    void OnDataInitialized() override {
        // The pointer is null when no offline store is used.
        if (!store) return;
        for (const auto& [id, package] : packages) {
            for (const auto& option : package.PurchaseOptions) {
                for (const CostRecord& cost : option.Costs) {
                    // Costs in other payment types are not sold through the store and need no
                    // product there.
                    if (cost.PaymentType != PaymentTypes::IAP) continue;
                    // Creates the entry when the id is new. Options that share an id share one
                    // product, and the last one visited sets its price.
                    StoreProduct& product = store->Known[cost.CostAssetId];
                    product.Id = cost.CostAssetId;
                    // Rounds to whole cents, since an amount such as 4.99 isn't exact in binary:
                    // about 498.99998 becomes 499, then 4.99.
                    product.Price = std::round(cost.CostAmount * 100.0) / 100;
                    product.PriceText = Format("${0}", cost.CostAmount);
                }
            }
        }
    }

private:
    LocalStore* store;
    const ExchangePackageBlueprint& packages;
};
class AdPayments final : public IRewardedAds {
public:
    explicit AdPayments(IAdServices& ads) : ads(ads) {}
    bool IsAdsInitialized() const override { return ads.IsAdsInitialized(); }
    bool IsRewardedAdReady(const std::string& placement) const override { return ads.IsRewardedAdReady(placement); }
    void ShowRewardedAd(const std::string& placement, std::function<void()> onCompleted,
                        std::function<void()> onFailed) override {
        // Both callbacks are moved on to the service, which alone decides when they run; nothing
        // is kept here.
        ads.ShowRewardedAd(placement, std::move(onCompleted), std::move(onFailed));
    }

private:
    IAdServices& ads;
};

// Loads advertisements after everything else.
struct AdsAfterStart {
    // Loading starts with the signal that the master data is ready, not on construction. The
    // handler captures the ad service by reference, so that service has to outlive the
    // subscription.
    AdsAfterStart(PreloadAdService& ads, SignalBus& bus)
        : following(bus.Subscribe<MasterDataReadySignal>([&ads] { ads.StartLoadAds(); })) {}
    Subscription following;
};

// Turns on fatal reports for uncaught errors once the dependencies of the crash reports have been
// checked. The check runs in the background, so errors before its end are not covered by this
// setting.
class CrashlyticsInit final : public IInitializable {
public:
    explicit CrashlyticsInit(ICrashReports& reports) : reports(reports) {}
    // Doesn't wait for the check, so the start of the game isn't held up by it.
    void Initialize() override { Start().Forget(); }

private:
    Task<> Start() {
        // Bound to the lifetime token, because the code after the wait uses members of this
        // object.
        const bool isAvailable = co_await WithCancel(reports.CheckDependencies(), lifetime.Token());
        // Without the dependencies the game goes on and the reporting setting stays untouched.
        if (!isAvailable) {
            Log::Warning("Could not resolve all Firebase dependencies: {0}", "Unavailable");
            co_return;
        }
        reports.ReportUncaughtAsFatal(true);
        Log::Info("Crashlytics init successfully!");
    }

    ICrashReports& reports;
    CancelSource lifetime;
};

} // namespace

void InstallThirdPartyServices(Container& project) {
    // Rebind replaces an existing binding of the interface, so the order in which installers run
    // matters for this line.
    project.Rebind<IAppUpdateConfigProvider>().To<RemoteConfigAppUpdateConfigProvider>();
    project.Bind<RemoteConfigHandler>();
    project.Bind<PlayerSignIn>();
    // The cloud functions are resolved when the factory runs, not during installation, so they may
    // be bound later than this.
    project.Bind<ICloudCodeService>().FromFactory(
        [](Container& services) { return MakeCloudCodeService(services.Resolve<ICloudFunctions>()); });
    project.Bind<ILoginServices>().To<DummyLoginServices>();
    project.Bind<CrashlyticsInit>().NonLazy();
    project.Bind<IProductStore>().To<StorePayments>();
    project.Bind<IRewardedAds>().To<AdPayments>();
    project.Bind<StandInPrices>().NonLazy();
    project.Bind<AdsAfterStart>().NonLazy();
}

} // namespace Game
