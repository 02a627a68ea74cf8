/*
 * Downloads with libcurl without blocking the game loop. Each HttpRequest runs its transfer on a
 * thread of its own, while the coroutine in Download polls for the end and then takes the content
 * or the error. The thread and its owner share only the request object, whose destructor stops the
 * transfer and waits for the thread. If the offline fake plays the server, libcurl isn't used at
 * all.
 */
#include "Engine/Services/HttpNetwork.h"

#include "Engine/Async/Loop.h"
#include "Engine/Inject/Container.h"

#include <atomic>
#include <curl/curl.h>
#include <future>

namespace Engine {

namespace {

// One download, from its start to its end or until this is destroyed.
class HttpRequest {
public:
    HttpRequest(std::string address, HttpLimits limits)
        : address(std::move(address)), limits(std::move(limits)),
          content(std::async(std::launch::async, [this] { return Run(); })) {}
    ~HttpRequest() {
        isAbandoned = true;
        // The flag must be set before this wait, or the transfer would run to its natural end.
        // After Take the future is no longer valid, and nothing is left to wait for.
        if (content.valid()) content.wait(); // at most a second
    }
    // The thread holds a pointer to this object, so it must not be copied; this also rules out
    // moving.
    HttpRequest(const HttpRequest&) = delete;

    bool IsDone() const { return content.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }
    std::string Take() { return content.get(); } // throws a ServiceError

private:
    std::string Run();
    static size_t Receive(const char* data, size_t, size_t size, void* request) {
        auto& self = *static_cast<HttpRequest*>(request);
        // Any result other than size makes libcurl abort. Content of exactly limits.Size bytes
        // still passes.
        if (self.received.size() + size > self.limits.Size) return 0; // the server hasn't announced the size
        self.received.append(data, size);
        return size;
    }
    static int Continue(void* request, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
        // A result other than 0 aborts the transfer.
        return static_cast<HttpRequest*>(request)->isAbandoned ? 1 : 0;
    }

    const std::string address;
    const HttpLimits limits;
    std::string received;
    std::atomic<bool> isAbandoned = false;
    std::future<std::string> content; // the last member: its thread uses the others
};

std::string HttpRequest::Run() {
    // Initialized once, even if several downloads start together, since C++ guards static locals
    // against concurrent starts.
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    const std::unique_ptr<CURL, void (*)(CURL*)> curl(curl_easy_init(), curl_easy_cleanup);
    if (started != CURLE_OK || !curl) throw ServiceError(ServiceError::Unreachable, "libcurl can't start");
    char reason[CURL_ERROR_SIZE] = "";
    // curl_easy_setopt is variadic and converts nothing, so numbers must already be long or
    // curl_off_t; hence 1L and the casts.
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl.get(), option, value); };
    set(CURLOPT_URL, address.c_str());
    set(CURLOPT_PROTOCOLS_STR, limits.Protocols.c_str());
    set(CURLOPT_REDIR_PROTOCOLS_STR, limits.Protocols.c_str());
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(limits.Size));
    set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(limits.ConnectSeconds * 1000));
    set(CURLOPT_TIMEOUT_MS, static_cast<long>(limits.Seconds * 1000));
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, limits.StallSeconds);
    set(CURLOPT_NOSIGNAL, 1L);   // other threads are running
    set(CURLOPT_QUICK_EXIT, 1L); // doesn't wait for the name resolver
    set(CURLOPT_ERRORBUFFER, reason);
    set(CURLOPT_WRITEFUNCTION, &Receive);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_XFERINFOFUNCTION, &Continue);
    set(CURLOPT_XFERINFODATA, this);
    set(CURLOPT_NOPROGRESS, 0L);
    const CURLcode result = curl_easy_perform(curl.get());
    if (result != CURLE_OK) {
        // libcurl doesn't fill the buffer for every error; the general text stands in then.
        const std::string why = *reason ? reason : curl_easy_strerror(result);
        throw ServiceError(ServiceError::Unreachable, address + ": " + why);
    }
    long status = 0;
    curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
    // Redirections have been followed by now, so this is the last answer's status. Even other
    // successes such as 204 count as errors.
    if (status != 200) throw ServiceError(static_cast<int>(status), Format("{0}: HTTP status {1}", address, status));
    return std::move(received);
}

} // namespace

Task<std::string> HttpNetwork::Download(std::string address) {
    if (local.IsServer()) {
        std::string content = co_await local.Download(address);
        co_return content;
    }
    // Lives in the coroutine's frame: if the wait below ends early, its destructor stops the
    // transfer.
    HttpRequest request(std::move(address), Limits);
    co_await Until([&] { return request.IsDone(); }, lifetime.Token());
    // Doesn't block, since the thread is done. An exception from Run is rethrown here.
    co_return request.Take();
}

void InstallHttpNetwork(Container& container) {
    container.Bind<HttpNetwork>();
    // Only the interface changes hands; LocalNetwork stays bound under its own type, which
    // HttpNetwork's constructor needs.
    container.Rebind<INetwork>().To<HttpNetwork>();
}

} // namespace Engine
