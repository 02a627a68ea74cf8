/*
 * Passes events on to Firebase and to the attribution service. BaseTracker calls the overrides
 * here once Ready was called: changed properties first, then OnSpecialEvent, and OnEvent for
 * whatever that did not handle. The Firebase side checks names and values before sending, and the
 * attribution side converts every value to text. Advertisement revenue gets its own field names in
 * both, purchases only in the second.
 */
#include "Platform/AnalyticServices/Trackers.h"

#include "Engine/Base/Log.h"
#include "Engine/Services/Device.h"
#include "Engine/Services/Reports.h"

namespace Platform {

namespace {

// The cast keeps the argument within the range that functions such as std::isalpha accept; a
// negative value would be undefined behaviour.
bool IsAscii(char c, int (*kind)(int)) { return c > 0 && kind(static_cast<unsigned char>(c)); }

// ToText would give a string in JSON form, with quotes. Here the text abc stays abc, and the
// number 5 becomes "5".
std::string TextOf(const Json& value) { return value.IsText() ? value.AsText() : value.ToText(); }

// The attribution service accepts texts only.
Json AsTexts(const Json& values) {
    // Null members stay null and don't become the text "null".
    Json texts = Json::Object();
    for (const JsonMember& member : values.Members())
        texts[member.Name] = member.Value.IsNull() ? Json() : Json(TextOf(member.Value));
    return texts;
}

} // namespace

// Violations add up, each later one on a new line. "2nd-try" breaks two rules: it starts with a
// digit and contains a hyphen. An empty name also gets these two messages. A name of 40 passes the
// length check, one of 41 fails.
std::string FirebaseExtension::NameError(std::string_view name) {
    std::string error;
    if (name.size() > 40) error += "Name too long";
    if (name.empty() || !IsAscii(name[0], std::isalpha)) error += "\nName must start with a letter";
    auto isFine = [](char c) { return IsAscii(c, std::isalnum) || c == '_'; };
    if (name.empty() || !std::ranges::all_of(name, isFine)) error += "\nName contains invalid characters";
    for (std::string_view reserved : {"firebase_", "google_", "ga_"}) {
        if (name.starts_with(reserved)) error += "\nName starts with reserved prefix from google";
    }
    return error;
}

std::string FirebaseExtension::ParameterValueError(const Json& value) {
    if (value.IsNull()) return "Parameter is null";
    // A text of 100 passes, one of 101 doesn't. Numbers and nested values are measured by their
    // JSON text.
    return TextOf(value).size() > 100 ? "Parameter too long" : "";
}

// ---- Analytics

FirebaseAnalyticTracker::FirebaseAnalyticTracker(SignalBus& bus, AnalyticConfig& config,
                                                 AnalyticsEventCustomizationConfig& customization, IAnalytics& service)
    : BaseTracker(bus, customization), config(config), service(service) {
    // This service needs no setup here, so events are accepted from construction on.
    Ready();
}

void FirebaseAnalyticTracker::SetUserId(const std::string& id) { service.SetUserId(id); }

void FirebaseAnalyticTracker::OnChangedProps(const Json& properties) {
    for (const JsonMember& member : properties.Members())
        service.SetUserProperty(member.Name, member.Value.ToText()); // JSON text: strings have quotes
}

void FirebaseAnalyticTracker::OnEvent(const std::string& name, const Json& all) {
    // A copy, because the caller's parameters are constant and the receipt is to be removed.
    Json parameters = all;
    parameters.Remove("receipt"); // for the attribution service only; analytics drops events with values that long
    if (std::string error = FirebaseExtension::NameError(name); !error.empty()) {
        Log::Error("Firebase: Event name error: {0} {1}", name, error);
        // In strict mode a bad name drops the whole event. Otherwise it is only logged, and the
        // event is sent as it is.
        if (config.firebaseStrictMode) return;
    }
    for (const JsonMember& member : parameters.Members()) {
        std::string error = FirebaseExtension::NameError(member.Name);
        if (!error.empty()) {
            Log::Error("Parameter name error: {0} {1}", member.Name, error);
        } else {
            error = FirebaseExtension::ParameterValueError(member.Value);
            if (!error.empty())
                Log::Error("Parameter {0} value error: {1} {2}", member.Name, member.Value.ToText(), error);
        }
        // The first faulty parameter decides: strict mode drops the event, and otherwise the check
        // ends there and the event is sent with all its parameters. Later faults aren't logged.
        if (error.empty()) continue;
        if (config.firebaseStrictMode) return;
        break;
    }
    if (config.debugMode) Log::Info("Firebase: OnEvent - {0} - {1}", name, parameters.ToText());
    service.Log(name, parameters);
}

bool FirebaseAnalyticTracker::OnSpecialEvent(const TrackedEvent& event) {
    auto* revenue = event.As<AdsRevenueEvent>();
    if (!revenue) return false;
    // Goes straight to the service, so the name checks and the debug log of OnEvent don't apply.
    // An empty currency is reported as USD.
    service.Log("ad_impression", Json::Object({{"ad_platform", revenue->AdsRevenueSourceId},
                                               {"ad_source", revenue->AdNetwork},
                                               {"ad_unit_name", revenue->AdUnit},
                                               {"ad_format", revenue->AdFormat},
                                               {"placement", revenue->Placement},
                                               {"value", revenue->Revenue},
                                               {"currency", revenue->Currency.empty() ? "USD" : revenue->Currency}}));
    return true;
}

// ---- Attribution

AppsflyerTracker::AppsflyerTracker(SignalBus& bus, AnalyticConfig& config,
                                   AnalyticsEventCustomizationConfig& customization, IAttribution& service)
    : BaseTracker(bus, customization), config(config), service(service) {
    // Without a key Ready is never called, so BaseTracker drops every event and user ID for this
    // tracker, and the game runs on without attribution.
    if (config.appsflyerDevKeyAndroid.empty()) {
        Log::Info("[BaseTracker] TrackerSetup failed for AppsflyerTracker: Appsflyer can't be initialized, Appsflyer "
                  "DevKey not found");
        return;
    }
    // The service is started before Ready, so no event can reach it earlier.
    service.Start(config.appsflyerDevKeyAndroid, BuildInformation::Current().PackageIdentifier);
    Ready();
}

void AppsflyerTracker::SetUserId(const std::string& id) { service.SetUserId(id); }

void AppsflyerTracker::OnChangedProps(const Json& properties) {
    for (const JsonMember& member : properties.Members()) service.SetUserProperty(member.Name, TextOf(member.Value));
}

void AppsflyerTracker::OnEvent(const std::string& name, const Json& parameters) {
    if (config.debugMode) Log::Info("Appsflyer: OnEvent - {0} - {1}", name, parameters.ToText());
    service.Log(name, AsTexts(parameters));
}

bool AppsflyerTracker::OnSpecialEvent(const TrackedEvent& event) {
    // With appsflyerIsEnableROI360 set, a purchase isn't handled here. It returns false at the end
    // and goes out as an ordinary event under its converted name, without the af_ fields.
    if (auto* purchase = event.As<IapTransactionDidSucceed>(); purchase && !config.appsflyerIsEnableROI360) {
        OnEvent("af_purchase", Json::Object({{"af_content_id", purchase->OfferSku},
                                             {"af_currency", purchase->CurrencyCode},
                                             {"af_price", purchase->Price},
                                             {"af_quantity", purchase->Quantity},
                                             {"af_revenue", purchase->Revenue}}));
        return true;
    }
    if (auto* revenue = event.As<AdsRevenueEvent>()) {
        // Calling OnEvent instead of the service gives these events the debug log and the
        // conversion to texts, so a revenue of 0.5 is sent as "0.5".
        OnEvent("ad_revenue", Json::Object({{"monetization_network", revenue->AdNetwork},
                                            {"mediation_network", revenue->AdsRevenueSourceId},
                                            {"currency", revenue->Currency},
                                            {"revenue", revenue->Revenue},
                                            {"ad_unit", revenue->AdUnit},
                                            {"ad_type", revenue->AdFormat},
                                            {"placement", revenue->Placement}}));
        return true;
    }
    return false;
}

} // namespace Platform
