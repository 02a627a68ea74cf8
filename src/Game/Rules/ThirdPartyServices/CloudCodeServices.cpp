/*
 * Turns the answer or failure of a cloud function into a CloudCodeResult. Both kinds of call go
 * through Call, which starts Finish and remembers its task as the latest; Finish awaits the answer
 * under a time limit and hands it to the reader for that kind of call. A ServiceError is sorted by
 * its code, and if a script threw it, the script's own status is read from the message text. A
 * cancellation is passed on as an exception.
 */
#include "Game/Rules/ThirdPartyServices/CloudCodeServices.h"

#include "Engine/Async/Timeout.h"
#include "Engine/Base/IgnoreCase.h"
#include "Engine/Services/Cloud.h"

#include <charconv>

namespace Game {

namespace {

using Kind = CloudCodeErrorKind;
constexpr double LongestAnswer = 15; // seconds
constexpr int BadRequest = 400, TooManyRequests = 429, RateLimit = 50, ScriptThrew = 9009;
// The status of a payload that names none. It maps to Unknown, while other unlisted numbers become
// ScriptError.
constexpr int64_t Unreadable = std::numeric_limits<int32_t>::min();

Kind KindOfScriptStatus(int64_t status) {
    switch (status) {
    case 2: return Kind::VirtualPurchaseFailed;
    case 3: return Kind::MissingCloudSaveData;
    case 4: return Kind::InvalidArgument;
    case 5: return Kind::AttachmentAlreadyClaimed;
    case 6: return Kind::NoClaimableAttachments;
    case RateLimit:
    case TooManyRequests: return Kind::RateLimited;
    case BadRequest: return Kind::BadRequest;
    case 1007: return Kind::EconomyValidation;
    case Unreadable: return Kind::Unknown;
    }
    return Kind::ScriptError;
}

// Gives 0, meaning not specified, unless the whole trimmed text is a number: " 12 " gives 12, but
// "12s" gives 0 because parsing stops before the end.
float Seconds(std::string_view text) {
    // For blank text the search returns npos, which min cuts down to the size. The next line then
    // takes an empty piece instead of starting past the end, which would throw.
    const size_t begin = std::min(text.find_first_not_of(" \t\r\n"), text.size());
    text = text.substr(begin, text.find_last_not_of(" \t\r\n") + 1 - begin);
    float seconds = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), seconds);
    return error == std::errc() && end == text.data() + text.size() ? seconds : 0;
}

// A script's exception contains a JSON object of its own within the message.
CloudCodeResult ReadScriptError(const std::string& message) {
    auto unreadable = [&](std::string why) {
        return CloudCodeResult::Failure(Kind::Unknown, why + " Original error: " + message);
    };
    // Spans from the first opening to the last closing brace, so nested objects stay whole. In
    // boom {"status":5} these are at 5 and 16, which gives 12 characters, and status 5 becomes
    // AttachmentAlreadyClaimed.
    const size_t begin = message.find('{'), end = message.rfind('}');
    if (begin == message.npos || end == message.npos || begin >= end)
        return unreadable("Cloud Code exception message contains no JSON payload.");
    Json payload;
    try {
        payload = Json::Parse(std::string_view(message).substr(begin, end + 1 - begin));
    } catch (const Error& error) {
        return unreadable(std::string("Cloud Code exception payload could not be parsed: ") + error.what());
    }
    int64_t status = Unreadable;
    std::string text;
    float retryAfter = 0;
    for (const auto& [name, value] : payload.Members()) {
        const std::string lower = Lower(name);
        if (lower == "status" || lower == "statuscode" || lower == "code") status = value.AsInt(status);
        if (lower == "message") text = value.AsText();
        if (lower == "retryafter") retryAfter = Seconds(value.AsText());
    }
    return CloudCodeResult::Failure(KindOfScriptStatus(status), std::move(text), retryAfter);
}

// ScriptThrew is the one code whose message is parsed further. The others keep the service's text
// as it is.
CloudCodeResult FromError(const ServiceError& error) {
    switch (error.Code) {
    case RateLimit:
    case TooManyRequests: return CloudCodeResult::Failure(Kind::RateLimited, error.what());
    case BadRequest: return CloudCodeResult::Failure(Kind::BadRequest, error.what());
    case ICloudFunctions::MissingFunction: return CloudCodeResult::Failure(Kind::MissingScript, error.what());
    case ScriptThrew: return ReadScriptError(error.what());
    }
    return CloudCodeResult::Failure(Kind::Unknown, error.what());
}

// Both callers have already returned for statuses below 400, so small numbers need no case here,
// unlike in KindOfScriptStatus.
Kind KindOfHttpStatus(int64_t status) {
    return status == BadRequest ? Kind::BadRequest : status == TooManyRequests ? Kind::RateLimited : Kind::Unknown;
}

// The answer itself is the status: 200 is a success, 429 becomes RateLimited, and 503 becomes
// Unknown with the number in its message.
CloudCodeResult FromStatus(const Json& answer) {
    const int64_t status = answer.AsInt();
    if (status < BadRequest) return CloudCodeResult::Success();
    const Kind kind = KindOfHttpStatus(status);
    return CloudCodeResult::Failure(kind, kind == Kind::RateLimited ? "Cloud Code rate limit exceeded."
                                          : kind == Kind::BadRequest
                                              ? "Cloud Code request failed."
                                              : Format("Cloud Code request failed with status {0}.", status));
}

CloudCodeResult FromModule(const Json& answer) {
    if (answer.IsNull()) return CloudCodeResult::Failure(Kind::Unknown, "Empty response from Cloud Code module.");
    // Stays 0 if the answer has no status code, which then counts as a success.
    int64_t status = 0;
    std::string message;
    for (const auto& [name, value] : answer.Members()) {
        if (Lower(name) == "statuscode") status = value.AsInt();
        if (Lower(name) == "message") message = value.AsText();
    }
    if (status < BadRequest) return CloudCodeResult::Success();
    if (message.empty()) message = Format("Cloud Code module returned status {0}.", status);
    return CloudCodeResult::Failure(KindOfHttpStatus(status), message);
}

class UgsCloudCodeService final : public ICloudCodeService {
public:
    explicit UgsCloudCodeService(ICloudFunctions& functions) : functions(functions) {}

    Task<CloudCodeResult> CallEndpointAsync(std::string endpoint, Json arguments) override {
        return Call(functions.Call(std::move(endpoint), std::move(arguments)), FromStatus);
    }
    Task<CloudCodeResult> CallModuleEndpointAsync(std::string module, std::string function, Json arguments) override {
        return Call(functions.CallModule(std::move(module), std::move(function), std::move(arguments)), FromModule);
    }
    // Hands out the task that is the latest now; a call begun afterwards isn't waited for.
    Task<> WaitForActiveCallAsync() override { return latest; }

private:
    // Each call ends only its own task, even if another call has begun meanwhile.
    Task<CloudCodeResult> Call(Task<Json> call, CloudCodeResult (*read)(const Json&)) {
        Task<CloudCodeResult> result = Finish(std::move(call), read);
        latest = result;
        return result;
    }
    // Static, so a call that is still waiting uses nothing of the service object.
    static Task<CloudCodeResult> Finish(Task<Json> call, CloudCodeResult (*read)(const Json&)) {
        // The order of the handlers matters: a cancellation must pass through, and a ServiceError
        // has to be caught before the general case, or its code would be lost.
        try {
            const Json answer = co_await WithTimeout(call, LongestAnswer);
            // Read within the try, so an exception from the reader also becomes a failed result.
            co_return read(answer);
        } catch (const Cancelled&) { throw; } catch (const ServiceError& error) {
            co_return FromError(error);
        } catch (const std::exception& error) { co_return CloudCodeResult::Failure(Kind::Unknown, error.what()); }
    }

    ICloudFunctions& functions;
    Task<> latest;
};

} // namespace

// The service keeps a reference to the functions, so they must outlive it.
std::unique_ptr<ICloudCodeService> MakeCloudCodeService(ICloudFunctions& functions) {
    return std::make_unique<UgsCloudCodeService>(functions);
}

} // namespace Game
