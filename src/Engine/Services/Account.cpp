/*
 * Plays the account service locally, with the player's id in local memory and the identities in a
 * simulated cloud file. Each operation first waits for Reply, which may fail like a real service,
 * and then works on the stored data. `known` outlives a session, while `signedIn` tells whether
 * there is one. Successful sign-ins end in Enter, which saves the player and raises the event.
 */
#include "Engine/Services/Account.h"

#include <random>

namespace Engine {

namespace {
std::string NewPlayer() {
    std::random_device chance; // player ids must be unique across devices
    // 8 + 8 + 8 + 4 = 28 hex digits; the shift leaves 16 bits of the last number for its four
    // digits.
    return Format("{0:x8}{1:x8}{2:x8}{3:x4}", chance(), chance(), chance(), chance() >> 16);
}
std::string KeyOf(const AccountCredential& credential) { return credential.TypeId + ":" + credential.Token; }
// Cuts at the first colon, so a token may contain colons but a type id may not.
std::string_view TypeOfKey(std::string_view key) { return key.substr(0, key.find(':')); }

// Cloud file that maps identities, "type id:token", to player ids.
constexpr std::string_view IdentitiesFile = "identities";
} // namespace

LocalAccount::LocalAccount() : known(Recall("account")["Player"].AsText()) {}

Task<> LocalAccount::Initialize() {
    co_await Reply();
    initialized = true;
    // A sign-in may have finished during the wait; its session is then kept.
    if (!signedIn && !known.empty()) Enter(known);
}

// `known` may still be set after signing out, so it is hidden here.
std::string LocalAccount::PlayerId() const { return signedIn ? known : ""; }

std::vector<std::string> LocalAccount::Identities() const {
    std::vector<std::string> types;
    if (!signedIn) return types;
    const Json identities = RecallFromCloud(IdentitiesFile);
    for (auto& [key, player] : identities.Members()) {
        if (player.AsText() == known) types.emplace_back(TypeOfKey(key));
    }
    return types;
}

Task<> LocalAccount::ReplyToSignIn() {
    try {
        co_await Reply();
    } catch (const ServiceError& error) {
        // Listeners get the event, and the caller who awaits the task gets the same error.
        OnSignInFailed(error);
        throw;
    }
}

void LocalAccount::Enter(const std::string& player) {
    // Everything is stored before the event, so that handlers already see the new player.
    known = player;
    Remember("account", Json::Object({{"Player", known}}));
    signedIn = true;
    OnSignedIn();
}

Task<> LocalAccount::SignInAnonymously() {
    co_await ReplyToSignIn();
    // Returns to the last player on this device unless SignOut has forgotten him.
    const std::string player = known.empty() ? NewPlayer() : known;
    Enter(player);
}

Task<> LocalAccount::SignIn(AccountCredential credential) {
    co_await ReplyToSignIn();
    Json identities = RecallFromCloud(IdentitiesFile);
    // Reads through a const reference, so that looking up an unknown identity can't add it.
    std::string player = std::as_const(identities)[KeyOf(credential)].AsText();
    if (player.empty()) {
        // An unknown identity gets a new player, even if this device knows one; Link is the way to
        // attach it to the current player.
        identities[KeyOf(credential)] = player = NewPlayer();
        RememberInCloud(IdentitiesFile, identities);
    }
    Enter(player);
}

void LocalAccount::RequireSession() const {
    if (!signedIn) throw ServiceError(ServiceError::Unreachable, "Nobody is signed in");
}

Task<> LocalAccount::Link(AccountCredential credential) {
    co_await Reply();
    // Checked after the wait, during which the player may have signed out.
    RequireSession();
    Json identities = RecallFromCloud(IdentitiesFile);
    const std::string player = std::as_const(identities)[KeyOf(credential)].AsText();
    // Linking an identity again to the same player is no error.
    if (!player.empty() && player != known)
        throw ServiceError(AlreadyLinked, "The identity is linked to another player");
    identities[KeyOf(credential)] = known;
    RememberInCloud(IdentitiesFile, identities);
}

Task<> LocalAccount::Unlink(std::string typeId) {
    co_await Reply();
    RequireSession();
    Json identities = RecallFromCloud(IdentitiesFile);
    // Identities of the same type that belong to other players stay in the file.
    std::erase_if(identities.Members(), [&](const JsonMember& identity) {
        return TypeOfKey(identity.Name) == typeId && identity.Value.AsText() == known;
    });
    RememberInCloud(IdentitiesFile, identities);
}

void LocalAccount::SignOut(bool forget) {
    // Forgets the player on this device only. His linked identities stay in the cloud file and
    // lead back to him.
    if (forget) {
        known.clear();
        Remember("account", Json::Object());
    }
    // The flag is cleared before the event, which is raised only if there was a session.
    if (std::exchange(signedIn, false)) OnSignedOut();
}

} // namespace Engine
