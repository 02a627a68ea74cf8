/*
 * Takes in what the game reports about its players and its crashes, and gives nothing back to it.
 * The offline LocalReports turns every call into a Report, a name with JSON parameters, and
 * appends it to Calls, where Find looks it up. It answers at once and can't be made to fail,
 * unlike LocalCrashReports, which waits for Reply.
 */
#pragma once
// Write-only services: analytics, attribution, crash reports.

#include "Engine/Services/StandIn.h"

namespace Engine {

class IReports {
public:
    virtual ~IReports() = default;
    virtual void Start(const std::string& key, const std::string& applicationId) = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
    virtual void Log(const std::string& event, const Json& parameters) = 0;
};
// Separate types without members of their own, so the container can bind each to its own service.
class IAnalytics : public IReports {};   // what players do
class IAttribution : public IReports {}; // which campaign a player came from

class ICrashReports {
public:
    virtual ~ICrashReports() = default;
    virtual Task<bool> CheckDependencies() = 0;
    virtual void ReportUncaughtAsFatal(bool on) = 0;
};

// ---- Offline fakes

struct Report {
    std::string What; // "Start", "SetUserId", "SetUserProperty", or the name of an event
    Json Parameters;
};

// Stores the latest calls, for tests and the cheat menu.
template<std::derived_from<IReports> Interface> class LocalReports final : public Interface {
public:
    static constexpr size_t Most = 500;
    std::vector<Report> Calls;

    // Searches from the end. The pointer holds only until the next report, which may move or erase
    // the entries.
    const Report* Find(std::string_view what) const { // the latest call of that name
        auto found = std::find_if(Calls.rbegin(), Calls.rend(), [&](const Report& call) { return call.What == what; });
        return found == Calls.rend() ? nullptr : &*found;
    }

    void Start(const std::string& key, const std::string& applicationId) override {
        Keep("Start", Json::Object({{"Key", key}, {"ApplicationId", applicationId}}));
    }
    void SetUserId(const std::string& id) override { Keep("SetUserId", Json::Object({{"Id", id}})); }
    void SetUserProperty(const std::string& name, const std::string& value) override {
        // The property's name becomes the key, so Find("SetUserProperty") gives the latest change
        // of any property.
        Keep("SetUserProperty", Json::Object({{name, value}}));
    }
    void Log(const std::string& event, const Json& parameters) override { Keep(event, parameters); }

private:
    void Keep(std::string what, Json parameters) {
        // Drops the older half at once, so the remaining entries are moved rarely. With 500 calls
        // stored, the next one leaves 251.
        if (Calls.size() == Most) Calls.erase(Calls.begin(), Calls.begin() + Most / 2);
        Calls.push_back({std::move(what), std::move(parameters)});
    }
};
using LocalAnalytics = LocalReports<IAnalytics>;
using LocalAttribution = LocalReports<IAttribution>;

class LocalCrashReports final : public ICrashReports, public StandIn {
public:
    // IsAvailable is the answer of CheckDependencies; ReportsFatal records the last setting for
    // tests to read.
    bool IsAvailable = true, ReportsFatal = false;

    Task<bool> CheckDependencies() override {
        co_await Reply();
        co_return IsAvailable;
    }
    void ReportUncaughtAsFatal(bool on) override { ReportsFatal = on; }
};

} // namespace Engine
