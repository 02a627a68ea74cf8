#pragma once
// Logging to the console and to registered sinks. Errors are counted; a single one makes the program exit with code 1.

#include "Engine/Base/Format.h"
#include "Engine/Base/Subscription.h"

namespace Engine::Log {

enum class Level { Info, Warning, Error };

void Write(Level level, std::string_view text);
template<class... Args> void Info(std::string_view format, const Args&... args) {
    Write(Level::Info, Format(format, args...));
}
template<class... Args> void Warning(std::string_view format, const Args&... args) {
    Write(Level::Warning, Format(format, args...));
}
template<class... Args> void Error(std::string_view format, const Args&... args) {
    Write(Level::Error, Format(format, args...));
}

// A failure that the program has handled: a warning if the network, a service or the disk was Unavailable, else an error.
Level LevelOf(const std::exception& failure);
template<class... Args> void Failure(const std::exception& failure, std::string_view format, const Args&... args) {
    Write(LevelOf(failure), Format(format, args..., failure.what()));
}

using Sink = std::function<void(Level, std::string_view)>;
[[nodiscard]] Subscription AddSink(Sink sink);
int ErrorCount(); // since the program started

// For tests: collects all lines logged while it exists, instead of printing and counting them.
class Capture {
public:
    Capture();
    ~Capture();
    Capture(const Capture&) = delete;

    bool Contains(std::string_view part) const;
    size_t Count(Level level) const;
    std::string Text() const; // all lines

    std::vector<std::pair<Level, std::string>> Lines;

private:
    Capture* outer;
};

} // namespace Engine::Log
