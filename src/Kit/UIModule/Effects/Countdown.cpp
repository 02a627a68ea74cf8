/*
 * Counts down in steps that get finer towards the end, and reports the time left at each.
 * CountDown notes the remaining seconds and starts the coroutine Run, which waits, subtracts and
 * reports until nothing is left. When the player returns to the game, the time away is subtracted
 * and the countdown starts anew.
 */
#include "Kit/UIModule/Effects/Countdown.h"

#include "Engine/Async/Loop.h"
#include "Kit/Utilities/ApplicationVersionService.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Kit {

void AutoCooldownTimer::CountDown(int64_t cooldownTime, std::function<void(int64_t)> onEveryCycle,
                                  std::function<void()> onComplete) {
    currentCooldownTime = cooldownTime;
    running = CancelSource();
    Container* container = InjectionUtils::FindCurrentContainer();
    if (container && container->Signals().IsDeclared<UpdateTimeAfterFocusSignal>()) {
        auto comeBack = [=, this](const UpdateTimeAfterFocusSignal& signal) {
            auto left = currentCooldownTime - static_cast<int64_t>(signal.MinimizeTime);
            // With 100 seconds left, 30 away give 70; 200 away give 0, which still reports 0 and
            // completes.
            CountDown(std::max<int64_t>(left, 0), onEveryCycle, onComplete);
        };
        focus = container->Signals().Subscribe<UpdateTimeAfterFocusSignal>(comeBack);
    }
    Run(this, std::move(onEveryCycle), std::move(onComplete), running.Token()).Forget();
}

void AutoCooldownTimer::Dispose() {
    focus.End();
    running.Cancel();
}

// Both callbacks may stop or restart the countdown, or destroy its owner.
Task<> AutoCooldownTimer::Run(AutoCooldownTimer* self, std::function<void(int64_t)> onEveryCycle,
                              std::function<void()> onComplete, CancelToken token) {
    double moment = Loop::Current().RealTime(); // the exact time of the next update: frames come a little late
    while (true) {
        int64_t left = self->currentCooldownTime;
        if (onEveryCycle) onEveryCycle(left);
        // The callback may have destroyed the timer, so the token is checked before `self` is used
        // again.
        token.ThrowIfCancelled();
        if (left < 1) break;
        int64_t cycle = GetCycleByTime(left);
        moment += static_cast<double>(cycle);
        // Lateness does not add up: if a one-second step comes 0.02 late, the next wait is 0.98.
        co_await DelayReal(std::max(moment - Loop::Current().RealTime(), 0.0), token);
        self->currentCooldownTime -= cycle;
    }
    // Ended before onComplete, which may start a new countdown with its own subscription.
    self->focus.End();
    if (onComplete) onComplete();
}

int64_t AutoCooldownTimer::GetCycleByTime(int64_t seconds) {
    constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
    // The limits are exclusive: 3601 seconds step by a minute, 3600 by a second. Each step is
    // shorter than its limit, so the rest never falls below 0.
    return seconds > 30 * day ? day : seconds > day ? hour : seconds > hour ? minute : 1;
}

namespace {
const DateTime start(1970, 1, 1, 0, 0, 0, DateKind::Utc);
DateTime timeStarted = start;
TimeSpan totalTime;
} // namespace

int64_t GlobalCountDown::CurrentTimeSecond() { return (Clock::UtcNow() - start).Ticks / TimeSpan::PerSecond; }
int64_t GlobalCountDown::CurrentTimeMillis() { return (Clock::UtcNow() - start).Ticks / (TimeSpan::PerSecond / 1000); }

void GlobalCountDown::StartCountDown(TimeSpan time) {
    timeStarted = Clock::UtcNow();
    totalTime = time;
}
// Before the first StartCountDown the total is zero, so this gives zero.
TimeSpan GlobalCountDown::TimeLeft() { return std::max(totalTime - (Clock::UtcNow() - timeStarted), TimeSpan()); }

} // namespace Kit
