#pragma once
// Account service: signs the player in, anonymously or with linked identities such as "apple.com".

#include "Engine/Async/Event.h"
#include "Engine/Services/StandIn.h"

namespace Engine {

// Proof of an identity from another provider. The last five fields are for Apple Game Center only.
struct AccountCredential {
    std::string TypeId; // "google-play-games", "apple.com", …
    std::string Token;
    std::string Signature, TeamPlayerId, PublicKeyUrl, Salt;
    uint64_t Timestamp = 0;
};

class IAccount {
public:
    virtual ~IAccount() = default;

    static constexpr int AlreadyLinked = 10003; // ServiceError: the identity belongs to another player

    virtual Task<> Initialize() = 0; // restores the session of the last run, if any
    virtual bool IsInitialized() const = 0;
    virtual bool IsSignedIn() const = 0;
    virtual std::string PlayerId() const = 0;                // empty while signed out
    virtual std::vector<std::string> Identities() const = 0; // type ids of the linked identities

    virtual Task<> SignInAnonymously() = 0;
    virtual Task<> SignIn(AccountCredential credential) = 0;
    virtual Task<> Link(AccountCredential credential) = 0;
    virtual Task<> Unlink(std::string typeId) = 0;
    virtual void SignOut(bool forget) = 0; // `forget`: the next anonymous sign-in creates a new player

    Event<> OnSignedIn, OnSignedOut, OnExpired;
    Event<const ServiceError&> OnSignInFailed;
};

class LocalAccount final : public IAccount, public StandIn {
public:
    LocalAccount();

    Task<> Initialize() override;
    bool IsInitialized() const override { return initialized; }
    bool IsSignedIn() const override { return signedIn; }
    std::string PlayerId() const override;
    std::vector<std::string> Identities() const override;

    Task<> SignInAnonymously() override;
    Task<> SignIn(AccountCredential credential) override;
    Task<> Link(AccountCredential credential) override;
    Task<> Unlink(std::string typeId) override;
    void SignOut(bool forget) override;

private:
    Task<> ReplyToSignIn();
    void Enter(const std::string& player);
    void RequireSession() const;

    std::string known; // the last player on this device
    bool initialized = false, signedIn = false;
};

} // namespace Engine
