/*
 * Compares the running build with configured version rules and asks the player to update when it
 * is too old. CheckForUpdateAsync fetches the rules, has AppUpdatePolicy judge them, and then
 * returns at once, offers the update a single time or repeats the prompt until the rules no longer
 * demand it. If that first check finds no rules or no store address, it ends without a prompt and
 * the game goes on. The decision carries the build, rules and address through the later steps; the
 * cooldown of optional offers is kept in Preferences between runs.
 */
#include "Kit/AppUpdate/AppUpdate.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/IgnoreCase.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Inject/Container.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/VersionComparer.h"

#include <charconv>

namespace Kit {

namespace {

// Empty text counts as blank too, since nothing is found in it either.
bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

// The address is downloaded and handed to the system: only web pages and the phone's own store are allowed.
bool IsSafeAddress(std::string_view address) {
    const std::string lower = Lower(address.substr(0, 9));
    const bool isKnown =
        lower.starts_with("https://") || lower.starts_with("http://") || lower.starts_with("market://");
    return isKnown && std::ranges::all_of(address, [](char c) { return c > ' ' && c < 127 && c != '"' && c != '\''; });
}

// A configured address wins. A refused one is logged and treated like a blank one: Android falls
// back to the store page of its package, other platforms get an empty string, which
// CheckForUpdateAsync reports as a ConfigError.
std::string StoreAddress(const AppUpdatePlatformConfig& rules, const BuildInformation& build) {
    if (!IsBlank(rules.StoreUrl)) {
        if (IsSafeAddress(rules.StoreUrl)) return rules.StoreUrl;
        Log::Error("[AppUpdate] \"{0}\" is no address of a store.", rules.StoreUrl);
    }
    bool hasStore = build.Platform == EPlatform::Android && !IsBlank(build.PackageIdentifier);
    return hasStore ? "market://details?id=" + build.PackageIdentifier : "";
}

AppUpdateTexts TextsFor(const AppUpdateDecision& decision) {
    auto text = [](std::string_view key, std::string_view fallback) {
        std::string found = StringTables::Find(DefaultTable, key);
        // A result equal to the key is treated as a missing translation, so the player sees the
        // English fallback and not the key.
        return IsBlank(found) || found == key ? std::string(fallback) : found;
    };
    AppUpdateTexts texts;
    if (decision.IsForceUpdate()) {
        texts.Title = text("app_update_force_title", "Update Required");
        texts.Message =
            text("app_update_force_message", "A new version is required to continue playing.\n Please update "
                                             "the game to keep playing.");
    } else {
        texts.Title = text("app_update_optional_title", "Update Available");
        texts.Message =
            text("app_update_optional_message", "A new version is available. Update now for the latest fixes "
                                                "and improvements, or continue playing for now.");
    }
    texts.UpdateButton = text("app_update_button_update", "Update");
    texts.LaterButton = text("app_update_button_later", "Later");
    return texts;
}

void LogDecision(const AppUpdateDecision& decision) {
    // Evaluate fills PlatformConfig only when there is something to update, so for a decision of
    // None the rule fields are logged empty.
    const AppUpdatePlatformConfig rules = decision.PlatformConfig.value_or(AppUpdatePlatformConfig());
    Log::Info("[AppUpdate] Decision={0}; Platform={1}; CurrentVersion='{2}'; CurrentBuild='{3}'; MinVersion='{4}'; "
              "MinBuild='{5}'; LatestVersion='{6}'; LatestBuild='{7}'; Reason='{8}'",
              EnumText(decision.Type), EnumText(decision.BuildInfo.Platform), decision.BuildInfo.Version,
              decision.BuildInfo.BuildNumber, rules.MinVersion, rules.MinBuild, rules.LatestVersion, rules.LatestBuild,
              decision.Reason);
}

// ---- Cooldown: each version is offered once in `SoftPromptCooldownHours`

std::string CooldownKey(const AppUpdateDecision& decision) {
    // Platform, version and build are all part of the key: after "Later" for 1.3.0, an offer of
    // 1.4.0 is not held back. Changing this format would forget the cooldowns already stored.
    // PlatformConfig must be set, which holds for optional and forced decisions.
    return Format("VozoZiveredevo.AppUpdate.OptionalPromptNextUtcTicks.{0}.{1}_{2}",
                  EnumText(decision.BuildInfo.Platform), decision.PlatformConfig->LatestVersion,
                  decision.PlatformConfig->LatestBuild);
}
bool IsCoolingDown(const AppUpdateDecision& decision) {
    if (decision.Config->SoftPromptCooldownHours <= 0) return false;
    const std::string text = Preferences::Shared().GetText(CooldownKey(decision));
    int64_t until = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), until);
    // The whole text must be a number. Empty or damaged text such as "12x" counts as no cooldown,
    // so the worst outcome is one offer too many.
    return error == std::errc() && end == text.data() + text.size() && Clock::UtcNow().Ticks < until;
}
void CoolDown(const AppUpdateDecision& decision) {
    const int hours = decision.Config->SoftPromptCooldownHours;
    if (hours <= 0) return;
    // Stores the end of the pause, not its start: with 24 hours, an answer at noon UTC holds the
    // offer back until noon the next day. A later change of the configured hours does not move an
    // end that is already stored.
    DateTime next = Clock::UtcNow() + TimeSpan::Hours(hours);
    Preferences::Shared().Set(CooldownKey(decision), Format("{0}", next.Ticks));
    try {
        // If writing fails, the error is logged and startup goes on; the offer may then come back
        // sooner.
        Preferences::Shared().Flush();
    } catch (const Error& error) { Log::Failure(error, "{0}"); }
}

// Without rules Evaluate decides None, so with this provider the check ends with NoUpdate.
class DisabledAppUpdateConfigProvider final : public IAppUpdateConfigProvider {
    Task<std::optional<AppUpdateConfig>> GetConfigAsync() override { co_return std::nullopt; }
};

class NotificationAppUpdatePromptService final : public IAppUpdatePromptService {
public:
    explicit NotificationAppUpdatePromptService(ScreenManager& screens) : screens(screens) {}

    // Decision and texts are taken by value because the coroutine is suspended while the popup is
    // open, and references might not live that long.
    Task<AppUpdatePromptResult> ShowPromptAsync(AppUpdateDecision decision, AppUpdateTexts texts) override {
        // Both button callbacks capture a copy of this source, and the task awaited at the end
        // completes when one of them sets the answer.
        CompletionSource<AppUpdatePromptResult> answer;
        NotificationPopupModel model{texts.Title, texts.Message,
                                     decision.IsForceUpdate() ? NotificationType::Close : NotificationType::Option};
        model.OkButtonText = texts.UpdateButton;
        model.CancelButtonText = texts.LaterButton;
        model.OkAction = [answer]() mutable { answer.Set(AppUpdatePromptResult::Update); };
        model.CancelAction = [answer]() mutable { answer.Set(AppUpdatePromptResult::Later); };
        co_await screens.OpenScreen<NotificationPopupPresenter>(model);
        co_return co_await answer.AsTask();
    }

private:
    ScreenManager& screens;
};

} // namespace

const AppUpdatePlatformConfig* AppUpdateConfig::GetPlatformConfig(EPlatform platform) const {
    // The pointer leads into this config object, so it must not be used after the config is gone.
    auto given = [](const auto& rules) { return rules ? &*rules : nullptr; };
    switch (platform) {
    case EPlatform::Android: return given(Android);
    case EPlatform::Ios: return given(Ios);
    case EPlatform::WebGL: return given(WebGL);
    case EPlatform::Editor: return given(Editor);
    case EPlatform::Other: break;
    }
    return nullptr;
}

// Judges without fetching or prompting. The minimum is tested before the latest version, because a
// build below both must be forced: with minimum 1.2.0 and latest 1.4.0, 1.1.0 is forced, 1.3.0 is
// offered the update and 1.4.0 gets no prompt.
AppUpdateDecision AppUpdatePolicy::Evaluate(const std::optional<AppUpdateConfig>& config,
                                            const BuildInformation& build) {
    AppUpdateDecision decision{.Config = config, .BuildInfo = build};
    const AppUpdatePlatformConfig* rules = config ? config->GetPlatformConfig(build.Platform) : nullptr;
    auto isBelowOne = [](const std::string& current, const std::string& rule) {
        if (IsBlank(rule) || VersionComparer::IsVersion(rule)) return VersionComparer::IsBelow(current, rule);
        Log::Error("[AppUpdate] \"{0}\" is no version like 1.2.0 and is ignored.", rule); // it could lock out everybody
        return false;
    };
    auto isBelow = [&](const std::string& version, const std::string& number) {
        // Computed before the return so that both rules are checked and a malformed one is logged
        // even when the other already decides. Being below either is enough: a build that meets
        // the version can still fail on its build number.
        const bool isOld = isBelowOne(build.Version, version);
        return isBelowOne(build.BuildNumber, number) || isOld;
    };
    if (!config) {
        decision.Reason = "Config unavailable.";
    } else if (!rules) {
        decision.Reason = "Platform config unavailable.";
    } else if (isBelow(rules->MinVersion, rules->MinBuild)) {
        decision.Type = AppUpdateDecisionType::Force;
        decision.Reason = "Below minimum supported version.";
    } else if (isBelow(rules->LatestVersion, rules->LatestBuild)) {
        decision.Type = AppUpdateDecisionType::Optional;
        decision.Reason = "Below latest recommended version.";
    } else {
        decision.Reason = "Already up to date.";
    }
    // Past this check `rules` is not null, since both update types come from branches that have
    // read it. The rules are copied, so the decision does not depend on the caller's config.
    if (decision.Type != AppUpdateDecisionType::None) {
        decision.PlatformConfig = *rules;
        decision.StoreUrl = StoreAddress(*rules, build);
    }
    return decision;
}

Task<AppUpdateGateResult> AppUpdateGateService::CheckForUpdateAsync() {
    std::optional<AppUpdateConfig> config;
    try {
        // Cancellation is passed on and not reported as a config error. Any other standard
        // exception ends the check with ConfigError, so the caller can go on.
        config = co_await configs.GetConfigAsync();
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Failure(error, "[AppUpdate] Failed to load config: {0}");
        co_return AppUpdateGateResult{AppUpdateGateStatus::ConfigError, {}, "Failed to load config."};
    }
    AppUpdateDecision decision = AppUpdatePolicy::Evaluate(config, BuildInformation::Current());
    LogDecision(decision);
    // A provider that returns null ends up here as NoUpdate, unlike one that throws.
    if (decision.Type == AppUpdateDecisionType::None) {
        Log::Info("[AppUpdate] No update prompt. {0}", decision.Reason);
        co_return AppUpdateGateResult{AppUpdateGateStatus::NoUpdate, decision, decision.Reason};
    }
    // Tested before the forced branch: Insist would otherwise repeat a prompt whose button leads
    // nowhere.
    if (decision.StoreUrl.empty()) {
        Log::Error("[AppUpdate] Update required but store URL is empty. Continuing to avoid trapping the player.");
        co_return AppUpdateGateResult{AppUpdateGateStatus::ConfigError, decision, "Missing store URL."};
    }
    if (decision.IsForceUpdate()) co_return co_await Insist(decision);
    co_return co_await Offer(decision);
}

// Only optional updates look at the cooldown; a forced one is shown regardless of it.
Task<AppUpdateGateResult> AppUpdateGateService::Offer(AppUpdateDecision decision) {
    if (IsCoolingDown(decision)) {
        co_return AppUpdateGateResult{AppUpdateGateStatus::OptionalSkippedByCooldown, decision,
                                      "Optional prompt cooldown is active."};
    }
    const AppUpdateTexts texts = TextsFor(decision);
    const AppUpdatePromptResult answer = co_await prompts.ShowPromptAsync(decision, texts);
    // Starts after either answer, but not before one: if the game is closed with the popup open,
    // the offer returns at the next start. It is stored before the store opens, as the player may
    // not come back from there to this run.
    CoolDown(decision);
    if (answer == AppUpdatePromptResult::Update) OpenStore(decision.StoreUrl);
    co_return AppUpdateGateResult{AppUpdateGateStatus::OptionalShown, decision, "Optional update prompt shown."};
}

// Shows the prompt, asks for fresh rules and starts over while they still force the update.
// Relaxing the rules in the configuration therefore frees a waiting player without a restart.
Task<AppUpdateGateResult> AppUpdateGateService::Insist(AppUpdateDecision decision) {
    while (true) {
        const AppUpdateTexts texts = TextsFor(decision);
        const AppUpdatePromptResult answer = co_await prompts.ShowPromptAsync(decision, texts);
        if (answer == AppUpdatePromptResult::Update) {
            OpenStore(decision.StoreUrl);
            // Leaves a pause after opening the store before the rules are fetched and the prompt
            // can return. The token ties the wait to this service's lifetime.
            co_await Delay(1, lifetime.Token());
        }
        std::optional<AppUpdateDecision> next = co_await Refresh();
        // Unlike in the first check, a failed fetch does not let the player through: the last
        // known decision stays and is shown again.
        if (!next) {
            Log::Warning("[AppUpdate] Could not refresh the force-update decision. Keeping the existing gate active.");
        } else if (!next->IsForceUpdate()) {
            Log::Info("[AppUpdate] Force-update requirement cleared after refreshing config. Continuing startup.");
            // Also reached when the update has become merely optional; no offer follows in this
            // run.
            co_return AppUpdateGateResult{AppUpdateGateStatus::NoUpdate, next, "Force-update requirement cleared."};
        } else {
            // The next prompt and store address follow the refreshed rules.
            decision = *next;
        }
    }
}

Task<std::optional<AppUpdateDecision>> AppUpdateGateService::Refresh() {
    try {
        std::optional<AppUpdateConfig> config = co_await configs.GetConfigAsync();
        // Null means "unknown" to Insist. Evaluating a missing config would give None and lift the
        // gate. A config that merely has no rules for this platform does give None, and does lift
        // it.
        if (!config) co_return std::nullopt;
        AppUpdateDecision decision = AppUpdatePolicy::Evaluate(config, BuildInformation::Current());
        LogDecision(decision);
        co_return decision;
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Failure(error, "[AppUpdate] Failed to refresh force-update decision: {0}");
        co_return std::nullopt;
    }
}

// A browser error is logged and not passed on, so Insist keeps looping and Offer still returns its
// result.
void AppUpdateGateService::OpenStore(const std::string& address) {
    try {
        browser.Open(address);
    } catch (const std::exception& error) {
        Log::Error("[AppUpdate] Failed to open store URL '{0}': {1}", address, error.what());
    }
}

// The gate service takes both interfaces by reference, and also needs an IBrowser; the prompt
// service needs a ScreenManager.
void InstallAppUpdate(Container& project) {
    project.Bind<IAppUpdateConfigProvider>().To<DisabledAppUpdateConfigProvider>();
    project.Bind<IAppUpdatePromptService>().To<NotificationAppUpdatePromptService>();
    project.Bind<AppUpdateGateService>();
}

} // namespace Kit
