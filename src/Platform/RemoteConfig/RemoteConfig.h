#pragma once
// Remote configuration: values that change without a new release.
//
//     int seconds = remote.GetRemoteConfigIntValue("interval_load_ads", 5);     // 5 until a value was fetched
//
// Values are fetched once, when the game starts or as soon as there is a network; RemoteConfigFetchedSucceededSignal
// tells when they are valid. Until then the defaults are used.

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
    virtual void Initialize() = 0; // fetches until it succeeds
    // The service's value, possibly cached by an earlier run.
    virtual std::optional<std::string> FindValue(std::string_view key) const = 0;

    // Texts are available at once, the others after the fetch. An invalid number gives the default, an invalid boolean
    // false.
    std::string GetRemoteConfigStringValue(std::string_view key, std::string_view otherwise = "") const;
    bool GetRemoteConfigBoolValue(std::string_view key, bool otherwise) const;
    int GetRemoteConfigIntValue(std::string_view key, int otherwise) const { return Number(key, otherwise); }
    int64_t GetRemoteConfigLongValue(std::string_view key, int64_t otherwise) const { return Number(key, otherwise); }
    float GetRemoteConfigFloatValue(std::string_view key, float otherwise) const { return Number(key, otherwise); }
    double GetRemoteConfigDoubleValue(std::string_view key, double otherwise) const { return Number(key, otherwise); }

    // Done when the first fetch has ended, successfully or not.
    Task<> WhenAnswered() const { return answered.AsTask(); }

protected:
    CompletionSource<> fetched, answered;

private:
    template<class T> T Number(std::string_view key, T otherwise) const;
};

struct RemoteConfigFetchedSucceededSignal {
    IRemoteConfig* RemoteConfig = nullptr;
};

// The known values: the game's key, the service's key, and the default.
struct RemoteConfig {
    std::string key, mapping, defaultValue;
    REFLECT(RemoteConfig, key, mapping, defaultValue)
};
struct RemoteConfigSetting {
    std::vector<RemoteConfig> mAdsRemoteConfigs, mMiscRemoteConfigs, mGameRemoteConfigs;
    REFLECT(RemoteConfigSetting, mAdsRemoteConfigs, mMiscRemoteConfigs, mGameRemoteConfigs)

    static RemoteConfigSetting Load(); // assets/RemoteConfigSetting.json, completed by the keys of advertisements
    void AddMissingAdKeys();
    const RemoteConfig* GetRemoteConfig(std::string_view key) const; // null, with a line in the log, when it is unknown
};

// Reads a known value by the game's key.
struct RemoteConfigHelpers {
    static int GetIntRemoteValue(const IRemoteConfig& remote, const RemoteConfigSetting& setting, std::string_view key);
    static bool GetBoolRemoteValue(const IRemoteConfig& remote, const RemoteConfigSetting& setting,
                                   std::string_view key);
    static std::string GetStringRemoteValue(const IRemoteConfig& remote, const RemoteConfigSetting& setting,
                                            std::string_view key);
};

// Keys of advertisements, and their defaults.
struct AdKey {
    std::string_view Key, Default;
};
std::span<const AdKey> AdKeys();

void InstallRemoteConfig(Container& project);

} // namespace Platform
