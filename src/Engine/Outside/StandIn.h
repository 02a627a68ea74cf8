#pragma once
// The services outside the game live in other people's programs: accounts, clouds, stores, advertisements. The game
// knows each by a small interface, and each has a stand-in here that works without a network. It answers in a later
// frame, as the real ones do, and a test or a cheat can tell it how:
//
//     store.Answer = EAnswer::Fails;
//     store.Failure = {1, "Declined"};

#include "Engine/Async/Task.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Data/Json.h"

namespace Engine {

// What a service throws when it says no. Codes are its own.
struct ServiceError : Error {
    ServiceError(int code, const std::string& message) : Error(message), Code(code) {}
    int Code;

    static constexpr int Unreachable = 0;
};

enum class EAnswer : uint8_t { Succeeds, Fails, NeverComes };

class StandIn {
public:
    EAnswer Answer = EAnswer::Succeeds;
    ServiceError Failure{ServiceError::Unreachable, "The service cannot be reached"};

protected:
    // Awaited by every operation before it does anything: a frame later it goes on, throws, or waits for good.
    Task<> Reply() const;

    // What a stand-in remembers between runs, in the player's folder.
    static Json Recall(std::string_view name);
    static void Remember(std::string_view name, const Json& state);

    // Whoever still waits when the service goes is cancelled.
    CancelSource lifetime;

private:
    CompletionSource<> silence;
};

} // namespace Engine
