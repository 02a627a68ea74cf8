#include "Engine/Async/Timers.h"

namespace Engine {

namespace {

Task<> RunOnce(double seconds, std::function<void()> action, TimerClock clock, CancelToken token) {
    if (clock == TimerClock::Game) {
        co_await Delay(seconds, token);
    } else {
        co_await DelayReal(seconds, token);
    }
    action();
}

// Each due time is computed from the one before, so the timer doesn't drift by fractions of a frame. Calls that a long
// frame has missed are skipped.
Task<> RunRepeated(double seconds, std::function<bool()> action, TimerClock clock, CancelToken token) {
    Loop& loop = Loop::Current();
    auto now = [&] { return clock == TimerClock::Game ? loop.Time() : loop.RealTime(); };
    double next = now();
    do {
        next += seconds;
        if (next < now()) next = now() + seconds;
        if (clock == TimerClock::Game) {
            co_await Delay(next - now(), token);
        } else {
            co_await DelayReal(next - now(), token);
        }
    } while (action());
}

Task<> RunFrames(std::function<bool()> action, CancelToken token) {
    do co_await NextFrame(token);
    while (action());
}

// Subscription that cancels the task when it ends.
Subscription EndOf(CancelSource source) {
    return Subscription([source = std::make_shared<CancelSource>(std::move(source))] { source->Cancel(); });
}

} // namespace

Subscription Timer::Once(double seconds, std::function<void()> action, TimerClock clock) {
    CancelSource source;
    RunOnce(seconds, std::move(action), clock, source.Token()).Forget();
    return EndOf(std::move(source));
}

Subscription Timer::NextFrame(std::function<void()> action) { return Once(0, std::move(action)); }

Subscription Timer::Repeat(double seconds, std::function<bool()> action, TimerClock clock) {
    CancelSource source;
    RunRepeated(seconds, std::move(action), clock, source.Token()).Forget();
    return EndOf(std::move(source));
}

Subscription Timer::RepeatFrames(std::function<bool()> action) {
    CancelSource source;
    RunFrames(std::move(action), source.Token()).Forget();
    return EndOf(std::move(source));
}

} // namespace Engine
