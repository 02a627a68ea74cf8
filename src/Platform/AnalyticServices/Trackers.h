#pragma once
// Event receivers: analytics and attribution (which campaign a player came from).

#include "Platform/AnalyticServices/AnalyticServices.h"

namespace Engine {
class IAnalytics;
class IAttribution;
} // namespace Engine

namespace Platform {

struct FirebaseExtension {
    // Rules: at most 40 letters, digits and underscores, beginning with a letter, without the service's own prefixes.
    // Returns all violations, or an empty text.
    static std::string NameError(std::string_view name);
    static std::string ParameterValueError(const Json& value); // at most 100 characters as text
};

class FirebaseAnalyticTracker final : public BaseTracker {
public:
    FirebaseAnalyticTracker(SignalBus& bus, AnalyticConfig& config, AnalyticsEventCustomizationConfig& customization,
                            IAnalytics& service);

private:
    void SetUserId(const std::string& id) override;
    void OnChangedProps(const Json& properties) override;
    void OnEvent(const std::string& name, const Json& parameters) override;
    bool OnSpecialEvent(const TrackedEvent& event) override; // advertisement revenue

    AnalyticConfig& config;
    IAnalytics& service;
};

class AppsflyerTracker final : public BaseTracker {
public:
    AppsflyerTracker(SignalBus& bus, AnalyticConfig& config, AnalyticsEventCustomizationConfig& customization,
                     IAttribution& service);

private:
    void SetUserId(const std::string& id) override;
    void OnChangedProps(const Json& properties) override;
    void OnEvent(const std::string& name, const Json& parameters) override;
    bool OnSpecialEvent(const TrackedEvent& event) override; // purchases and advertisement revenue

    AnalyticConfig& config;
    IAttribution& service;
};

} // namespace Platform
