#pragma once
// Forced and optional update prompt, by rules from remote configuration. They are fetched while the game starts;
// whatever is wrong with them, the player can play.

#include "Engine/Async/Task.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Services/Device.h"

namespace Engine {
class Container;
}

namespace Kit {

class ScreenManager;

struct AppUpdatePlatformConfig {
    std::string MinVersion, MinBuild;       // older versions must update
    std::string LatestVersion, LatestBuild; // older versions are offered the update
    std::string StoreUrl;                   // empty: the store page of the game's package
    REFLECT(AppUpdatePlatformConfig, MinVersion, MinBuild, LatestVersion, LatestBuild, StoreUrl)
};
struct AppUpdateConfig {
    int SoftPromptCooldownHours = 24; // between two offers of the same version; 0: at every start
    std::optional<AppUpdatePlatformConfig> Android, Ios, WebGL, Editor;
    REFLECT(AppUpdateConfig, SoftPromptCooldownHours, Android, Ios, WebGL, Editor)

    const AppUpdatePlatformConfig* GetPlatformConfig(EPlatform platform) const; // null: no rules for this platform
};

enum class AppUpdateDecisionType { None, Optional, Force };
REFLECT_ENUM(AppUpdateDecisionType, None, Optional, Force)
struct AppUpdateDecision {
    AppUpdateDecisionType Type = AppUpdateDecisionType::None;
    std::optional<AppUpdateConfig> Config;
    std::optional<AppUpdatePlatformConfig> PlatformConfig;
    BuildInformation BuildInfo;
    std::string StoreUrl, Reason;

    bool IsForceUpdate() const { return Type == AppUpdateDecisionType::Force; }
    bool IsOptionalUpdate() const { return Type == AppUpdateDecisionType::Optional; }
};
struct AppUpdatePolicy {
    static AppUpdateDecision Evaluate(const std::optional<AppUpdateConfig>& config, const BuildInformation& build);
};

enum class AppUpdateGateStatus { NoUpdate, OptionalSkippedByCooldown, OptionalShown, ConfigError };
struct AppUpdateGateResult {
    AppUpdateGateStatus Status = AppUpdateGateStatus::NoUpdate;
    std::optional<AppUpdateDecision> Decision;
    std::string Message;
};

// Source of the rules. Null: no update check.
class IAppUpdateConfigProvider {
public:
    virtual ~IAppUpdateConfigProvider() = default;
    virtual Task<std::optional<AppUpdateConfig>> GetConfigAsync() = 0;
};

struct AppUpdateTexts {
    std::string Title, Message, UpdateButton, LaterButton;
};
enum class AppUpdatePromptResult { Later, Update };
class IAppUpdatePromptService {
public:
    virtual ~IAppUpdatePromptService() = default;
    // Waits for the player's answer. A forced update has no other button.
    virtual Task<AppUpdatePromptResult> ShowPromptAsync(AppUpdateDecision decision, AppUpdateTexts texts) = 0;
};

class AppUpdateGateService {
public:
    AppUpdateGateService(IAppUpdateConfigProvider& configs, IAppUpdatePromptService& prompts, IBrowser& browser)
        : configs(configs), prompts(prompts), browser(browser) {}

    // Done when the game may go on: at once, after an answer, or when the update is no longer required.
    Task<AppUpdateGateResult> CheckForUpdateAsync();

private:
    Task<AppUpdateGateResult> Offer(AppUpdateDecision decision);
    Task<AppUpdateGateResult> Insist(AppUpdateDecision decision);
    Task<std::optional<AppUpdateDecision>> Refresh();
    void OpenStore(const std::string& address);

    IAppUpdateConfigProvider& configs;
    IAppUpdatePromptService& prompts;
    IBrowser& browser;
    CancelSource lifetime;
};

void InstallAppUpdate(Container& project);

} // namespace Kit
