#pragma once
// Authentication. Every player has an anonymous account; linking it to an identity (Apple, Google …) moves it to other
// devices.
//
//     co_await auth.SignInAnonymouslyAsync();
//     LinkResult result = co_await auth.LinkAccountAsync(AuthProvider::Apple, token);
//     if (result == LinkResult::AlreadyLinked) …            // the identity belongs to another player
//
// Playing needs no account: without a network the game goes on, signed out. Changes are signalled by
// AuthStateChangedSignal.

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

enum class LinkResult { Success, AlreadyLinked, Failed }; // AlreadyLinked: the identity belongs to another player

struct AuthResult {
    bool IsSuccess = false;
    std::string PlayerId;
    bool IsAnonymous = false; // no identity is linked
    std::string ErrorMessage;
    bool IsSessionRestored = false; // signed in since an earlier run

    static AuthResult Success(std::string playerId, bool isAnonymous, bool isSessionRestored) {
        return {true, std::move(playerId), isAnonymous, "", isSessionRestored};
    }
    static AuthResult Failure(std::string message) { return {.ErrorMessage = std::move(message)}; }
};

// Token and data from the identity provider.
struct AuthCredential {
    AuthProvider Provider = AuthProvider::Anonymous;
    std::string Token;
    std::string Signature, TeamPlayerId, PublicKeyUrl, Salt; // Apple Game Center only, like Timestamp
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

// Nothing here throws: errors of the service are logged, and stand in the results.
class IAuthService {
public:
    virtual ~IAuthService() = default;
    virtual AuthState State() const = 0;
    virtual bool IsSignedIn() const = 0;
    virtual bool IsAnonymous() const = 0;
    virtual std::string PlayerId() const = 0; // empty when signed out
    virtual const std::vector<AuthProvider>& LinkedProviders() const = 0;

    virtual Task<AuthResult> InitializeAsync() = 0; // restores the session of the last run, if there is one
    virtual Task<AuthResult> SignInAnonymouslyAsync() = 0;
    virtual Task<AuthResult> SignInWithProviderAsync(AuthCredential credential) = 0; // as that identity's player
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

// Implementation for the cloud platform.
std::unique_ptr<IAuthService> MakeUGSAuthService(IAccount& account);
// Offline fake for development: a made-up player.
std::unique_ptr<IAuthService> MakeEditorAuthService(const std::string& deviceId);

void InstallAuth(Container& project);

} // namespace Kit
