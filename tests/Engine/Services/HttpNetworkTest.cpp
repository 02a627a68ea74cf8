// Downloads from a small server on this machine; nothing leaves it.
#include "Engine/Services/HttpNetwork.h"

#include "Engine/Async/Loop.h"

#include <arpa/inet.h>
#include <atomic>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

using namespace Engine;

namespace {

// Answers each request with the text for its path. Silent paths keep the connection open until the end.
class TinyServer {
public:
    TinyServer() {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof(address);
        // The port in the address is still 0, so the system picks a free one, and getsockname
        // reads back which it was. Tests running side by side can't collide that way.
        if (::bind(listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || ::listen(listener, 8) != 0 ||
            ::getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size) != 0)
            throw Error("No port is free");
        port = ntohs(address.sin_port);
        thread = std::thread([this] { Serve(); });
    }
    // Shutting the listener down makes the waiting accept fail, which ends Serve; without it, join
    // would wait forever. The list of silent connections is read only after the join, so it needs
    // no lock.
    ~TinyServer() {
        ::shutdown(listener, SHUT_RDWR);
        thread.join();
        for (int connection : silent) ::close(connection);
        ::close(listener);
    }

    std::string Address(const std::string& path) const { return Format("http://127.0.0.1:{0}{1}", port, path); }

    // Complete raw responses, sent as they stand. /cut.csv promises 50 bytes but sends 5. The map
    // is const, so the server's thread can read it without a lock.
    const std::map<std::string, std::string> Answers = {
        {"/table.csv", "HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nId,Hp"},
        {"/missing.csv", "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\nGone"},
        {"/cut.csv", "HTTP/1.1 200 OK\r\nContent-Length: 50\r\n\r\nId,Hp"},
        {"/large.csv", "HTTP/1.1 200 OK\r\nContent-Length: 2000\r\n\r\n" + std::string(2000, 'x')},
        {"/unannounced.csv", "HTTP/1.1 200 OK\r\n\r\n" + std::string(2000, 'x')},
        {"/moved.csv", "HTTP/1.1 302 Found\r\nLocation: /table.csv\r\nContent-Length: 0\r\n\r\n"},
        {"/lured.csv", "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n"},
    };
    // Counted on the server's thread and read by the test, hence atomic.
    std::atomic<int> Requests = 0;

private:
    void Serve() {
        for (int connection; (connection = ::accept(listener, nullptr, nullptr)) >= 0;) {
            ++Requests;
            std::string request(2000, ' ');
            // read gives -1 on failure. The max turns that into 0, since a negative number cast to
            // size_t would ask for a huge string.
            request.resize(static_cast<size_t>(std::max<ssize_t>(::read(connection, request.data(), 2000), 0)));
            // For "GET /table.csv HTTP/1.1" begin is 4 and end is 14. Without a slash, min sets
            // begin to the length of the text, because substr throws beyond it; the path is then
            // empty.
            const size_t begin = std::min(request.find('/'), request.size()), end = request.find(' ', begin);
            auto answer = Answers.find(request.substr(begin, end - begin));
            if (answer == Answers.end()) {
                silent.push_back(connection);
                continue;
            }
            (void)!::write(connection, answer->second.data(), answer->second.size());
            ::close(connection);
        }
    }

    int listener = ::socket(AF_INET, SOCK_STREAM, 0);
    uint16_t port = 0;
    std::vector<int> silent;
    std::thread thread;
};

struct HttpNetworkTest : testing::Test {
    // The content, or the code of the failure.
    std::string Result(const std::string& path) {
        Task<std::string> download = network->Download(server.Address(path));
        // At most 5000 rounds of a millisecond, so a download that never ends can't hang the test
        // run. The loop is updated in each round because the task is completed there.
        for (int i = 0; i < 5000 && !download.IsDone(); ++i) {
            ::usleep(1000);
            loop.Update(0.001f);
        }
        try {
            return download.Result();
        } catch (const ServiceError& error) { return std::to_string(error.Code); }
    }

    // Members are destroyed from the last to the first: network goes before local, which it was
    // built with, and before the server and the loop.
    Loop loop;
    TinyServer server;
    LocalNetwork local;
    std::unique_ptr<HttpNetwork> network = std::make_unique<HttpNetwork>(local);
};

} // namespace

TEST_F(HttpNetworkTest, TrustsNoServer) {
    // The limits are still the default ones here. The request count shows that the plain address
    // is refused before any connection is made.
    EXPECT_EQ(Result("/table.csv"), "0") << "https only";
    EXPECT_EQ(server.Requests, 0);

    // Both large answers have 2000 bytes and exceed Size, with or without an announced length.
    // Seconds ends /silent, and Protocols also holds for redirects: /moved.csv is followed,
    // /lured.csv leads to a file and fails.
    network->Limits = {.Protocols = "http", .Size = 1000, .Seconds = 0.3f};
    struct {
        const char *path, *result;
    } cases[] = {{"/table.csv", "Id,Hp"}, {"/moved.csv", "Id,Hp"},   {"/missing.csv", "404"}, {"/cut.csv", "0"},
                 {"/large.csv", "0"},     {"/unannounced.csv", "0"}, {"/lured.csv", "0"},     {"/silent", "0"}};
    for (auto& c : cases) EXPECT_EQ(Result(c.path), c.result) << c.path;
}

TEST_F(HttpNetworkTest, EndsWithTheGame) {
    network->Limits.Protocols = "http";
    Task<std::string> download = network->Download(server.Address("/silent"));
    loop.Update(0.1f);
    EXPECT_FALSE(download.IsDone());
    // Destroying the network has to end its open downloads, or whoever waits for them would wait
    // forever.
    network.reset();
    EXPECT_THROW(download.Result(), Cancelled);
}

TEST_F(HttpNetworkTest, LeavesTheServersPartToTheLocalOne) {
    // A file entered in the local network answers for its address first, even though the default
    // limits would refuse that address.
    local.Files[server.Address("/table.csv")] = "local";
    EXPECT_EQ(Result("/table.csv"), "local");
    EXPECT_EQ(server.Requests, 0);
}
