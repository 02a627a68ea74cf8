#pragma once
// What the program says of itself. Lines go to the console and to whoever listens; errors are counted, since a run that
// logged one has not gone well.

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

using Sink = std::function<void(Level, std::string_view)>;
[[nodiscard]] Subscription AddSink(Sink sink);
int ErrorCount(); // since the program began

// For tests: takes what is logged while it lives, and keeps it from the console and the count of errors.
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
