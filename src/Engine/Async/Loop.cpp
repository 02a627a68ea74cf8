#include "Engine/Async/Loop.h"

#include "Engine/Base/Log.h"

namespace Engine {

using Detail::FramePlace;
using Detail::LoopWait;
using Detail::Measure;

namespace {
Loop* current = nullptr;

// Ten frames of a tenth make a second, whatever the floats say.
constexpr double Tolerance = 1e-6;
} // namespace

Loop::Loop() : outer(std::exchange(current, this)) {}

Loop::~Loop() {
    closing = true; // whoever begins to wait from now on is cancelled at once
    for (Entries& entries : waiting) {
        // Going on, one may cancel others that come after it.
        for (size_t i = 0; i < entries.size(); ++i) {
            LoopWait* wait = std::exchange(entries[i].Wait, nullptr);
            if (!wait) continue;
            wait->ended = true;
            wait->handle.resume();
        }
    }
    if (current == this) current = outer;
}

Loop& Loop::Current() {
    if (!current) throw Error("There is no loop to wait for; a test makes one: Loop loop;");
    return *current;
}

void Loop::SetCurrent(Loop* loop) { current = loop; }

void Loop::Update(float delta, float unscaledDelta) {
    now[static_cast<size_t>(Measure::Frames)] += 1;
    now[static_cast<size_t>(Measure::Seconds)] += delta;
    now[static_cast<size_t>(Measure::RealSeconds)] += unscaledDelta;
    RunPosted();
    Resume(FramePlace::Update);
}

void Loop::Resume(FramePlace place) {
    assert(!running && "The loop is moved on from one of its own tasks");
    running = true;
    // Those who begin to wait meanwhile come behind these, and their turn is in the next frame.
    Entries& entries = waiting[static_cast<size_t>(place)];
    size_t count = entries.size();
    for (size_t i = 0; i < count; ++i) {
        Entry& entry = entries[i];
        LoopWait* wait = entry.Wait;
        if (!wait || entry.Due > now[entry.By] || !wait->IsMet()) continue;
        // Asking for the condition may have moved the list, or cancelled this very wait.
        if (!std::exchange(entries[i].Wait, nullptr)) continue;
        wait->handle.resume();
    }
    auto still =
        std::remove_if(entries.begin(), entries.begin() + count, [](const Entry& entry) { return !entry.Wait; });
    entries.erase(still, entries.begin() + count);
    running = false;
}

void Loop::Post(std::function<void()> action) {
    std::lock_guard lock(postedMutex);
    posted.push_back(std::move(action));
}

void Loop::RunPosted() {
    std::vector<std::function<void()>> actions;
    {
        std::lock_guard lock(postedMutex);
        actions.swap(posted);
    }
    for (auto& action : actions) {
        try {
            action();
        } catch (const std::exception& error) {
            Log::Error("An action that was posted to the main loop has failed: {0}", error.what());
        }
    }
}

namespace Detail {

void LoopWait::await_suspend(std::coroutine_handle<> waiting) {
    handle = waiting;
    number = ++loop.lastNumber;
    double due = loop.Now(measure) + amount;
    loop.waiting[static_cast<size_t>(place)].push_back({due - Tolerance, this, number, static_cast<uint64_t>(measure)});
    Listen();
}

void LoopWait::OnCancel() {
    auto& entries = loop.waiting[static_cast<size_t>(place)];
    auto entry = std::lower_bound(entries.begin(), entries.end(), number,
                                  [](auto& entry, uint64_t number) { return entry.Number < number; });
    if (entry == entries.end() || entry->Wait != this) return; // it goes on just now
    entry->Wait = nullptr;
    ended = true;
    handle.resume();
}

bool ConditionWait::IsMet() {
    try {
        return condition();
    } catch (...) {
        failure = std::current_exception();
        return true;
    }
}

} // namespace Detail
} // namespace Engine
