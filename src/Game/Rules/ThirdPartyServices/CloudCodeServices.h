#pragma once
// What only the game's own server may decide, such as whether a mail's presents were taken already.
//
//     CloudCodeResult result = co_await cloud.CallModuleEndpointAsync("ZederadoziDadazi", "ClaimAllAttachments");
//     if (result.ErrorKind == CloudCodeErrorKind::AttachmentAlreadyClaimed) …
//
// Nothing is thrown: whatever goes wrong is told in the result.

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
    Network, // never told by this client
    Unknown
};

struct CloudCodeResult {
    bool IsSuccess = false;
    CloudCodeErrorKind ErrorKind = CloudCodeErrorKind::None;
    std::string Message;
    float RetryAfterSeconds = 0; // 0: the server did not say

    static CloudCodeResult Success() { return {.IsSuccess = true}; }
    static CloudCodeResult Failure(CloudCodeErrorKind kind, std::string message, float retryAfter = 0) {
        return {false, kind, std::move(message), retryAfter};
    }
};

class ICloudCodeService {
public:
    virtual ~ICloudCodeService() = default;
    // A function that answers with a status.
    virtual Task<CloudCodeResult> CallEndpointAsync(std::string endpoint, Json arguments = Json::Object()) = 0;
    // A function of a module, which answers with {"StatusCode", "Message", "data"}.
    virtual Task<CloudCodeResult> CallModuleEndpointAsync(std::string module, std::string function,
                                                          Json arguments = Json::Object()) = 0;
    // Done when the latest call is; at once when there is none.
    virtual Task<> WaitForActiveCallAsync() = 0;
};

std::unique_ptr<ICloudCodeService> MakeCloudCodeService(ICloudFunctions& functions);

} // namespace Game
