#pragma once
// What is left of an offer, a cooldown, a season. A countdown is a member of whoever shows it, and ends with him:
//
//     AutoCooldownTimer offerEnds;
//
//     offerEnds.CountDown(
//         secondsLeft, [this](int64_t left) { View->txtTime->Value = FormatNumberHelper::ConvertSecondToTime(left); },
//         [this] { View->offer->SetActive(false); });
//
// It tells the time left at once, then as often as it is worth looking: every day, hour, minute, and in the last hour
// every second; 0 comes before the end. Time that the player spends outside the game counts, too.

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
    void Dispose(); // stops it, silently

    static int64_t GetCycleByTime(int64_t seconds); // between two looks

private:
    static Task<> Run(AutoCooldownTimer* self, std::function<void(int64_t)> onEveryCycle,
                      std::function<void()> onComplete, CancelToken token);

    int64_t currentCooldownTime = 0;
    Subscription focus;
    CancelSource running;
};

// The clock of whoever counts in numbers, and one countdown for the whole game.
struct GlobalCountDown {
    static int64_t CurrentTimeSecond(); // since 1970, by UTC
    static int64_t CurrentTimeMillis();
    static void StartCountDown(TimeSpan time);
    static TimeSpan TimeLeft(); // zero when it is over
};

} // namespace Kit
