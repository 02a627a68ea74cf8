/*
 * Fetches remote values in the background until the service delivers them, and reads them as text,
 * boolean or number. Initialize starts one task that checks the dependencies, fetches, activates,
 * sets fetched, fires the signal and sets answered, in this order. The boolean and number getters
 * look at fetched first, the text getter does not. The helpers go from the game's key through
 * RemoteConfigSetting to the service's key and its default.
 */
#include "Platform/RemoteConfig/RemoteConfig.h"

#include "Engine/Async/Timeout.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/IgnoreCase.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Inject/Container.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Services/Cloud.h"
#include "Engine/Services/NextTry.h"

#include <charconv>

namespace Platform {

namespace {

// Misspellings are part of the service's keys.
constexpr AdKey adKeys[] = {
    {"enable_banner_ad", "true"},
    {"enable_interstitial_ad", "true"},
    {"enable_mrec_ad", "true"},
    {"enable_aoa_ad", "true"},
    {"enable_rewarded_ad", "true"},
    {"enable_rewarded_interstitial_ad", "true"},
    {"enable_native_ad", "true"},
    {"enable_collapsible_banner", "false"},
    {"interval_load_ads", "5"},
    {"min_pause_second_to_show_aoa_ad", "0"},
    {"aoa_start_session", "2"},
    {"use_aoa_admob", "true"},
    {"interstitial_ad_interval", "15"},
    {"interstitial_ad_start_level", "1"},
    {"interstitial_ad_active_placements", ""},
    {"delay_first_inters_ad_interval", "0"},
    {"delay_first_inters_new_session", "0"},
    {"reset_inter_ad_interval_after_reward_ad", "true"},
    {"Rewared_ad_free_placements", ""},
    {"colapsible_banner_ad_interval", "0"},
    {"enable_collapsible_banner_fallback", "false"},
    {"collapsible_banner_auto_refresh_enabled", "true"},
    {"collapsible_banner_expand_on_refresh_enabled", "false"},
};

// Limits the dependency check and each fetch separately, so the first answer may take about 15 +
// 15 = 30 seconds.
constexpr double LongestAnswer = 15; // seconds

// The casts are needed because std::isspace is undefined for negative char values, which bytes of
// UTF-8 text can be.
std::string_view Trim(std::string_view text) {
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front()))) text.remove_prefix(1);
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
    return text;
}
// The whole trimmed text must be the number: " 15 " gives 15, while "15s", "", "+5" and an
// overflowing number give nothing. For an int, "2.5" gives nothing too, since from_chars stops at
// the point.
template<class T> std::optional<T> Parse(std::string_view text) {
    text = Trim(text);
    T number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}
// Accepts the two words only. A "1" gives nothing, which GetRemoteConfigBoolValue turns into
// false.
template<> std::optional<bool> Parse<bool>(std::string_view text) {
    text = Trim(text);
    if (IsSameWord(text, "true")) return true;
    return IsSameWord(text, "false") ? std::optional(false) : std::nullopt;
}

class FirebaseRemoteConfigMobile final : public IRemoteConfig {
public:
    FirebaseRemoteConfigMobile(IRemoteConfiguration& service, SignalBus& bus) : service(service), bus(bus) {}

    bool IsConfigFetchedSucceed() const override { return fetched.IsDone(); }
    void Initialize() override {
        // A call while Start still runs does nothing, so two loops never fetch side by side. Once
        // Start has ended, another call runs it again.
        if (trying.IsDone()) trying = Start();
    }
    std::optional<std::string> FindValue(std::string_view key) const override { return service.Find(key); }

private:
    // If the dependencies are unavailable, the task ends with answered set and fetched unset, so
    // numbers and booleans keep their defaults. If the check throws an Error instead, that is
    // logged and fetching is tried all the same.
    Task<> Start() {
        try {
            const bool isAvailable = co_await WithTimeout(service.CheckDependencies(), LongestAnswer, lifetime.Token());
            if (!isAvailable) {
                Log::Warning("Could not resolve all Firebase dependencies: {0}", "Unavailable");
                answered.Set();
                co_return;
            }
        } catch (const Error& error) { Log::Warning("FirebaseRemoteConfig: {0}", error.what()); }
        // The first failure already releases whoever awaits WhenAnswered, so a start without
        // network is not held up. The loop goes on behind it, and setting answered again on later
        // rounds is expected.
        for (bool isThere = co_await Fetch(); !isThere; isThere = co_await Fetch()) {
            answered.Set(); // the defaults are used
            co_await NextTry(lifetime.Token());
        }
        try {
            // Firebase keeps fetched values apart until they are activated, so this must come
            // before fetched is set and the getters start to read.
            co_await WithCancel(service.Activate(), lifetime.Token());
        } catch (const ServiceError& error) { Log::Warning("{0}", error.what()); }
        Log::Info("rididi: FirebaseRemoteConfig Remote data loaded and ready (last fetch time {0}).",
                  Clock::UtcNow().ToIso());
        // Set before the signal is fired, so that a listener that reads a number or boolean at
        // once gets the fetched value and not the default.
        if (fetched.Set()) bus.Fire(RemoteConfigFetchedSucceededSignal{this});
        answered.Set();
    }

    // Turns an Error into false, so the loop in Start needs no handling of its own. A call that
    // returns is not enough: the status must also be Succeeded.
    Task<bool> Fetch() {
        try {
            co_await WithTimeout(service.Fetch(), LongestAnswer, lifetime.Token());
            Log::Info("rididi: FirebaseRemoteConfig FetchComplete {0}", EnumText(service.FetchStatus()));
            co_return service.FetchStatus() == EFetch::Succeeded;
        } catch (const Error& error) { Log::Warning("FirebaseRemoteConfig: {0}", error.what()); }
        co_return false;
    }

    IRemoteConfiguration& service;
    SignalBus& bus;
    Task<> trying;
    // Declared after trying and therefore destroyed before it. The waits in Start and Fetch take
    // their token from here.
    CancelSource lifetime;
};

// The helpers call this before they ask for the remote value, so a malformed default is logged
// even when a fetched value then replaces it. The result is 0 or false in that case.
template<class T> T DefaultOf(const RemoteConfig& value, std::string_view kind) {
    if (auto parsed = Parse<T>(value.defaultValue)) return *parsed;
    Log::Error("Can not parse {0} value from remote config key: {1}", kind, value.key);
    return T{};
}

} // namespace

std::span<const AdKey> AdKeys() { return adKeys; }

// An empty text that the service holds is returned as it is; otherwise replaces only a value that
// was not found.
std::string IRemoteConfig::GetRemoteConfigStringValue(std::string_view key, std::string_view otherwise) const {
    return FindValue(key).value_or(std::string(otherwise));
}
// The default covers only a value that is not fetched or not found. With otherwise = true, a
// fetched "yes" still gives false.
bool IRemoteConfig::GetRemoteConfigBoolValue(std::string_view key, bool otherwise) const {
    auto text = IsConfigFetchedSucceed() ? FindValue(key) : std::nullopt;
    return text ? Parse<bool>(*text).value_or(false) : otherwise;
}
// With otherwise = 5, a fetched "8" gives 8 and a fetched "abc" gives 5. Before the fetch the
// result is 5, even if the service has a cached "8".
template<class T> T IRemoteConfig::Number(std::string_view key, T otherwise) const {
    auto text = IsConfigFetchedSucceed() ? FindValue(key) : std::nullopt;
    return text ? Parse<T>(*text).value_or(otherwise) : otherwise;
}
// The body of Number is in this file, but the getters in the header call it from elsewhere. A
// getter for another type needs its own line here, or the program will not link.
template int IRemoteConfig::Number(std::string_view, int) const;
template int64_t IRemoteConfig::Number(std::string_view, int64_t) const;
template float IRemoteConfig::Number(std::string_view, float) const;
template double IRemoteConfig::Number(std::string_view, double) const;

// The keys of advertisements are added after reading, so entries of the file win over the built-in
// defaults. Without a file the setting consists of those defaults alone.
RemoteConfigSetting RemoteConfigSetting::Load() {
    RemoteConfigSetting setting;
    std::string file = Assets::FindFile("RemoteConfigSetting", {"json"});
    if (!file.empty())
        setting = ReadJson<RemoteConfigSetting>(Assets::ReadText(file),
                                                {.Strict = true, .RefuseUnknown = true, .Name = file});
    setting.AddMissingAdKeys();
    return setting;
}

// Only the list of advertisements is searched. An advertisement key belongs there: an entry in
// another list would be hidden by the one added here, because GetRemoteConfig looks in this list
// first. An added entry uses the same name for the game's key and the service's key.
void RemoteConfigSetting::AddMissingAdKeys() {
    for (const AdKey& known : adKeys) {
        if (std::ranges::find(mAdsRemoteConfigs, known.Key, &RemoteConfig::key) != mAdsRemoteConfigs.end()) continue;
        mAdsRemoteConfigs.push_back({std::string(known.Key), std::string(known.Key), std::string(known.Default)});
    }
}

// For a key that occurs twice the first entry counts, in the order of the lists below. The pointer
// leads into a vector of this setting, so it must not be kept when the lists change or the setting
// is destroyed.
const RemoteConfig* RemoteConfigSetting::GetRemoteConfig(std::string_view key) const {
    for (auto* list : {&mAdsRemoteConfigs, &mMiscRemoteConfigs, &mGameRemoteConfigs}) {
        auto found = std::ranges::find(*list, key, &RemoteConfig::key);
        if (found != list->end()) return &*found;
    }
    Log::Error("RemoteConfigSetting.GetRemoteConfig: Cannot find remote config with key: {0}", key);
    return nullptr;
}

// An added "interval_load_ads" has the default "5": the result is 5 before the fetch and 8 after a
// fetched "8". An unknown key gives 0.
int RemoteConfigHelpers::GetIntRemoteValue(const IRemoteConfig& remote, const RemoteConfigSetting& setting,
                                           std::string_view key) {
    const RemoteConfig* value = setting.GetRemoteConfig(key);
    return value ? remote.GetRemoteConfigIntValue(value->mapping, DefaultOf<int>(*value, "int")) : 0;
}
bool RemoteConfigHelpers::GetBoolRemoteValue(const IRemoteConfig& remote, const RemoteConfigSetting& setting,
                                             std::string_view key) {
    const RemoteConfig* value = setting.GetRemoteConfig(key);
    // An unknown key gives false, and the && keeps the null pointer from being read.
    return value && remote.GetRemoteConfigBoolValue(value->mapping, DefaultOf<bool>(*value, "bool"));
}
std::string RemoteConfigHelpers::GetStringRemoteValue(const IRemoteConfig& remote, const RemoteConfigSetting& setting,
                                                      std::string_view key) {
    const RemoteConfig* value = setting.GetRemoteConfig(key);
    // The default is passed on as text, so unlike the other two helpers this one has nothing to
    // parse.
    return value ? remote.GetRemoteConfigStringValue(value->mapping, value->defaultValue) : "";
}

void InstallRemoteConfig(Container& project) {
    project.DeclareSignal<RemoteConfigFetchedSucceededSignal>();
    project.Bind<RemoteConfigSetting>().FromFactory(
        [] { return std::make_shared<RemoteConfigSetting>(RemoteConfigSetting::Load()); });
    project.Bind<IRemoteConfig>().To<FirebaseRemoteConfigMobile>();
}

} // namespace Platform
