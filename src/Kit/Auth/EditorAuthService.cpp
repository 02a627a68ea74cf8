/*
 * Stands in for a sign-in service without contacting any server: all state lives in this object.
 * InitializeAsync derives the player id from the device id, while the provider sign-in, link and
 * unlink methods edit linkedProviders. Add keeps that list free of duplicates, and Tell passes the
 * outcome to the OnAuthStateChanged listeners.
 */
#include "Engine/Base/Log.h"
#include "Kit/Auth/AuthService.h"

namespace Kit {

namespace {

constexpr std::string_view EditorPlayerIdPrefix = "editor_";

// FNV-1a over the bytes of the text, so one device id gives the same player id in every run.
// Without the cast to uint8_t, a negative char would be sign-extended and disturb the upper bits
// of the hash as well. The multiplication wraps modulo 2^32.
uint32_t HashOf(std::string_view text) {
    uint32_t hash = 2166136261;
    for (char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619;
    return hash;
}

class EditorAuthService final : public IAuthService {
public:
    explicit EditorAuthService(const std::string& deviceId) : deviceId(deviceId) {}

    AuthState State() const override { return state; }
    bool IsSignedIn() const override { return state == AuthState::Authenticated; }
    bool IsAnonymous() const override { return linkedProviders.empty(); }
    std::string PlayerId() const override { return playerId; }
    const std::vector<AuthProvider>& LinkedProviders() const override { return linkedProviders; }

    Task<AuthResult> InitializeAsync() override {
        if (state != AuthState::Uninitialized) {
            Log::Info("[EditorAuth] Already initialized.");
            co_return AuthResult::Success(playerId, IsAnonymous(), true);
        }
        Log::Info("[EditorAuth] Initializing mock auth service...");
        playerId = Format("{0}{1:X8}", EditorPlayerIdPrefix, HashOf(deviceId));
        state = AuthState::Authenticated;
        Log::Info("[EditorAuth] Mock auth complete. PlayerId: {0}", playerId);
        co_return Tell(true);
    }
    Task<AuthResult> SignInAnonymouslyAsync() override {
        if (IsSignedIn()) co_return AuthResult::Success(playerId, IsAnonymous(), true);
        // InitializeAsync returns early from any state but Uninitialized. Without this reset, a
        // sign-in after SignOutAsync would report the cleared id.
        state = AuthState::Uninitialized; // signing out has the same result
        co_return co_await InitializeAsync();
    }
    using IAuthService::SignInWithProviderAsync;
    Task<AuthResult> SignInWithProviderAsync(AuthCredential credential) override {
        Log::Info("[EditorAuth] Mock sign-in with provider: {0} (token ignored in Editor)",
                  EnumText(credential.Provider));
        Add(credential.Provider);
        co_return Tell(false);
    }
    using IAuthService::LinkAccountAsync;
    Task<LinkResult> LinkAccountAsync(AuthCredential credential) override {
        Log::Info("[EditorAuth] Mock link account: {0}", EnumText(credential.Provider));
        // A provider that is already in the list changes nothing, so no listener is told.
        if (!Add(credential.Provider)) co_return LinkResult::AlreadyLinked;
        Tell(false);
        co_return LinkResult::Success;
    }
    Task<> UnlinkAccountAsync(AuthProvider provider) override {
        Log::Info("[EditorAuth] Mock unlink account: {0}", EnumText(provider));
        std::erase(linkedProviders, provider);
        // Evaluated after the erase: losing the last provider makes the player anonymous again.
        Tell(IsAnonymous());
        co_return;
    }
    Task<> SignOutAsync() override {
        Log::Info("[EditorAuth] Mock sign out.");
        playerId.clear();
        state = AuthState::SignedOut;
        linkedProviders.clear();
        OnAuthStateChanged(AuthSessionInfo());
        co_return;
    }

private:
    bool Add(AuthProvider provider) {
        if (std::ranges::count(linkedProviders, provider)) return false;
        linkedProviders.push_back(provider);
        return true;
    }
    // Reads playerId and linkedProviders as they are now, so callers finish their changes to both
    // first.
    AuthResult Tell(bool isAnonymous) {
        AuthResult result = AuthResult::Success(playerId, isAnonymous, false);
        OnAuthStateChanged(AuthSessionInfo::FromResult(result, linkedProviders));
        return result;
    }

    std::string deviceId, playerId;
    AuthState state = AuthState::Uninitialized;
    std::vector<AuthProvider> linkedProviders;
};

} // namespace

std::unique_ptr<IAuthService> MakeEditorAuthService(const std::string& deviceId) {
    return std::make_unique<EditorAuthService>(deviceId);
}

} // namespace Kit
