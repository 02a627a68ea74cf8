/*
 * Resumes waiting coroutines once their frame count, time or condition is reached. Update first
 * advances the clocks, then runs the actions posted under a lock, then makes a pass over the
 * waits. Each place in the frame has two lists: Turn holds the entries of the running pass,
 * Waiting those for later passes. A cancelled wait finds its entry by number in either list and
 * resumes its task at once, except while its own condition is being evaluated.
 */
#include "Engine/Async/Loop.h"

#include "Engine/Base/Log.h"

namespace Engine {

using Detail::ConditionWait;
using Detail::FramePlace;
using Detail::Measure;

// Loops nest: the newest one is current, and its destructor gives the place back to the one before
// it.
Loop::Loop() : outer(std::exchange(current, this)) {}

Loop::~Loop() {
    closing = true;
    for (List& list : lists) {
        // A resumed task may cancel others further back; their entries are null then.
        for (size_t i = 0; i < list.Waiting.size(); ++i) GoOn(list.Waiting[i]);
    }
    closing = false;
    if (current == this) current = outer;
}

// Clearing Who before resuming means that an entry resumes its task at most once, even if it is
// reached again meanwhile. For a condition, Who points to the ConditionWait, which knows the task.
void Loop::GoOn(Entry& entry) {
    void* who = std::exchange(entry.Who, nullptr);
    if (!who) return;
    if (entry.By() == Measure::Condition) who = static_cast<ConditionWait*>(who)->task.address();
    std::coroutine_handle<>::from_address(who).resume();
}

void Loop::ThrowNoLoop() { throw Error("There is no loop to wait for; a test makes one: Loop loop;"); }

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
    // Tasks that start waiting during this pass join `Waiting`, so they are due in the next frame at the earliest.
    List& list = At(place);
    list.Turn.swap(list.Waiting);
    bool allGone = true;
    Entry *entry = list.Turn.data(), *end = entry + list.Turn.size();
    for (; entry != end; ++entry) {
        // Prefetches coroutine frames: they lie scattered in memory, and loading them takes longer than resuming them.
        if (end - entry > 8) {
            auto* next = static_cast<const char*>(entry[8].Who);
            __builtin_prefetch(next);
            __builtin_prefetch(next + 64);
        }
        if (!entry->Who) continue;
        if (entry->By() == Measure::Condition) {
            if (static_cast<ConditionWait*>(entry->Who)->IsOver()) GoOn(*entry);
        } else if (entry->Due <= Now(entry->By())) {
            std::coroutine_handle<>::from_address(std::exchange(entry->Who, nullptr)).resume();
        }
        allGone = allGone && !entry->Who;
    }
    if (!allGone) {
        // Entries still waiting go before those that joined during the pass, which keeps the
        // numbers ascending for the binary search in Find. With 4, 5, 6 in Turn, 5 resumed and 7
        // new, Waiting becomes 4, 6, 7.
        std::erase_if(list.Turn, [](const Entry& entry) { return !entry.Who; });
        list.Turn.insert(list.Turn.end(), list.Waiting.begin(), list.Waiting.end());
        list.Turn.swap(list.Waiting);
    }
    list.Turn.clear();
    running = false;
}

Loop::Entry* Loop::List::Find(uint64_t number) {
    for (auto* entries : {&Turn, &Waiting}) {
        auto entry = std::lower_bound(entries->begin(), entries->end(), number,
                                      [](auto& entry, uint64_t number) { return entry.Number < number; });
        if (entry != entries->end() && entry->Number == number) return &*entry;
    }
    return nullptr;
}

void Loop::Post(std::function<void()> action) {
    std::lock_guard lock(postedMutex);
    posted.push_back(std::move(action));
}

void Loop::RunPosted() {
    std::vector<std::function<void()>> actions;
    {
        // Only the swap holds the lock, so an action may call Post without a deadlock; what it
        // posts runs in the next Update.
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

void CancellableWait::WaitOrCancel(std::coroutine_handle<> waiting, void* who) {
    task = waiting;
    // Keeps the number and not a pointer, because entries move between the two lists.
    number = loop.Add(place, by, amount, who);
    Listen();
}

void CancellableWait::OnCancel() {
    cancelled = true;
    if (asking) return; // cancelled by its own condition while IsOver evaluates it, which then resumes the task
    if (Loop::Entry* entry = loop.At(place).Find(number)) loop.GoOn(*entry);
}

bool ConditionWait::IsOver() {
    asking = true;
    // Stays true if the condition throws, so the task is resumed and the exception waits in
    // failure.
    bool met = true;
    try {
        met = condition();
    } catch (...) { failure = std::current_exception(); }
    asking = false;
    return met || cancelled;
}

} // namespace Detail
} // namespace Engine
