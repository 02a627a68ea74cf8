/*
 * Answers for cloud saves, cloud functions and remote configuration from local data, each
 * operation after awaiting its reply. Saves lie in one document with a member for each player id,
 * which is written back after each change. Configuration takes two steps: Fetch copies Values to
 * `fetched`, Activate copies that to `active`, and only the latter is read by Find and Keys.
 */
#include "Engine/Outside/Cloud.h"

namespace Engine {

Json& LocalCloudSave::Own() {
    if (!account.IsSignedIn()) throw ServiceError(ServiceError::Unreachable, "Nobody is signed in");
    return players[account.PlayerId()];
}

Task<> LocalCloudSave::Save(OrderedMap<std::string, std::string> values) {
    co_await Reply();
    // Own checks the session for each value, so an empty map is accepted even when nobody is
    // signed in.
    for (auto& [key, text] : values) Own()[key] = text;
    Remember("cloud", players);
}

Task<OrderedMap<std::string, std::string>> LocalCloudSave::Load(std::vector<std::string> keys) {
    co_await Reply();
    OrderedMap<std::string, std::string> found;
    for (const std::string& key : keys) {
        // Keys without a value are left out of the result rather than reported.
        if (const Json* text = Own().Find(key)) found[key] = text->AsText();
    }
    co_return found;
}

Task<> LocalCloudSave::Delete(std::string key) {
    co_await Reply();
    Own().Remove(key);
    Remember("cloud", players);
}

Task<Json> LocalCloudFunctions::Call(std::string function, Json arguments) {
    co_await Reply();
    auto found = Functions.find(function);
    if (found == Functions.end()) throw ServiceError(MissingFunction, "There is no function " + function);
    co_return found->second(arguments);
}

Task<Json> LocalCloudFunctions::CallModule(std::string module, std::string function, Json arguments) {
    // Modules share the table of plain functions: module "shop" and function "buy" look up
    // "shop/buy".
    return Call(module + "/" + function, std::move(arguments));
}

Task<bool> LocalRemoteConfiguration::CheckDependencies() {
    co_await Reply();
    co_return IsAvailable;
}

Task<> LocalRemoteConfiguration::Fetch() {
    status = EFetch::Pending;
    try {
        co_await Reply();
        fetched = Values;
        // A service error ends up in the status instead of reaching the caller, and `fetched`
        // keeps what the last successful fetch brought. If the reply never comes, the status stays
        // Pending.
        status = EFetch::Succeeded;
    } catch (const ServiceError&) { status = EFetch::Failed; }
}

Task<> LocalRemoteConfiguration::Activate() {
    co_await Reply();
    active = fetched;
}

std::optional<std::string> LocalRemoteConfiguration::Find(std::string_view key) const {
    const Json* value = active.Find(key);
    if (!value) return std::nullopt;
    // Text is returned as it is; other values are written out as text.
    return value->IsText() ? value->AsText() : value->ToText();
}

std::vector<std::string> LocalRemoteConfiguration::Keys() const {
    std::vector<std::string> keys;
    for (auto& member : active.Members()) keys.push_back(member.Name);
    return keys;
}

} // namespace Engine
