#pragma once
// Keeps players from playing a version that the studio no longer supports, and tells them of a newer one now and then.
// The rules come from the studio while the game starts. Whatever is wrong with them, the player can play.

#include "Engine/Async/Task.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Services/Device.h"

namespace Engine {
class Container;
}

namespace Kit {

class ScreenManager;

struct AppUpdatePlatformConfig {
    std::string MinVersion, MinBuild;       // whoever has less must update
    std::string LatestVersion, LatestBuild; // whoever has less may
    std::string StoreUrl;                   // blank: the store's page of the game's own package
    REFLECT(AppUpdatePlatformConfig, MinVersion, MinBuild, LatestVersion, LatestBuild, StoreUrl)
};
struct AppUpdateConfig {
    int SoftPromptCooldownHours = 24; // between two offers of the same version; 0: at every start
    std::optional<AppUpdatePlatformConfig> Android, Ios, WebGL, Editor;
    REFLECT(AppUpdateConfig, SoftPromptCooldownHours, Android, Ios, WebGL, Editor)

    const AppUpdatePlatformConfig* GetPlatformConfig(EPlatform platform) const; // null when there are no rules for it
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

// Where the rules come from. None: the gate stands open.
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
    // Until the player answers. One who must update has no other button.
    virtual Task<AppUpdatePromptResult> ShowPromptAsync(AppUpdateDecision decision, AppUpdateTexts texts) = 0;
};

class AppUpdateGateService {
public:
    AppUpdateGateService(IAppUpdateConfigProvider& configs, IAppUpdatePromptService& prompts, IBrowser& browser)
        : configs(configs), prompts(prompts), browser(browser) {}

    // Done when the game may go on: at once, after an answer, or when the studio no longer asks for an update.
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
