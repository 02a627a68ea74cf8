/*
 * Imitates the cloud with stored JSON. Each player's texts lie under a name made from the player
 * id, and the studio's texts lie together under "shared", grouped by item. Server functions are
 * looked up in a map that tests or the game fill. Remote values pass through three stages, Values,
 * fetched and active, and only the last one is visible to Find and Keys.
 */
#include "Engine/Services/Cloud.h"

namespace Engine {

namespace {
// Leaves out keys that don't exist. The result holds copies, so callers may pass a temporary Json.
OrderedMap<std::string, std::string> Pick(const Json& texts, const std::vector<std::string>& keys) {
    OrderedMap<std::string, std::string> found;
    for (const std::string& key : keys) {
        if (const Json* text = texts.Find(key)) found[key] = text->AsText();
    }
    return found;
}
} // namespace

std::string LocalCloudSave::Own() const {
    if (!account.IsSignedIn()) throw ServiceError(ServiceError::Unreachable, "Nobody is signed in");
    return "player-" + account.PlayerId();
}

Task<> LocalCloudSave::Save(OrderedMap<std::string, std::string> values) {
    const std::string own = Own(); // read now, since another player may have signed in before the answer
    co_await Reply();
    // Read after the wait, with no suspension before the write, so overlapping calls don't lose
    // each other's keys. Saving a=1 over a=0, b=2 leaves a=1, b=2.
    Json texts = RecallFromCloud(own);
    for (auto& [key, text] : values) texts[key] = text;
    RememberInCloud(own, texts);
}

Task<OrderedMap<std::string, std::string>> LocalCloudSave::Load(std::vector<std::string> keys) {
    const std::string own = Own();
    co_await Reply();
    co_return Pick(RecallFromCloud(own), keys);
}

Task<> LocalCloudSave::Delete(std::string key) {
    const std::string own = Own();
    co_await Reply();
    Json texts = RecallFromCloud(own);
    texts.Remove(key);
    RememberInCloud(own, texts);
}

Task<OrderedMap<std::string, std::string>> LocalCloudSave::LoadShared(std::string item, std::vector<std::string> keys) {
    co_await Reply();
    co_return Pick(RecallFromCloud("shared")[item], keys);
}

void LocalCloudSave::Share(std::string_view item, std::string_view key, std::string_view text) {
    Json items = RecallFromCloud("shared");
    Json& own = items[item];
    // The first text of a new item finds null here and needs an object to go into.
    if (own.IsNull()) own = Json::Object();
    own[key] = text;
    RememberInCloud("shared", items);
}

Task<Json> LocalCloudFunctions::Call(std::string function, Json arguments) {
    co_await Reply();
    auto found = Functions.find(function);
    // Checked after Reply, so a service that is set to fail reports its own error first.
    if (found == Functions.end()) throw ServiceError(MissingFunction, "There is no function " + function);
    co_return found->second(arguments);
}

Task<Json> LocalCloudFunctions::CallModule(std::string module, std::string function, Json arguments) {
    // Module "shop" and function "buy" are found under "shop/buy".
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
        // A copy: later changes to Values need another Fetch and Activate to show. After a
        // failure, the values fetched before remain.
        fetched = Values;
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
    // Numbers and booleans become text too, so callers get one type and parse it themselves.
    return value->IsText() ? value->AsText() : value->ToText();
}

std::vector<std::string> LocalRemoteConfiguration::Keys() const {
    std::vector<std::string> keys;
    for (auto& member : active.Members()) keys.push_back(member.Name);
    return keys;
}

} // namespace Engine
