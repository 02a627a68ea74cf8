#pragma once
// RAII slow motion: lowers the time scale while it exists. Of several, the lowest scale counts.
//
//     const SlowMotion slowly(0.3f);
//     co_await DelayReal(0.4f);                        // or SlowMoment(0.3f, 0.4f).Forget()

#include "Engine/Async/Loop.h"
#include "Engine/Async/Task.h"
#include "Engine/Base/Clock.h"

#include <set>

namespace Game {

class SlowMotion {
public:
    explicit SlowMotion(float scale) : mine(held.insert(scale)) { Apply(); }
    ~SlowMotion() {
        held.erase(mine);
        Apply();
    }
    SlowMotion(const SlowMotion&) = delete;

private:
    static void Apply() { Clock::SetTimeScale(held.empty() ? 1 : *held.begin()); }

    static inline std::multiset<float> held;
    std::multiset<float>::iterator mine;
};

inline Task<> SlowMoment(float scale, float seconds) { // unscaled
    const SlowMotion slowly(scale);
    co_await DelayReal(seconds);
}

} // namespace Game
