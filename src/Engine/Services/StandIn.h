#pragma once
// Base class of the offline fakes for external services (accounts, cloud, store, advertisements). Each service has a
// small interface with a fake that needs no network. Answers come at least a frame later, as from the real service;
// tests and cheats control them:
//     store.Answer = EAnswer::Fails;
//     store.Failure = {1, "Declined"};

#include "Engine/Async/Task.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Data/Json.h"

namespace Engine {

// Thrown when a service fails. Codes are specific to the service.
struct ServiceError : Unavailable {
    ServiceError(int code, const std::string& message) : Unavailable(message), Code(code) {}
    int Code;

    static constexpr int Unreachable = 0;
};

enum class EAnswer : uint8_t { Succeeds, Fails, NeverComes };

class StandIn {
public:
    EAnswer Answer = EAnswer::Succeeds;
    ServiceError Failure{ServiceError::Unreachable, "The service cannot be reached"};

protected:
    // First step of every operation: continues a frame later, throws `Failure`, or never returns, depending on
    // `Answer`.
    Task<> Reply() const;

    // State kept between runs, in the profile folder or in the cloud folder, which several devices can share. Files in
    // the cloud are read on each access, since another device may have changed them.
    static Json Recall(std::string_view name) { return Read(DeviceFile(name)); }
    static void Remember(std::string_view name, const Json& state) { Write(DeviceFile(name), state); }
    static Json RecallFromCloud(std::string_view name) { return Read(CloudFile(name)); }
    static void RememberInCloud(std::string_view name, const Json& state) { Write(CloudFile(name), state); }

    // Cancels all waiting operations when the service is destroyed.
    CancelSource lifetime;

private:
    static std::string DeviceFile(std::string_view name), CloudFile(std::string_view name);
    static Json Read(const std::string& path);
    static void Write(const std::string& path, const Json& state);

    CompletionSource<> silence;
};

// Folder that plays the cloud; by default within the profile folder.
void SetCloudFolder(std::string folder);

} // namespace Engine
