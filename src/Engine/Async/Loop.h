#pragma once
// The main loop as tasks see it. Everything that waits for time goes on here, in the order in which it began to wait.
//
//     co_await NextFrame();                  co_await Frames(2);
//     co_await Delay(0.5f);                  // seconds of the game's time, which can run slower
//     co_await DelayReal(0.5f);              // seconds of the player's time
//     co_await Until([&] { return view.IsReady(); });
//     co_await EndOfFrame();                 // the frame is drawn
//     co_await LastPoint();                  // after everybody who waited for the end of the frame
//
// Each takes a CancelToken as its last argument. The application moves the loop on; a test has one of its own:
//
//     Loop loop;                             // the current one until it goes
//     Task<> task = Open();
//     loop.Update(0.1f);                     // one frame of 0.1 s
//
// When a loop goes, all who wait for it are cancelled.

#include "Engine/Async/Task.h"

#include <mutex>

namespace Engine {

namespace Detail {
class LoopWait;
class CancellableWait;
class ConditionWait;
enum class FramePlace : uint8_t { Update, End, LastPoint, Count };
enum class Measure : uint8_t { Frames, Seconds, RealSeconds, Condition, Count };
} // namespace Detail

class Loop {
public:
    Loop(); // becomes the current one
    ~Loop();
    Loop(const Loop&) = delete;
    static Loop& Current() {
        if (!current) ThrowNoLoop();
        return *current;
    }
    static void SetCurrent(Loop* loop) { current = loop; }

    // Once a frame, in this order. Nothing of it is called while the application is in the background.
    void Update(float delta) { Update(delta, delta); }
    void Update(float delta, float unscaledDelta);
    void EndOfFrame() { Resume(Detail::FramePlace::End); }
    void LastPoint() { Resume(Detail::FramePlace::LastPoint); }
    void EndFrame() { // when nothing stands between the two
        EndOfFrame();
        LastPoint();
    }

    // Seconds that the loop has run.
    double Time() const { return Now(Detail::Measure::Seconds); }
    double RealTime() const { return Now(Detail::Measure::RealSeconds); }

    // From any thread: the action runs on the main loop, at the beginning of the next update.
    void Post(std::function<void()> action);

private:
    friend class Detail::LoopWait;
    friend class Detail::CancellableWait;
    struct Entry {
        double Due;
        void* Who; // the task, or a ConditionWait that must be asked; null when it has gone on
        uint64_t Number : 62;
        uint64_t By : 2; // the measure of Due
    };
    // Both are in the order of their numbers.
    struct List {
        std::vector<Entry> Waiting, Turn; // those whose turn it may be in the pass that runs
        Entry* Find(uint64_t number);
    };

    double Now(Detail::Measure measure) const { return now[static_cast<size_t>(measure)]; }
    List& At(Detail::FramePlace place) { return lists[static_cast<size_t>(place)]; }
    void Resume(Detail::FramePlace place);
    void GoOn(Entry& entry);
    void RunPosted();
    [[noreturn]] static void ThrowNoLoop();

    static inline Loop* current = nullptr;

    double now[static_cast<size_t>(Detail::Measure::Count)] = {};
    List lists[static_cast<size_t>(Detail::FramePlace::Count)];
    uint64_t lastNumber = 0;
    bool running = false, closing = false;
    Loop* outer; // the current one before

    std::mutex postedMutex;
    std::vector<std::function<void()>> posted;
};

namespace Detail {

// What the functions below give. They live in the waiting task's memory.
class [[nodiscard]] LoopWait {
public:
    LoopWait(FramePlace place, Measure measure, double amount)
        : loop(Loop::Current()), amount(amount), place(place), measure(measure) {}
    LoopWait(const LoopWait&) = delete;

    bool await_ready() const { return loop.closing; }
    void await_suspend(std::coroutine_handle<> task) { Wait(task.address()); }
    void await_resume() const {
        if (loop.closing) throw Cancelled();
    }

protected:
    uint64_t Wait(void* who) {
        // Ten frames of a tenth make a second, whatever the floats say.
        constexpr double tolerance = 1e-6;
        loop.At(place).Waiting.push_back(
            {loop.Now(measure) + amount - tolerance, who, ++loop.lastNumber, static_cast<uint64_t>(measure)});
        return loop.lastNumber;
    }

    Loop& loop;
    double amount;
    FramePlace place;
    Measure measure;
};

class [[nodiscard]] CancellableWait : public LoopWait, CancelListener {
public:
    CancellableWait(FramePlace place, Measure measure, double amount, const CancelToken& token)
        : LoopWait(place, measure, amount), CancelListener(token) {}

    bool await_ready() { return cancelled = IsCancelled() || loop.closing; }
    void await_suspend(std::coroutine_handle<> task) { WaitOrCancel(task, task.address()); }
    void await_resume() const {
        if (cancelled || loop.closing) throw Cancelled();
    }

protected:
    void WaitOrCancel(std::coroutine_handle<> task, void* who);

    std::coroutine_handle<> task;
    bool cancelled = false, asking = false;

private:
    void OnCancel() override;
    uint64_t number = 0;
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
    bool IsOver(); // met, failed or cancelled

    std::function<bool()> condition;
    std::exception_ptr failure;
};

} // namespace Detail

inline Detail::LoopWait NextFrame() { return {Detail::FramePlace::Update, Detail::Measure::Frames, 1}; }
inline Detail::LoopWait Frames(int count) {
    return {Detail::FramePlace::Update, Detail::Measure::Frames, double(count)};
}
inline Detail::LoopWait Delay(double seconds) {
    return {Detail::FramePlace::Update, Detail::Measure::Seconds, seconds};
}
inline Detail::LoopWait DelayReal(double seconds) {
    return {Detail::FramePlace::Update, Detail::Measure::RealSeconds, seconds};
}
inline Detail::LoopWait EndOfFrame() { return {Detail::FramePlace::End, Detail::Measure::Frames, 0}; }
inline Detail::LoopWait LastPoint() { return {Detail::FramePlace::LastPoint, Detail::Measure::Frames, 0}; }
// Asked in every frame. Goes on in place when it is so already.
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
