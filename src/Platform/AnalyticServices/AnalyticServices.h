#pragma once
// Tells the studio what players do. An event is any record with a field list; its name and its members become the names
// that the services know:
//
//     struct TutorialStep {
//         int StepId = 0;
//         REFLECT(TutorialStep, StepId)
//     };
//     analytics.Track(TutorialStep{3});                             // "tutorial_step" with "step_id"
//     analytics.UserProperties().Set("AccountLevel", level);        // goes with the next event
//
// Everything waits until Start was called. What was tracked before comes after it, in its order.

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

// An event as it was when it was told.
struct TrackedEvent {
    const TypeInfo* Type = nullptr;
    std::shared_ptr<const void> Record;

    template<class T> const T* As() const { // null when it is something else
        return Type == &TypeOf<T>() ? static_cast<const T*>(Record.get()) : nullptr;
    }
};
struct EventTrackedSignal {
    Platform::TrackedEvent TrackedEvent;
    Json ChangedProps; // of the player, since the last event; null when nothing has changed
};
struct SetUserIdSignal {
    std::string UserId;
};

// What is known of the player and his device, in memory only. Names turn into "user_id" and the like.
class UserProperties {
public:
    void Set(std::string_view name, Json value); // null changes nothing, and neither does what is there already
    const Json& Get(std::string_view name) const;
    std::string UserId() const { return Get("UserId").AsText(); }
    Json TakeChanges(); // since the last time

    Event<std::string_view> PropertyChanged; // with the name as it was given

private:
    Json store = Json::Object(), changed;
};

class IAnalyticServices {
public:
    virtual ~IAnalyticServices() = default;
    virtual Platform::UserProperties& UserProperties() = 0;
    virtual void Start() = 0; // once
    template<class Record> void Track(Record record) {
        Track(TrackedEvent{&TypeOf<Record>(), std::make_shared<const Record>(std::move(record))});
    }

protected:
    virtual void Track(TrackedEvent event) = 0;
};

// ---- What the core itself tells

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
struct CustomEvent { // sent under its own name, as it is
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

// ---- The installation, as the device remembers it

struct InstallationInfo {
    static std::string InstallId();        // made when it is first asked for
    static bool IsFirstLaunch();           // true once in the life of an installation
    static std::optional<DateTime> Date(); // of the first start
};

// ---- Who passes events on

struct AnalyticConfig {
    bool debugMode = false;         // every event goes to the log
    bool firebaseStrictMode = true; // what breaks the service's rules for names is not sent
    std::string appsflyerDevKeyAndroid;
    bool appsflyerIsDebug = false;
    bool appsflyerIsEnableROI360 = false; // the service counts purchases by itself
    REFLECT(AnalyticConfig, debugMode, firebaseStrictMode, appsflyerDevKeyAndroid, appsflyerIsDebug,
            appsflyerIsEnableROI360)
};
struct AnalyticsEventCustomizationConfig {
    std::set<const TypeInfo*> IgnoreEvents;
    std::set<std::string, std::less<>> IncludeEvents;                // if there are any, only these go out
    std::map<std::string, std::string, std::less<>> CustomEventKeys; // other names than the usual ones, for both
    template<class Record> void Ignore() { IgnoreEvents.insert(&TypeOf<Record>()); }
};

// One service. It hears of events as soon as it is ready, and never if it cannot be.
class BaseTracker {
public:
    BaseTracker(SignalBus& bus, const AnalyticsEventCustomizationConfig& customization);
    virtual ~BaseTracker() = default;

protected:
    void Ready() { ready = true; }
    virtual void SetUserId(const std::string& id) = 0;
    virtual void OnChangedProps(const Json& properties) = 0;
    virtual void OnEvent(const std::string& name, const Json& parameters) = 0;
    virtual bool OnSpecialEvent(const TrackedEvent&) { return false; } // true: it is dealt with

private:
    void EventTracked(const EventTrackedSignal& signal);
    std::string NameOf(std::string_view raw) const;

    const AnalyticsEventCustomizationConfig& customization;
    bool ready = false;
    Subscriptions following;
};

void InstallAnalyticServices(Container& project);

} // namespace Platform
