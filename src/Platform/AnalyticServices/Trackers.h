#pragma once
// The two services that are told what happens: one counts what players do, the other finds out which campaign has brought
// them.

#include "Platform/AnalyticServices/AnalyticServices.h"

namespace Engine {
class IAnalytics;
class IAttribution;
} // namespace Engine

namespace Platform {

struct FirebaseExtension {
    // At most 40 letters, digits and underscores, beginning with a letter, and none of the service's own. Gives all that
    // is wrong, or nothing.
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
    bool OnSpecialEvent(const TrackedEvent& event) override; // revenue of advertisements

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
    bool OnSpecialEvent(const TrackedEvent& event) override; // purchases, and revenue of advertisements

    AnalyticConfig& config;
    IAttribution& service;
};

} // namespace Platform
