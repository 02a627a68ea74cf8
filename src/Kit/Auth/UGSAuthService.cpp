/*
 * Signs players in through the platform's account service and mirrors the result for the game. The
 * account itself decides whether someone is signed in and under which id; state and
 * linkedProviders are local copies that must be updated after each successful call. Requests go
 * through Answer, which limits the wait and turns a timeout into a ServiceError. After a success
 * the provider list is read again first and then announced through Tell, so listeners receive the
 * current list.
 */
#include "Engine/Async/Timeout.h"
#include "Engine/Base/Log.h"
#include "Engine/Services/Account.h"
#include "Kit/Auth/AuthService.h"

namespace Kit {

namespace {

// One row ties a service's type id to a provider. The table is read both ways: TypeIdOf searches
// by provider, RefreshLinkedProviders by type id. Apple has two rows, so both ids are recognised
// when reading, but "apple.com" is the one that is sent.
struct Identity {
    std::string_view TypeId;
    AuthProvider Provider;
};
// The first row of a provider is the one used when linking.
constexpr Identity identities[] = {{"google-play-games", AuthProvider::GooglePlayGames},
                                   {"apple.com", AuthProvider::Apple},
                                   {"apple", AuthProvider::Apple},
                                   {"apple-game-center", AuthProvider::AppleGameCenter},
                                   {"unity", AuthProvider::EnginePlayerAccount}};

std::string_view TypeIdOf(AuthProvider provider) { // empty for a provider without sign-in
    auto* found = std::ranges::find(identities, provider, &Identity::Provider);
    return found == std::end(identities) ? "" : found->TypeId;
}

AccountCredential ForPlatform(const AuthCredential& credential) {
    return {std::string(TypeIdOf(credential.Provider)),
            credential.Token,
            credential.Signature,
            credential.TeamPlayerId,
            credential.PublicKeyUrl,
            credential.Salt,
            credential.Timestamp};
}

// Tells a refusal by the service from a failed request.
std::string_view WhatFailed(const ServiceError& error) {
    return error.Code == ServiceError::Unreachable ? "request failed" : "failed";
}

// The game's start waits this long for the service, then goes on without it.
constexpr double LongestAnswer = 10; // seconds

class UGSAuthService final : public IAuthService {
public:
    explicit UGSAuthService(IAccount& account) : account(account) {}

    AuthState State() const override { return state; }
    bool IsSignedIn() const override { return account.IsSignedIn(); }
    bool IsAnonymous() const override { return IsSignedIn() && linkedProviders.empty(); }
    std::string PlayerId() const override { return account.PlayerId(); }
    const std::vector<AuthProvider>& LinkedProviders() const override { return linkedProviders; }

    // Tries to restore a cached session. A failure result does not always mean an error: without a
    // session the state becomes SignedOut, and no listener is told. Only an exception leads to the
    // Error state and an announcement.
    Task<AuthResult> InitializeAsync() override {
        if (state == AuthState::Authenticated) co_return AuthResult::Success(PlayerId(), IsAnonymous(), true);
        state = AuthState::Initializing;
        try {
            if (!account.IsInitialized()) co_await Answer(account.Initialize());
            // Subscribes once the service is initialised, and before a restored session is
            // announced.
            Follow();
            if (IsSignedIn()) {
                Log::Info("[UGSAuth] Session restored.");
                co_return Enter(true);
            }
        } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
            state = AuthState::Error;
            Log::Failure(error, "[UGSAuth] Init failed: {0}");
            co_return Tell(AuthResult::Failure(error.what()));
        }
        state = AuthState::SignedOut;
        co_return AuthResult::Failure("Initialized but no cached session. Call SignInAnonymouslyAsync().");
    }

    Task<AuthResult> SignInAnonymouslyAsync() override {
        if (IsSignedIn()) co_return AuthResult::Success(PlayerId(), IsAnonymous(), true);
        // Only the first call tries to restore a session. If that brings none, or fails, the
        // anonymous sign-in below is still attempted. Such a call can wait for two answers, so up
        // to 20 seconds in total.
        if (state == AuthState::Uninitialized) {
            AuthResult restored = co_await InitializeAsync();
            if (restored.IsSuccess) co_return restored;
        }
        try {
            // Only ServiceError is caught here, which includes timeouts thanks to Answer. A
            // cancellation passes on to the caller.
            co_await Answer(account.SignInAnonymously());
        } catch (const ServiceError& error) {
            state = AuthState::Error;
            Log::Failure(error, "[UGSAuth] Anonymous sign-in {0}: {1}", WhatFailed(error));
            co_return Tell(AuthResult::Failure(error.what()));
        }
        Log::Info("[UGSAuth] Anonymous sign-in successful.");
        co_return Enter(false);
    }

    using IAuthService::SignInWithProviderAsync;
    Task<AuthResult> SignInWithProviderAsync(AuthCredential credential) override {
        const std::string name = EnumText(credential.Provider);
        // Refused before any request, since the service would otherwise get an empty type id.
        if (TypeIdOf(credential.Provider).empty())
            co_return AuthResult::Failure("Unsupported provider for sign-in: " + name);
        try {
            co_await Answer(account.SignIn(ForPlatform(credential)));
        } catch (const ServiceError& error) {
            Log::Failure(error, "[UGSAuth] Sign-in with {0} {1}: {2}", name, WhatFailed(error));
            // A failed provider sign-in leaves state and linkedProviders untouched and tells no
            // listener. An anonymous player therefore stays signed in as before.
            co_return AuthResult::Failure(error.what());
        }
        state = AuthState::Authenticated;
        RefreshLinkedProviders();
        Log::Info("[UGSAuth] Signed in with {0}.", name);
        co_return Tell(AuthResult::Success(PlayerId(), false, false));
    }

    using IAuthService::LinkAccountAsync;
    Task<LinkResult> LinkAccountAsync(AuthCredential credential) override {
        const std::string name = EnumText(credential.Provider);
        if (!IsSignedIn()) {
            Log::Warning("[UGSAuth] Cannot link account — not signed in.");
            co_return LinkResult::Failed;
        }
        if (TypeIdOf(credential.Provider).empty()) {
            Log::Error("[UGSAuth] Unsupported provider for linking: {0}", name);
            co_return LinkResult::Failed;
        }
        try {
            co_await Answer(account.Link(ForPlatform(credential)));
        } catch (const ServiceError& error) {
            // The identity belongs to another player id. This gets its own result so that the
            // caller can tell it from other failures, which return Failed.
            if (error.Code == IAccount::AlreadyLinked) {
                Log::Warning("[UGSAuth] Account already linked to another PlayerId via {0}.", name);
                co_return LinkResult::AlreadyLinked;
            }
            Log::Failure(error, "[UGSAuth] Link with {0} {1}: {2}", name, WhatFailed(error));
            co_return LinkResult::Failed;
        }
        RefreshLinkedProviders();
        Log::Info("[UGSAuth] Account linked with {0}.", name);
        Tell(AuthResult::Success(PlayerId(), false, false));
        co_return LinkResult::Success;
    }

    Task<> UnlinkAccountAsync(AuthProvider provider) override {
        if (!IsSignedIn()) {
            Log::Error("[UGSAuth] Cannot unlink — not signed in.");
            co_return;
        }
        const std::string name = EnumText(provider);
        try {
            const std::string typeId(TypeIdOf(provider));
            // A provider without a type id cannot be linked at the service, so there is no
            // request. The list is still refreshed and announced.
            if (!typeId.empty()) co_await Answer(account.Unlink(typeId));
            RefreshLinkedProviders();
            Log::Info("[UGSAuth] Unlinked {0}.", name);
            // Asks IsAnonymous after the refresh, because the removed provider may have been the
            // last one.
            Tell(AuthResult::Success(PlayerId(), IsAnonymous(), false));
        } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
            Log::Failure(error, "[UGSAuth] Unlink {0} failed: {1}", name);
        }
    }

    Task<> SignOutAsync() override {
        // Not a coroutine: all the work is done before the method returns its task. Signing out
        // twice is harmless, as the second call ends here without telling listeners.
        if (!IsSignedIn()) return Task<>();
        account.SignOut(true);
        state = AuthState::SignedOut;
        linkedProviders.clear();
        Log::Info("[UGSAuth] Signed out.");
        OnAuthStateChanged(AuthSessionInfo());
        return Task<>();
    }

private:
    // Gives each request its own limit of LongestAnswer. The conversion matters to callers that
    // catch only ServiceError: a bare TimedOut would escape them, and WhatFailed could not report
    // it as a failed request.
    Task<> Answer(Task<> call) {
        try {
            co_await WithTimeout(call, LongestAnswer, lifetime.Token());
        } catch (const TimedOut& error) { throw ServiceError(ServiceError::Unreachable, error.what()); }
    }

    // The order counts: IsAnonymous and Tell both read linkedProviders, so the list must be
    // refreshed first.
    AuthResult Enter(bool isRestored) {
        state = AuthState::Authenticated;
        RefreshLinkedProviders();
        return Tell(AuthResult::Success(PlayerId(), IsAnonymous(), isRestored));
    }
    AuthResult Tell(AuthResult result) {
        OnAuthStateChanged(AuthSessionInfo::FromResult(result, linkedProviders));
        return result;
    }

    // Rebuilds the list from the account's identities. Type ids without a row in the table are
    // dropped, so a player with only such ids counts as anonymous.
    void RefreshLinkedProviders() {
        linkedProviders.clear();
        for (const std::string& typeId : account.Identities()) {
            auto* found = std::ranges::find(identities, typeId, &Identity::TypeId);
            if (found != std::end(identities)) linkedProviders.push_back(found->Provider);
        }
    }

    // Clearing first keeps a repeated initialisation from subscribing the same handlers twice,
    // which would log each event twice.
    void Follow() {
        following.Clear(); // the service can be initialised several times
        following += account.OnSignedIn.Subscribe([] { Log::Info("[UGSAuth] SDK Event: SignedIn."); });
        following += account.OnSignInFailed.Subscribe(
            [](const ServiceError& error) { Log::Failure(error, "[UGSAuth] SDK Event: SignInFailed. Error: {0}"); });
        // Covers sign-outs that do not come from SignOutAsync. The handler captures this, so the
        // subscription must not outlive the service.
        following += account.OnSignedOut.Subscribe([this] {
            Log::Info("[UGSAuth] SDK Event: SignedOut.");
            state = AuthState::SignedOut;
        });
        following += account.OnExpired.Subscribe(
            [] { Log::Warning("[UGSAuth] SDK Event: Session expired. Will attempt re-auth on next operation."); });
    }

    IAccount& account;
    AuthState state = AuthState::Uninitialized;
    std::vector<AuthProvider> linkedProviders;
    // Declared after state, so it is destroyed before the field that its sign-out handler writes.
    Subscriptions following;
    CancelSource lifetime;
};

} // namespace

std::unique_ptr<IAuthService> MakeUGSAuthService(IAccount& account) {
    return std::make_unique<UGSAuthService>(account);
}

} // namespace Kit
