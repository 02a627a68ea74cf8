#pragma once
// Analytics. An event is any record with a field list; its names are converted to snake case:
//
//     struct TutorialStep {
//         int StepId = 0;
//         REFLECT(TutorialStep, StepId)
//     };
//     analytics.Track(TutorialStep{3});                             // "tutorial_step" with "step_id"
//     analytics.UserProperties().Set("AccountLevel", level);        // sent with the next event
//
// Events tracked before Start are sent after it, in order.

#include "Engine/Async/Event.h"
#include "Engine/Async/Task.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Data/Json.h"
#include "Engine/Inject/SignalBus.h"

#include <set>

namespace Engine {
class Container;
class IDevice;
} // namespace Engine

namespace Platform {

// Copy of an event at the time of tracking.
struct TrackedEvent {
    const TypeInfo* Type = nullptr;
    std::shared_ptr<const void> Record;

    template<class T> const T* As() const { // null when it is of another type
        return Type == &TypeOf<T>() ? static_cast<const T*>(Record.get()) : nullptr;
    }
};
struct EventTrackedSignal {
    Platform::TrackedEvent TrackedEvent;
    Json ChangedProps; // user properties changed since the last event; null: none
};
struct SetUserIdSignal {
    std::string UserId;
};

// Properties of the player and his device, in memory only. Names become "user_id" and the like.
class UserProperties {
public:
    void Set(std::string_view name, Json value); // ignores null and unchanged values
    const Json& Get(std::string_view name) const;
    std::string UserId() const { return Get("UserId").AsText(); }
    Json TakeChanges(); // since the last call

    Event<std::string_view> PropertyChanged; // with the original name

private:
    Json store = Json::Object(), changed;
};

class IAnalyticServices {
public:
    virtual ~IAnalyticServices() = default;
    virtual Platform::UserProperties& UserProperties() = 0;
    virtual void Start() = 0; // further calls do nothing
    template<class Record> void Track(Record record) {
        Track(TrackedEvent{&TypeOf<Record>(), std::make_shared<const Record>(std::move(record))});
    }

protected:
    virtual void Track(TrackedEvent event) = 0;
};

// ---- Events of this module

struct GameLaunched {
    std::string InstallId;
    bool FirstLaunch = false;
    REFLECT(GameLaunched, InstallId, FirstLaunch)
};
struct SessionStarted {
    std::string InstallId;
    bool FirstLaunch = false;
    REFLECT(SessionStarted, InstallId, FirstLaunch)
};
struct Heartbeat {
    REFLECT(Heartbeat)
};
struct FocusIn {
    REFLECT(FocusIn)
};
struct FocusOut {
    REFLECT(FocusOut)
};
struct CustomEvent { // sent with its own name and values, unconverted
    std::string EventName;
    Json EventProperties;
    REFLECT(CustomEvent, EventName)
};
struct AdsRevenueEvent {
    std::string AdsRevenueSourceId, AdNetwork, AdUnit, AdFormat, Placement, Currency;
    double Revenue = 0;
    REFLECT(AdsRevenueEvent, AdsRevenueSourceId, AdNetwork, AdUnit, AdFormat, Placement, Currency, Revenue)

    static constexpr char ARSourceAppLovinMAX[] = "applovin_max_sdk";
};
struct IapTransactionDidSucceed {
    std::string Receipt, CurrencyCode, PriceSku, OfferSku, TransactionId;
    double Price = 0;
    bool Featured = false, IsTest = false;
    float Revenue = 0;
    int Quantity = 0;
    REFLECT(IapTransactionDidSucceed, Receipt, CurrencyCode, Price, Featured, IsTest, Revenue, Quantity, PriceSku,
            OfferSku, TransactionId)
};
struct AdRevenueSignal {
    Platform::AdsRevenueEvent AdsRevenueEvent;
};

// ---- Installation data, stored on the device

struct InstallationInfo {
    static std::string InstallId();        // created on first use
    static bool IsFirstLaunch();           // true in the first run only
    static std::optional<DateTime> Date(); // of the first start
};

// ---- Trackers

struct AnalyticConfig {
    bool debugMode = false;         // logs every event
    bool firebaseStrictMode = true; // drops events that break the service's naming rules
    std::string appsflyerDevKeyAndroid;
    bool appsflyerIsDebug = false;
    bool appsflyerIsEnableROI360 = false; // the service counts purchases by itself
    REFLECT(AnalyticConfig, debugMode, firebaseStrictMode, appsflyerDevKeyAndroid, appsflyerIsDebug,
            appsflyerIsEnableROI360)
};
struct AnalyticsEventCustomizationConfig {
    std::set<const TypeInfo*> IgnoreEvents;
    std::set<std::string, std::less<>> IncludeEvents;                // if not empty, only these events are sent
    std::map<std::string, std::string, std::less<>> CustomEventKeys; // replace the converted names
    template<class Record> void Ignore() { IgnoreEvents.insert(&TypeOf<Record>()); }
};

// Sends events to one service, as soon as that is ready.
class BaseTracker {
public:
    BaseTracker(SignalBus& bus, const AnalyticsEventCustomizationConfig& customization);
    virtual ~BaseTracker() = default;

protected:
    void Ready() { ready = true; }
    virtual void SetUserId(const std::string& id) = 0;
    virtual void OnChangedProps(const Json& properties) = 0;
    virtual void OnEvent(const std::string& name, const Json& parameters) = 0;
    virtual bool OnSpecialEvent(const TrackedEvent&) { return false; } // true: the event is handled

private:
    void EventTracked(const EventTrackedSignal& signal);
    std::string NameOf(std::string_view raw) const;

    const AnalyticsEventCustomizationConfig& customization;
    bool ready = false;
    Subscriptions following;
};

void InstallAnalyticServices(Container& project);

} // namespace Platform
