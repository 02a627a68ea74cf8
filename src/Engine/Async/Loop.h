#pragma once
// Scheduler for coroutines on the main thread: resumes tasks that wait for frames, time or a condition, in the order in
// which they began to wait.
//
//     co_await NextFrame();                  co_await Frames(2);
//     co_await Delay(0.5f);                  // seconds of game time, which slow motion stretches
//     co_await DelayReal(0.5f);              // seconds of real time
//     co_await Until([&] { return view.IsReady(); });
//     co_await EndOfFrame();                 // after the frame was drawn
//     co_await LastPoint();                  // after all tasks that waited for EndOfFrame
//
// Each takes a CancelToken as its last argument. The application updates the loop; a test creates its own:
//
//     Loop loop;                             // the current loop until it is destroyed
//     Task<> task = Open();
//     loop.Update(0.1f);                     // one frame of 0.1 s
//
// Destroying a loop cancels all waits on it.

#include "Engine/Async/Task.h"

#include <mutex>

namespace Engine {

namespace Detail {
class CancellableWait;
class ConditionWait;
enum class FramePlace : uint8_t { Update, End, LastPoint, Count };
enum class Measure : uint8_t { Frames, Seconds, RealSeconds, Condition, Count };
template<FramePlace Place, Measure By> class LoopWait;
} // namespace Detail

class Loop {
public:
    Loop(); // becomes the current loop
    ~Loop();
    Loop(const Loop&) = delete;
    static Loop& Current() {
        if (!current) ThrowNoLoop();
        return *current;
    }

    // To be called once a frame, in this order. In the background the application only calls Update(0, 0), and only
    // while a KeepAwake exists.
    void Update(float delta) { Update(delta, delta); }
    void Update(float delta, float unscaledDelta);
    void EndOfFrame() { Resume(Detail::FramePlace::End); }
    void LastPoint() { Resume(Detail::FramePlace::LastPoint); }
    void EndFrame() { // both, when nothing happens between the two
        EndOfFrame();
        LastPoint();
    }

    // Game time and real time, in seconds since the loop was created.
    double Time() const { return Now(Detail::Measure::Seconds); }
    double RealTime() const { return Now(Detail::Measure::RealSeconds); }

    // Runs the action on the main thread, at the beginning of the next Update. Thread-safe.
    void Post(std::function<void()> action);

private:
    template<Detail::FramePlace, Detail::Measure> friend class Detail::LoopWait;
    friend class Detail::CancellableWait;
    struct Entry {
        double Due;
        void* Who;       // address of the coroutine, or of a ConditionWait to be polled; null once resumed
        uint64_t Number; // ascending; the last two bits are the measure of Due

        Detail::Measure By() const { return static_cast<Detail::Measure>(Number % 4); }
    };
    // Both lists are sorted by Number.
    struct List {
        std::vector<Entry> Waiting, Turn; // Turn holds the entries of the pass that is running
        Entry* Find(uint64_t number);
    };

    double Now(Detail::Measure measure) const { return now[static_cast<size_t>(measure)]; }
    List& At(Detail::FramePlace place) { return lists[static_cast<size_t>(place)]; }
    void Resume(Detail::FramePlace place);
    static void GoOn(Entry& entry);
    uint64_t Add(Detail::FramePlace place, Detail::Measure by, double amount, void* who) {
        // Absorbs rounding errors: ten frames of 0.1 s make one second.
        constexpr double tolerance = 1e-6;
        uint64_t number = (lastNumber += 4) + static_cast<uint64_t>(by);
        At(place).Waiting.push_back({Now(by) + (amount - tolerance), who, number});
        return number;
    }
    void RunPosted();
    [[noreturn]] static void ThrowNoLoop();

    static inline Loop* current = nullptr;
    static inline bool closing = false; // a loop is being destroyed: resumed tasks and new waits are cancelled

    double now[static_cast<size_t>(Detail::Measure::Count)] = {};
    List lists[static_cast<size_t>(Detail::FramePlace::Count)];
    uint64_t lastNumber = 0;
    bool running = false;
    Loop* outer; // the current loop before this one

    std::mutex postedMutex;
    std::vector<std::function<void()>> posted;
};

namespace Detail {

// Awaitable returned by the functions below; it lives in the waiting task's coroutine frame.
template<FramePlace Place, Measure By> class [[nodiscard]] LoopWait {
public:
    explicit LoopWait(double amount) : amount(amount) {}
    LoopWait(const LoopWait&) = delete;

    bool await_ready() const { return Loop::closing; }
    void await_suspend(std::coroutine_handle<> task) { Loop::Current().Add(Place, By, amount, task.address()); }
    void await_resume() const {
        if (Loop::closing) throw Cancelled();
    }

private:
    double amount;
};

class [[nodiscard]] CancellableWait : CancelListener {
public:
    CancellableWait(FramePlace place, Measure by, double amount, const CancelToken& token)
        : CancelListener(token), amount(amount), place(place), by(by) {}

    bool await_ready() { return cancelled = IsCancelled() || Loop::closing; }
    void await_suspend(std::coroutine_handle<> task) { WaitOrCancel(task, task.address()); }
    void await_resume() const {
        if (cancelled || Loop::closing) throw Cancelled();
    }

protected:
    void WaitOrCancel(std::coroutine_handle<> task, void* who);

    std::coroutine_handle<> task;
    bool cancelled = false, asking = false;

private:
    void OnCancel() override;

    Loop& loop = Loop::Current();
    double amount;
    uint64_t number = 0;
    FramePlace place;
    Measure by;
};

class [[nodiscard]] ConditionWait final : public CancellableWait {
public:
    ConditionWait(std::function<bool()> condition, const CancelToken& token)
        : CancellableWait(FramePlace::Update, Measure::Condition, 0, token), condition(std::move(condition)) {}

    bool await_ready() { return CancellableWait::await_ready() || condition(); }
    void await_suspend(std::coroutine_handle<> task) { WaitOrCancel(task, this); }
    void await_resume() const {
        if (failure) std::rethrow_exception(failure);
        CancellableWait::await_resume();
    }

private:
    friend class Engine::Loop;
    bool IsOver(); // true when the condition is met or has thrown, or the wait was cancelled

    std::function<bool()> condition;
    std::exception_ptr failure;
};

using FramesWait = LoopWait<FramePlace::Update, Measure::Frames>;
using SecondsWait = LoopWait<FramePlace::Update, Measure::Seconds>;
using RealSecondsWait = LoopWait<FramePlace::Update, Measure::RealSeconds>;

} // namespace Detail

inline Detail::FramesWait NextFrame() { return Detail::FramesWait(1); }
inline Detail::FramesWait Frames(int count) { return Detail::FramesWait(count); }
inline Detail::SecondsWait Delay(double seconds) { return Detail::SecondsWait(seconds); }
inline Detail::RealSecondsWait DelayReal(double seconds) { return Detail::RealSecondsWait(seconds); }
inline auto EndOfFrame() { return Detail::LoopWait<Detail::FramePlace::End, Detail::Measure::Frames>(0); }
inline auto LastPoint() { return Detail::LoopWait<Detail::FramePlace::LastPoint, Detail::Measure::Frames>(0); }
// Polls the condition once a frame. Doesn't wait if it is true already.
inline Detail::ConditionWait Until(std::function<bool()> condition, const CancelToken& token = {}) {
    return {std::move(condition), token};
}

inline Detail::CancellableWait NextFrame(const CancelToken& token) {
    return {Detail::FramePlace::Update, Detail::Measure::Frames, 1, token};
}
inline Detail::CancellableWait Frames(int count, const CancelToken& token) {
    return {Detail::FramePlace::Update, Detail::Measure::Frames, double(count), token};
}
inline Detail::CancellableWait Delay(double seconds, const CancelToken& token) {
    return {Detail::FramePlace::Update, Detail::Measure::Seconds, seconds, token};
}
inline Detail::CancellableWait DelayReal(double seconds, const CancelToken& token) {
    return {Detail::FramePlace::Update, Detail::Measure::RealSeconds, seconds, token};
}
inline Detail::CancellableWait EndOfFrame(const CancelToken& token) {
    return {Detail::FramePlace::End, Detail::Measure::Frames, 0, token};
}
inline Detail::CancellableWait LastPoint(const CancelToken& token) {
    return {Detail::FramePlace::LastPoint, Detail::Measure::Frames, 0, token};
}

} // namespace Engine
