#pragma once
// What the cloud platform does for a player who is signed in: it keeps texts for him, runs functions of the game's own
// server, and hands out values that the studio changes without a new release.

#include "Engine/Base/Ordered.h"
#include "Engine/Services/Account.h"

namespace Engine {

class ICloudSave {
public:
    virtual ~ICloudSave() = default;
    virtual Task<> Save(OrderedMap<std::string, std::string> values) = 0;
    virtual Task<OrderedMap<std::string, std::string>> Load(std::vector<std::string> keys) = 0; // those that are there
    virtual Task<> Delete(std::string key) = 0;
    // Texts that the studio writes for all players, by the item they belong to.
    virtual Task<OrderedMap<std::string, std::string>> LoadShared(std::string item, std::vector<std::string> keys) = 0;
};

// Answers are whatever the function gives; its own errors come as ServiceError, with a JSON text as message if it sent
// one.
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
    virtual Task<bool> CheckDependencies() = 0; // false: the device cannot run the service
    virtual Task<> Fetch() = 0;                 // ends when it is over, well or not
    virtual EFetch FetchStatus() const = 0;
    virtual Task<> Activate() = 0;                                           // what was fetched counts from now on
    virtual std::optional<std::string> Find(std::string_view key) const = 0; // none when the studio has set nothing
    virtual std::vector<std::string> Keys() const = 0;
};

// ---------------------------------------------------------------------------------------------------------------------

class LocalCloudSave final : public ICloudSave, public StandIn {
public:
    explicit LocalCloudSave(IAccount& account) : account(account) {}
    Task<> Save(OrderedMap<std::string, std::string> values) override;
    Task<OrderedMap<std::string, std::string>> Load(std::vector<std::string> keys) override;
    Task<> Delete(std::string key) override;
    Task<OrderedMap<std::string, std::string>> LoadShared(std::string item, std::vector<std::string> keys) override;

    static void Share(std::string_view item, std::string_view key, std::string_view text); // as the studio does it

private:
    std::string Own() const; // the file of the player who is signed in

    IAccount& account;
};

class LocalCloudFunctions final : public ICloudFunctions, public StandIn {
public:
    // By "function" or "module/function". One that throws a ServiceError fails with it.
    std::map<std::string, std::function<Json(const Json& arguments)>> Functions;

    Task<Json> Call(std::string function, Json arguments) override;
    Task<Json> CallModule(std::string module, std::string function, Json arguments) override;
};

// Its values stand in "services/remote.json" of the player's folder, if somebody has put them there.
class LocalRemoteConfiguration final : public IRemoteConfiguration, public StandIn {
public:
    LocalRemoteConfiguration() : Values(Recall("remote")) {}
    Json Values;             // an object of texts, numbers and truths; activated ones are a copy
    bool IsAvailable = true; // what the check of dependencies says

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
