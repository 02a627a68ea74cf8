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

    // What a stand-in remembers between runs: on the device in the player's folder, or in the cloud, which several
    // devices may share. What is in the cloud is read anew each time, since another device may have changed it.
    static Json Recall(std::string_view name) { return Read(DeviceFile(name)); }
    static void Remember(std::string_view name, const Json& state) { Write(DeviceFile(name), state); }
    static Json RecallFromCloud(std::string_view name) { return Read(CloudFile(name)); }
    static void RememberInCloud(std::string_view name, const Json& state) { Write(CloudFile(name), state); }

    // Whoever still waits when the service goes is cancelled.
    CancelSource lifetime;

private:
    static std::string DeviceFile(std::string_view name), CloudFile(std::string_view name);
    static Json Read(const std::string& path);
    static void Write(const std::string& path, const Json& state);

    CompletionSource<> silence;
};

// Where the stand-ins' cloud lies; without it, in the player's folder.
void SetCloudFolder(std::string folder);

} // namespace Engine
