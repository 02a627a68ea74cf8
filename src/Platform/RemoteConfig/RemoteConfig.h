#pragma once
// Values that the studio can change without a new release: switches, intervals, versions, rules.
//
//     int seconds = remote.GetRemoteConfigIntValue("interval_load_ads", 5);     // 5 until something else has come
//
// They are fetched once, when the game starts or as soon as there is a network, and RemoteConfigFetchedSucceededSignal
// tells when they count. Until then the defaults serve.

#include "Engine/Async/Task.h"
#include "Engine/Base/Reflect.h"

namespace Engine {
class Container;
}

namespace Platform {

class IRemoteConfig {
public:
    virtual ~IRemoteConfig() = default;
    virtual bool IsConfigFetchedSucceed() const = 0;
    virtual void Initialize() = 0; // begins to fetch, until the values are there
    // What the service holds, also from an earlier run.
    virtual std::optional<std::string> FindValue(std::string_view key) const = 0;

    // Texts count at once, the others when the fetch has succeeded. What is no number gives the default; what is no truth
    // is false.
    std::string GetRemoteConfigStringValue(std::string_view key, std::string_view otherwise = "") const;
    bool GetRemoteConfigBoolValue(std::string_view key, bool otherwise) const;
    int GetRemoteConfigIntValue(std::string_view key, int otherwise) const { return Number(key, otherwise); }
    int64_t GetRemoteConfigLongValue(std::string_view key, int64_t otherwise) const { return Number(key, otherwise); }
    float GetRemoteConfigFloatValue(std::string_view key, float otherwise) const { return Number(key, otherwise); }
    double GetRemoteConfigDoubleValue(std::string_view key, double otherwise) const { return Number(key, otherwise); }

    // Done when the service has answered, also with a no.
    Task<> WhenAnswered() const { return answered.AsTask(); }

protected:
    CompletionSource<> fetched, answered;

private:
    template<class T> T Number(std::string_view key, T otherwise) const;
};

struct RemoteConfigFetchedSucceededSignal {
    IRemoteConfig* RemoteConfig = nullptr;
};

// The known values: what the game calls them, what the service does, and what they are until it answers.
struct RemoteConfig {
    std::string key, mapping, defaultValue;
    REFLECT(RemoteConfig, key, mapping, defaultValue)
};
struct RemoteConfigSetting {
    std::vector<RemoteConfig> mAdsRemoteConfigs, mMiscRemoteConfigs, mGameRemoteConfigs;
    REFLECT(RemoteConfigSetting, mAdsRemoteConfigs, mMiscRemoteConfigs, mGameRemoteConfigs)

    static RemoteConfigSetting Load(); // assets/RemoteConfigSetting.json; the keys of advertising are always there
    void AddMissingAdKeys();
    const RemoteConfig* GetRemoteConfig(std::string_view key) const; // null, with a line in the log, when it is unknown
};

// A known value, by the name that the game has for it.
struct RemoteConfigHelpers {
    static int GetIntRemoteValue(const IRemoteConfig& remote, const RemoteConfigSetting& setting, std::string_view key);
    static bool GetBoolRemoteValue(const IRemoteConfig& remote, const RemoteConfigSetting& setting,
                                   std::string_view key);
    static std::string GetStringRemoteValue(const IRemoteConfig& remote, const RemoteConfigSetting& setting,
                                            std::string_view key);
};

// The keys of advertising, and their defaults.
struct AdKey {
    std::string_view Key, Default;
};
std::span<const AdKey> AdKeys();

void InstallRemoteConfig(Container& project);

} // namespace Platform
