#pragma once
// Calls functions of the game server (cloud code), such as claiming mail attachments.
//
//     CloudCodeResult result = co_await cloud.CallModuleEndpointAsync("ZederadoziDadazi", "ClaimAllAttachments");
//     if (result.ErrorKind == CloudCodeErrorKind::AttachmentAlreadyClaimed) …
//
// Calls never throw: every failure is in the result.

#include "Engine/Async/Task.h"
#include "Engine/Data/Json.h"

namespace Engine {
class ICloudFunctions;
}

namespace Game {

enum class CloudCodeErrorKind {
    None,
    RateLimited,
    MissingScript,
    ScriptError,
    BadRequest,
    VirtualPurchaseFailed,
    MissingCloudSaveData,
    InvalidArgument,
    AttachmentAlreadyClaimed,
    NoClaimableAttachments,
    EconomyValidation,
    Network, // not used by this client
    Unknown
};

struct CloudCodeResult {
    bool IsSuccess = false;
    CloudCodeErrorKind ErrorKind = CloudCodeErrorKind::None;
    std::string Message;
    float RetryAfterSeconds = 0; // 0: not specified

    static CloudCodeResult Success() { return {.IsSuccess = true}; }
    static CloudCodeResult Failure(CloudCodeErrorKind kind, std::string message, float retryAfter = 0) {
        return {false, kind, std::move(message), retryAfter};
    }
};

class ICloudCodeService {
public:
    virtual ~ICloudCodeService() = default;
    // Calls a function that returns a status.
    virtual Task<CloudCodeResult> CallEndpointAsync(std::string endpoint, Json arguments = Json::Object()) = 0;
    // Calls a function of a module, which returns {"StatusCode", "Message", "data"}.
    virtual Task<CloudCodeResult> CallModuleEndpointAsync(std::string module, std::string function,
                                                          Json arguments = Json::Object()) = 0;
    // Ends with the latest call, or at once if there is none.
    virtual Task<> WaitForActiveCallAsync() = 0;
};

std::unique_ptr<ICloudCodeService> MakeCloudCodeService(ICloudFunctions& functions);

} // namespace Game
