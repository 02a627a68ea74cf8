#pragma once
// Timers: delayed and repeated callbacks. A timer runs as long as its subscription is held.
//
//     blink = Timer::Every(1, [this] { dot->Toggle(); });
//     hint = Timer::Once(5, [this] { ShowHint(); });
//
// Returning false from a repeated action stops the timer.

#include "Engine/Async/Loop.h"
#include "Engine/Base/Subscription.h"

namespace Engine {

enum class TimerClock : uint8_t { Game, Real };

class Timer {
public:
    [[nodiscard]] static Subscription Once(double seconds, std::function<void()> action,
                                           TimerClock clock = TimerClock::Game);
    [[nodiscard]] static Subscription NextFrame(std::function<void()> action);
    // The first call comes after `seconds`. Calls that a long frame has missed are skipped.
    template<class F>
    [[nodiscard]] static Subscription Every(double seconds, F action, TimerClock clock = TimerClock::Game) {
        return Repeat(seconds, Repeated(std::move(action)), clock);
    }
    // The first call comes at once, before this returns.
    template<class F>
    [[nodiscard]] static Subscription EveryFromNow(double seconds, F action, TimerClock clock = TimerClock::Game) {
        auto repeated = Repeated(std::move(action));
        return repeated() ? Repeat(seconds, std::move(repeated), clock) : Subscription();
    }
    template<class F> [[nodiscard]] static Subscription EveryFrame(F action) {
        return RepeatFrames(Repeated(std::move(action)));
    }

private:
    template<class F> static std::function<bool()> Repeated(F action) {
        if constexpr (std::is_same_v<std::invoke_result_t<F&>, bool>) {
            return action;
        } else {
            return [action = std::move(action)]() mutable {
                action();
                return true;
            };
        }
    }
    static Subscription Repeat(double seconds, std::function<bool()> action, TimerClock clock);
    static Subscription RepeatFrames(std::function<bool()> action);
};

} // namespace Engine
