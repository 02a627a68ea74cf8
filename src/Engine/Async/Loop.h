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
enum class FramePlace : uint8_t { Update, End, LastPoint, Count };
enum class Measure : uint8_t { Frames, Seconds, RealSeconds, Count };
} // namespace Detail

class Loop {
public:
    Loop(); // becomes the current one
    ~Loop();
    Loop(const Loop&) = delete;
    static Loop& Current();
    static void SetCurrent(Loop* loop);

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
    struct Entry {
        double Due;
        Detail::LoopWait* Wait; // null when it has gone on
        uint64_t Number : 62;
        uint64_t By : 2; // the measure of Due
    };
    using Entries = std::vector<Entry>; // their numbers rise

    double Now(Detail::Measure measure) const { return now[static_cast<size_t>(measure)]; }
    void Resume(Detail::FramePlace place);
    void RunPosted();

    double now[static_cast<size_t>(Detail::Measure::Count)] = {};
    Entries waiting[static_cast<size_t>(Detail::FramePlace::Count)];
    uint64_t lastNumber = 0;
    bool running = false, closing = false;
    Loop* outer; // the current one before

    std::mutex postedMutex;
    std::vector<std::function<void()>> posted;
};

namespace Detail {

// What the functions below give. It lives in the waiting task's memory.
class [[nodiscard]] LoopWait : CancelListener {
public:
    LoopWait(FramePlace place, Measure measure, double amount, const CancelToken& token)
        : CancelListener(token), loop(Loop::Current()), amount(amount), place(place), measure(measure) {}

    bool await_ready() { return ended = IsCancelled() || loop.closing; }
    void await_suspend(std::coroutine_handle<> handle);
    void await_resume() const {
        if (ended) throw Cancelled();
    }

private:
    friend class Engine::Loop;
    virtual bool IsMet() { return true; }
    void OnCancel() final;

    Loop& loop;
    std::coroutine_handle<> handle;
    double amount;
    uint64_t number = 0;
    FramePlace place;
    Measure measure;
    bool ended = false; // without what it waited for
};

class [[nodiscard]] ConditionWait final : public LoopWait {
public:
    ConditionWait(std::function<bool()> condition, const CancelToken& token)
        : LoopWait(FramePlace::Update, Measure::Frames, 1, token), condition(std::move(condition)) {}

    bool await_ready() { return LoopWait::await_ready() || condition(); }
    void await_resume() const {
        if (failure) std::rethrow_exception(failure);
        LoopWait::await_resume();
    }

private:
    bool IsMet() override;

    std::function<bool()> condition;
    std::exception_ptr failure;
};

} // namespace Detail

inline Detail::LoopWait NextFrame(const CancelToken& token = {}) {
    return {Detail::FramePlace::Update, Detail::Measure::Frames, 1, token};
}
inline Detail::LoopWait Frames(int count, const CancelToken& token = {}) {
    return {Detail::FramePlace::Update, Detail::Measure::Frames, double(count), token};
}
inline Detail::LoopWait Delay(double seconds, const CancelToken& token = {}) {
    return {Detail::FramePlace::Update, Detail::Measure::Seconds, seconds, token};
}
inline Detail::LoopWait DelayReal(double seconds, const CancelToken& token = {}) {
    return {Detail::FramePlace::Update, Detail::Measure::RealSeconds, seconds, token};
}
// Asked in every frame. Goes on in place when it is so already.
inline Detail::ConditionWait Until(std::function<bool()> condition, const CancelToken& token = {}) {
    return {std::move(condition), token};
}
inline Detail::LoopWait EndOfFrame(const CancelToken& token = {}) {
    return {Detail::FramePlace::End, Detail::Measure::Frames, 0, token};
}
inline Detail::LoopWait LastPoint(const CancelToken& token = {}) {
    return {Detail::FramePlace::LastPoint, Detail::Measure::Frames, 0, token};
}

} // namespace Engine
