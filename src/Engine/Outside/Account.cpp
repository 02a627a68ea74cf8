/*
 * Keeps the account in one Json document: "Player" is the current player, and "Identities" maps
 * keys of the form type:token to players. Operations that return a Task await the reply before
 * they read or change anything, and changes to the document are written back with Remember. Both
 * ways to sign in, and Initialize for a remembered player, end in Enter. Whether somebody is
 * signed in is held only in memory.
 */
#include "Engine/Outside/Account.h"

#include "Engine/Base/Random.h"

namespace Engine {

namespace {
std::string NewPlayer() { return Format("{0:x16}{1:x12}", Random::Shared().Next(), Random::Shared().Next() >> 16); }
std::string KeyOf(const AccountCredential& credential) { return credential.TypeId + ":" + credential.Token; }
// Cuts at the first colon, so a token may contain colons but a type id must not: "a:b:c" gives
// "a".
std::string_view TypeOfKey(std::string_view key) { return key.substr(0, key.find(':')); }
} // namespace

LocalAccount::LocalAccount() : state(Recall("account")) {}

Task<> LocalAccount::Initialize() {
    co_await Reply();
    initialized = true;
    // Tested after the wait, since a sign-in may have finished meanwhile.
    if (!signedIn && !state["Player"].AsText().empty()) Enter(state["Player"].AsText());
}

std::string LocalAccount::PlayerId() const { return signedIn ? state["Player"].AsText() : ""; }

std::vector<std::string> LocalAccount::Identities() const {
    std::vector<std::string> types;
    for (auto& [key, player] : state["Identities"].Members()) {
        if (signedIn && player == state["Player"]) types.emplace_back(TypeOfKey(key));
    }
    return types;
}

Task<> LocalAccount::ReplyToSignIn() {
    try {
        co_await Reply();
    } catch (const ServiceError& error) {
        // Listeners hear of it first; the rethrow then keeps the sign-in from reaching Enter and
        // tells its caller. Link and Unlink await Reply directly and raise no such event.
        OnSignInFailed(error);
        throw;
    }
}

void LocalAccount::Enter(const std::string& player) {
    state["Player"] = player;
    Remember("account", state);
    signedIn = true;
    OnSignedIn();
}

Task<> LocalAccount::SignInAnonymously() {
    co_await ReplyToSignIn();
    // After a sign-out that didn't forget, the same player returns.
    const std::string known = state["Player"].AsText();
    Enter(known.empty() ? NewPlayer() : known);
}

Task<> LocalAccount::SignIn(AccountCredential credential) {
    co_await ReplyToSignIn();
    Json& player = state["Identities"][KeyOf(credential)];
    if (player.IsNull()) player = NewPlayer();
    // A copy, because Enter writes to the document that the reference points into.
    const std::string name = player.AsText();
    Enter(name);
}

void LocalAccount::RequireSession() const {
    if (!signedIn) throw ServiceError(ServiceError::Unreachable, "Nobody is signed in");
}

Task<> LocalAccount::Link(AccountCredential credential) {
    co_await Reply();
    // Checked after the wait, during which the session may have ended.
    RequireSession();
    Json& player = state["Identities"][KeyOf(credential)];
    // Linking an identity again to its own player is allowed.
    if (!player.IsNull() && player != state["Player"])
        throw ServiceError(AlreadyLinked, "The identity is linked to another player");
    const std::string name = state["Player"].AsText();
    state["Identities"][KeyOf(credential)] = name;
    Remember("account", state);
}

Task<> LocalAccount::Unlink(std::string typeId) {
    co_await Reply();
    RequireSession();
    std::erase_if(state["Identities"].Members(), [&](const JsonMember& identity) {
        return TypeOfKey(identity.Name) == typeId && identity.Value == state["Player"];
    });
    Remember("account", state);
}

void LocalAccount::SignOut(bool forget) {
    if (forget) {
        // Identities stay, so a credential still leads back to its player.
        state.Remove("Player");
        Remember("account", state);
    }
    // The flag is cleared before listeners run, and a second call raises no event.
    if (std::exchange(signedIn, false)) OnSignedOut();
}

void LocalAccount::Expire() {
    if (std::exchange(signedIn, false)) OnExpired();
}

} // namespace Engine
