#pragma once
// Cloud services for the signed-in player: saved texts, functions on the game's server, and remote configuration.

#include "Engine/Base/Ordered.h"
#include "Engine/Services/Account.h"

namespace Engine {

class ICloudSave {
public:
    virtual ~ICloudSave() = default;
    virtual Task<> Save(OrderedMap<std::string, std::string> values) = 0;
    virtual Task<OrderedMap<std::string, std::string>> Load(std::vector<std::string> keys) = 0; // only keys that exist
    virtual Task<> Delete(std::string key) = 0;
    // Texts written by the studio for all players, grouped by item.
    virtual Task<OrderedMap<std::string, std::string>> LoadShared(std::string item, std::vector<std::string> keys) = 0;
};

// Calls a function on the server and returns its answer. Errors of the function arrive as ServiceError; the message may
// be a JSON text.
class ICloudFunctions {
public:
    virtual ~ICloudFunctions() = default;
    static constexpr int MissingFunction = 9002;
    virtual Task<Json> Call(std::string function, Json arguments) = 0;
    virtual Task<Json> CallModule(std::string module, std::string function, Json arguments) = 0;
};

enum class EFetch : uint8_t { None, Succeeded, Failed, Pending };
REFLECT_ENUM(EFetch, None, Succeeded, Failed, Pending)

class IRemoteConfiguration {
public:
    virtual ~IRemoteConfiguration() = default;
    virtual Task<bool> CheckDependencies() = 0; // false if the device can't run the service
    virtual Task<> Fetch() = 0;                 // finishes in any case, also after a failure
    virtual EFetch FetchStatus() const = 0;
    virtual Task<> Activate() = 0;                                           // applies the fetched values
    virtual std::optional<std::string> Find(std::string_view key) const = 0; // none if the studio has set no value
    virtual std::vector<std::string> Keys() const = 0;
};

// ---- Offline fakes

class LocalCloudSave final : public ICloudSave, public StandIn {
public:
    explicit LocalCloudSave(IAccount& account) : account(account) {}
    Task<> Save(OrderedMap<std::string, std::string> values) override;
    Task<OrderedMap<std::string, std::string>> Load(std::vector<std::string> keys) override;
    Task<> Delete(std::string key) override;
    Task<OrderedMap<std::string, std::string>> LoadShared(std::string item, std::vector<std::string> keys) override;

    static void Share(std::string_view item, std::string_view key, std::string_view text); // as the studio would

private:
    std::string Own() const; // file of the signed-in player

    IAccount& account;
};

class LocalCloudFunctions final : public ICloudFunctions, public StandIn {
public:
    // By "function" or "module/function". A ServiceError thrown here reaches the caller.
    std::map<std::string, std::function<Json(const Json& arguments)>> Functions;

    Task<Json> Call(std::string function, Json arguments) override;
    Task<Json> CallModule(std::string module, std::string function, Json arguments) override;
};

// Reads its values from "services/remote.json" in the profile folder, if the file exists.
class LocalRemoteConfiguration final : public IRemoteConfiguration, public StandIn {
public:
    LocalRemoteConfiguration() : Values(Recall("remote")) {}
    Json Values;             // an object with texts, numbers and booleans; Activate copies it
    bool IsAvailable = true; // answer of CheckDependencies

    Task<bool> CheckDependencies() override;
    Task<> Fetch() override;
    EFetch FetchStatus() const override { return status; }
    Task<> Activate() override;
    std::optional<std::string> Find(std::string_view key) const override;
    std::vector<std::string> Keys() const override;

private:
    Json fetched, active;
    EFetch status = EFetch::None;
};

} // namespace Engine
