#pragma once
// Countdown timer for offers, cooldowns and seasons. Make it a member; it stops when it is destroyed:
//
//     AutoCooldownTimer offerEnds;
//
//     offerEnds.CountDown(
//         secondsLeft, [this](int64_t left) { View->txtTime->Value = FormatNumberHelper::ConvertSecondToTime(left); },
//         [this] { View->offer->SetActive(false); });
//
// onEveryCycle gets the remaining seconds: at once, then every day, hour or minute, and in the last hour every second;
// 0 comes before onComplete. Time that the player spends outside the game counts.

#include "Engine/Async/Cancel.h"
#include "Engine/Async/Task.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Subscription.h"

namespace Kit {

class AutoCooldownTimer {
public:
    AutoCooldownTimer() = default;
    AutoCooldownTimer(const AutoCooldownTimer&) = delete;

    void CountDown(int64_t cooldownTime, std::function<void(int64_t)> onEveryCycle,
                   std::function<void()> onComplete = {});
    void Dispose(); // stops it without calling onComplete

    static int64_t GetCycleByTime(int64_t seconds); // seconds until the next update

private:
    static Task<> Run(AutoCooldownTimer* self, std::function<void(int64_t)> onEveryCycle,
                      std::function<void()> onComplete, CancelToken token);

    int64_t currentCooldownTime = 0;
    Subscription focus;
    CancelSource running;
};

// UTC time as plain numbers, and one countdown for the whole game.
struct GlobalCountDown {
    static int64_t CurrentTimeSecond(); // since 1970, UTC
    static int64_t CurrentTimeMillis();
    static void StartCountDown(TimeSpan time);
    static TimeSpan TimeLeft(); // zero when it is over
};

} // namespace Kit
