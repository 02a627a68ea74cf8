/*
 * Sends each line either to the innermost Capture or to the console and the sinks; errors are
 * counted on the second path alone. One mutex guards the sinks and the capture pointer.
 */
#include "Engine/Base/Log.h"

#include "Engine/Base/Error.h"

#include <atomic>
#include <cstdio>
#include <mutex>

namespace Engine::Log {

namespace {
std::recursive_mutex mutex; // recursive, since a sink may log
std::vector<std::shared_ptr<Sink>> sinks;
Capture* capture = nullptr;
std::atomic<int> errors = 0;
} // namespace

void Write(Level level, std::string_view text) {
    std::lock_guard lock(mutex);
    if (capture) {
        capture->Lines.emplace_back(level, text);
        return;
    }
    if (level == Level::Error) ++errors;
    constexpr const char* Marks[] = {"", "warning: ", "error: "};
    std::FILE* out = level == Level::Info ? stdout : stderr;
    std::fprintf(out, "%s%.*s\n", Marks[int(level)], int(text.size()), text.data());
    std::fflush(out); // in a file, both streams keep their order, and a crash loses no line
    // A sink may add or remove sinks while it runs, so the loop goes over a copy, whose shared
    // pointers keep them alive.
    for (const auto& sink : std::vector(sinks)) (*sink)(level, text);
}

Subscription AddSink(Sink sink) {
    std::lock_guard lock(mutex);
    // A std::function can't be compared with another, so the shared pointer identifies the sink to
    // remove.
    auto kept = sinks.emplace_back(std::make_shared<Sink>(std::move(sink)));
    return Subscription([kept] {
        std::lock_guard lock(mutex);
        std::erase(sinks, kept);
    });
}

int ErrorCount() { return errors; }

Level LevelOf(const std::exception& failure) {
    return dynamic_cast<const Unavailable*>(&failure) ? Level::Warning : Level::Error;
}

Capture::Capture() {
    std::lock_guard lock(mutex);
    // Captures nest: the inner one takes the lines and puts the outer one back when it ends, so
    // they must end in reverse order.
    outer = std::exchange(capture, this);
}
Capture::~Capture() {
    std::lock_guard lock(mutex);
    capture = outer;
}

bool Capture::Contains(std::string_view part) const {
    return std::any_of(Lines.begin(), Lines.end(),
                       [&](auto& line) { return line.second.find(part) != std::string::npos; });
}
size_t Capture::Count(Level level) const {
    return std::count_if(Lines.begin(), Lines.end(), [&](auto& line) { return line.first == level; });
}
std::string Capture::Text() const {
    std::string text;
    for (const auto& [level, line] : Lines) text += line + "\n";
    return text;
}

} // namespace Engine::Log
