#pragma once
// Who plays. Everybody has an account from the first start on, without a name or a password; a player who wants to keep
// it on another phone links it to an identity that he has elsewhere.
//
//     co_await auth.SignInAnonymouslyAsync();
//     LinkResult result = co_await auth.LinkAccountAsync(AuthProvider::Apple, token); // AlreadyLinked: …
//
// Nothing here is needed to play: without a network the game goes on, signed out. Whoever wants to hear of changes
// subscribes to AuthStateChangedSignal.

#include "Engine/Async/Event.h"
#include "Engine/Async/Task.h"
#include "Engine/Base/Reflect.h"

namespace Engine {
class Container;
class IAccount;
} // namespace Engine

namespace Kit {

enum class AuthState { Uninitialized, Initializing, SignedOut, Authenticated, Error };
REFLECT_ENUM(AuthState, Uninitialized, Initializing, SignedOut, Authenticated, Error)

enum class AuthProvider { Anonymous, GooglePlayGames, Apple, EnginePlayerAccount, AppleGameCenter };
REFLECT_ENUM(AuthProvider, Anonymous, GooglePlayGames, Apple, EnginePlayerAccount, AppleGameCenter)

enum class LinkResult { Success, AlreadyLinked, Failed }; // linked already: the identity leads to another player

struct AuthResult {
    bool IsSuccess = false;
    std::string PlayerId;
    bool IsAnonymous = false; // nothing is linked
    std::string ErrorMessage;
    bool IsSessionRestored = false; // he was signed in before

    static AuthResult Success(std::string playerId, bool isAnonymous, bool isSessionRestored) {
        return {true, std::move(playerId), isAnonymous, "", isSessionRestored};
    }
    static AuthResult Failure(std::string message) { return {.ErrorMessage = std::move(message)}; }
};

// What the other provider says of him.
struct AuthCredential {
    AuthProvider Provider = AuthProvider::Anonymous;
    std::string Token;
    std::string Signature, TeamPlayerId, PublicKeyUrl, Salt; // of Apple Game Center, like the time
    uint64_t Timestamp = 0;

    static AuthCredential FromToken(AuthProvider provider, std::string token) { return {provider, std::move(token)}; }
    static AuthCredential FromAppleGameCenter(std::string signature, std::string teamPlayerId, std::string publicKeyUrl,
                                              std::string salt, uint64_t timestamp) {
        return {AuthProvider::AppleGameCenter, signature,       signature, std::move(teamPlayerId),
                std::move(publicKeyUrl),       std::move(salt), timestamp};
    }
};

struct AuthSessionInfo {
    AuthState State = AuthState::SignedOut;
    std::string PlayerId;
    bool IsAnonymous = false;
    std::vector<AuthProvider> LinkedProviders;
    std::string ErrorMessage;

    static AuthSessionInfo FromResult(const AuthResult& result, std::vector<AuthProvider> linkedProviders = {}) {
        return {result.IsSuccess ? AuthState::Authenticated : AuthState::Error, result.PlayerId, result.IsAnonymous,
                std::move(linkedProviders), result.ErrorMessage};
    }
};
struct AuthStateChangedSignal {
    AuthSessionInfo SessionInfo;
};

struct AuthConfig {
    bool autoSignInAnonymous = true, useMockInEditor = true, migrateDefaultProfile = true;
    REFLECT(AuthConfig, autoSignInAnonymous, useMockInEditor, migrateDefaultProfile)
};

// What goes wrong with the service stands in the results, and is logged.
class IAuthService {
public:
    virtual ~IAuthService() = default;
    virtual AuthState State() const = 0;
    virtual bool IsSignedIn() const = 0;
    virtual bool IsAnonymous() const = 0;
    virtual std::string PlayerId() const = 0; // empty when nobody is signed in
    virtual const std::vector<AuthProvider>& LinkedProviders() const = 0;

    virtual Task<AuthResult> InitializeAsync() = 0; // goes on with the session of the last run, if there was one
    virtual Task<AuthResult> SignInAnonymouslyAsync() = 0;
    virtual Task<AuthResult> SignInWithProviderAsync(AuthCredential credential) = 0; // as another player
    Task<AuthResult> SignInWithProviderAsync(AuthProvider provider, std::string token) {
        return SignInWithProviderAsync(AuthCredential::FromToken(provider, std::move(token)));
    }
    virtual Task<LinkResult> LinkAccountAsync(AuthCredential credential) = 0;
    Task<LinkResult> LinkAccountAsync(AuthProvider provider, std::string token) {
        return LinkAccountAsync(AuthCredential::FromToken(provider, std::move(token)));
    }
    virtual Task<> UnlinkAccountAsync(AuthProvider provider) = 0;
    virtual Task<> SignOutAsync() = 0;

    Event<const AuthSessionInfo&> OnAuthStateChanged;
};

// On the cloud platform.
std::unique_ptr<IAuthService> MakeUGSAuthService(IAccount& account);
// Without any: a made-up player, for those who work on something else.
std::unique_ptr<IAuthService> MakeEditorAuthService(const std::string& deviceId);

void InstallAuth(Container& project);

} // namespace Kit
