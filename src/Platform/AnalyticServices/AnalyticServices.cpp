/*
 * Turns game records into signals and hands them to the trackers, which rename and filter them.
 * Track queues events until Start; after that each one is fired on the bus together with the user
 * properties changed since the previous event. A tracker forwards the properties first, then
 * offers the event to its special handler, then applies the ignore and include lists. Installation
 * ID, date and first-launch flag live in Preferences and are created on first use.
 */
#include "Platform/AnalyticServices/AnalyticServices.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Inject/Container.h"
#include "Engine/Services/Device.h"
#include "Kit/Utilities/Extensions.h"
#include "Kit/Utilities/GameConfig.h"
#include "Platform/AnalyticServices/SessionController.h"
#include "Platform/AnalyticServices/Trackers.h"

namespace Platform {

namespace {

// These texts are stored on players' devices. Changing one, even its spelling, would make existing
// installations count as new.
constexpr std::string_view FirstLaunchKey = "sdk.game_previously_lanched", InstallIdKey = "sdk.install_id",
                           InstallDateKey = "sdk.install_date";

class AnalyticServices final : public IAnalyticServices {
public:
    AnalyticServices(SignalBus& bus, IDevice& device) : bus(bus), device(device) {}

    Platform::UserProperties& UserProperties() override { return properties; }

    void Start() override {
        if (isStarted) return;
        // The qualified name is needed because the override of Track below hides the template of
        // the base class. The event isn't sent yet: isStarted is still false, so it joins the end
        // of the queue.
        IAnalyticServices::Track(GameLaunched{InstallationInfo::InstallId(), InstallationInfo::IsFirstLaunch()});
        DescribeDevice();
        // Subscribed after DescribeDevice, so the device facts don't pass through this handler.
        // They travel as changed properties with the first event sent.
        following = properties.PropertyChanged.Subscribe([this](std::string_view name) {
            if (name == "UserId") bus.Fire(SetUserIdSignal{properties.UserId()});
        });
        // Must be set before the loop, or Track would put every event back into the queue.
        // Exchanging the queue also means that the loop walks over a list nobody else can change.
        isStarted = true;
        for (TrackedEvent& event : std::exchange(waiting, {})) Track(std::move(event));
    }

protected:
    void Track(TrackedEvent event) override {
        if (!isStarted) return waiting.push_back(std::move(event));
        bus.Fire(EventTrackedSignal{std::move(event), properties.TakeChanges()});
    }

private:
    void DescribeDevice() {
        const DeviceInformation& here = device.Information();
        const BuildInformation& build = BuildInformation::Current();
        const std::pair<std::string_view, std::string_view> facts[] = {{"DeviceLanguage", here.Language},
                                                                       {"DeviceCountry", here.Country},
                                                                       {"DeviceModel", here.Model},
                                                                       {"DeviceMake", here.Make},
                                                                       {"PlatformName", "Android"},
                                                                       {"PlatformVersion", here.SystemVersion},
                                                                       {"GameVersionName", build.Version},
                                                                       {"GameVersionCode", build.BuildNumber},
                                                                       {"GameBundleId", build.PackageIdentifier}};
        for (auto& [name, value] : facts) {
            // An empty fact is left out instead of being reported as an empty text.
            if (!value.empty()) properties.Set(name, value);
        }
        properties.Set("InstallId", InstallationInfo::InstallId());
        // InstallId above has to run first, because it is what stores the date on a new
        // installation.
        if (auto date = InstallationInfo::Date()) {
            properties.Set("InstallDate", Format("{0:yyyyMMdd}", *date));
            // Milliseconds since 1970: an installation at midnight of 2 January 1970 would give
            // 86400 * 1000 = 86400000. The age below counts full days, so 1.9 days give 1.
            properties.Set("InstallTimestamp", (*date - DateTime(1970, 1, 1)).TotalSeconds() * 1000);
            properties.Set("InstallAge", static_cast<int>((Clock::UtcNow() - *date).TotalDays()));
        }
    }

    SignalBus& bus;
    IDevice& device;
    Platform::UserProperties properties;
    std::vector<TrackedEvent> waiting; // events tracked before Start
    bool isStarted = false;
    Subscription following;
};

// Some stores wrap their receipt in another JSON object.
std::string ReceiptOf(const std::string& receipt) {
    // The payload is used only if all three fields are filled. For example,
    // {"Store":"s","TransactionID":"1","Payload":"abc"} becomes abc. A receipt that isn't JSON
    // makes the parser throw and is returned as it came.
    try {
        const Json envelope = Json::Parse(receipt);
        if (envelope["Payload"].AsText().empty() || envelope["Store"].AsText().empty() ||
            envelope["TransactionID"].AsText().empty())
            return receipt;
        Log::Warning(
            "[AnalyticService BaseTracker] Wrong receipt parameter detected. Replacing it with Receipt.Payload");
        return envelope["Payload"].AsText();
    } catch (const Error&) { return receipt; }
}

} // namespace

// ---- User properties

void UserProperties::Set(std::string_view name, Json value) {
    // Both maps use the converted key, so setting a property twice between two events sends only
    // the later value. PropertyChanged comes last, because its handlers read the new value back,
    // as the one for UserId does.
    const std::string key = ToSnakeCase(name);
    if (value.IsNull() || std::as_const(store)[key] == value) return;
    store[key] = value;
    changed[key] = std::move(value);
    PropertyChanged(name);
}

const Json& UserProperties::Get(std::string_view name) const { return store[std::string_view(ToSnakeCase(name))]; }

// Leaves null behind, not an empty object; BaseTracker tests for null to skip the property update.
Json UserProperties::TakeChanges() { return std::exchange(changed, Json()); }

// ---- Installation

std::string InstallationInfo::InstallId() {
    Preferences& kept = Preferences::Shared();
    // ID and date are written together, so the date belongs to the moment this ID was created.
    if (!kept.Has(InstallIdKey)) {
        kept.Set(InstallIdKey, NewGuid());
        kept.Set(InstallDateKey, Format("{0:MM/dd/yyyy HH:mm:ss}", Clock::UtcNow()));
    }
    return kept.GetText(InstallIdKey);
}

// The first call stores the key it tests for. The answer is therefore true for one call per
// installation, and later calls get false, even in the same run.
bool InstallationInfo::IsFirstLaunch() {
    Preferences& kept = Preferences::Shared();
    if (kept.Has(FirstLaunchKey)) return false;
    kept.Set(FirstLaunchKey, 1);
    return true;
}

std::optional<DateTime> InstallationInfo::Date() {
    return DateTime::Parse(Preferences::Shared().GetText(InstallDateKey));
}

// ---- Trackers

BaseTracker::BaseTracker(SignalBus& bus, const AnalyticsEventCustomizationConfig& customization)
    : customization(customization) {
    following += bus.Subscribe<EventTrackedSignal>([this](const EventTrackedSignal& signal) { EventTracked(signal); });
    following += bus.Subscribe<SetUserIdSignal>([this](const SetUserIdSignal& signal) {
        if (ready) SetUserId(signal.UserId);
    });
}

// Serves event names and parameter names alike. CustomEventKeys is searched with the name as
// written in the code, so a replacement for StepId is listed under "StepId", not "step_id".
std::string BaseTracker::NameOf(std::string_view raw) const {
    auto own = customization.CustomEventKeys.find(raw);
    return own == customization.CustomEventKeys.end() ? ToSnakeCase(raw) : own->second;
}

// Signals that arrive before Ready are dropped, not kept for later.
void BaseTracker::EventTracked(const EventTrackedSignal& signal) {
    if (!ready) return;
    if (!signal.ChangedProps.IsNull()) OnChangedProps(signal.ChangedProps);
    TrackedEvent event = signal.TrackedEvent;
    if (auto* purchase = event.As<IapTransactionDidSucceed>()) {
        // The record is constant and shared with the other receivers of the signal, so the receipt
        // is replaced in a copy.
        auto copy = std::make_shared<IapTransactionDidSucceed>(*purchase);
        copy->Receipt = ReceiptOf(copy->Receipt);
        event.Record = copy;
    }
    // The order matters: special events are handled before the ignore list is looked at, and they
    // don't reach the include list either.
    if (OnSpecialEvent(event) || customization.IgnoreEvents.contains(event.Type)) return;

    std::string name;
    Json parameters = Json::Object();
    if (auto* custom = event.As<CustomEvent>()) {
        name = custom->EventName;
        parameters = custom->EventProperties;
    } else {
        name = NameOf(event.Type->Name);
        const Json record = ToJson(*event.Type, event.Record.get());
        for (const JsonMember& member : record.Members()) parameters[NameOf(member.Name)] = member.Value;
    }
    const auto& included = customization.IncludeEvents;
    // The include list is compared with the final name, such as "tutorial_step", or with a custom
    // event's own name.
    if (!name.empty() && (included.empty() || included.contains(name))) OnEvent(name, parameters);
}

void InstallAnalyticServices(Container& project) {
    project.DeclareSignal<EventTrackedSignal, SetUserIdSignal, AdRevenueSignal>();
    project.Bind<AnalyticConfig>().FromFactory(
        [] { return std::make_shared<AnalyticConfig>(GetGameConfig<AnalyticConfig>()); });
    project.Bind<AnalyticsEventCustomizationConfig>();
    project.Bind<IAnalyticServices>().To<AnalyticServices>();
    // Nothing in this module asks for the trackers or the session controller, so NonLazy has them
    // created anyway. Without it no tracker would subscribe to the signals declared above.
    project.Bind<FirebaseAnalyticTracker>().NonLazy();
    project.Bind<AppsflyerTracker>().NonLazy();
    project.Bind<SessionController>().NonLazy();
}

} // namespace Platform
