/*
 * Sends the events of a play session and measures time without pauses. Begin gives the session a
 * new ID and starts a heartbeat loop; a return from the background either continues that session
 * or calls Begin again. The stopwatch follows the same background event on its own.
 */
#include "Platform/AnalyticServices/SessionController.h"

#include "Engine/Async/Background.h"
#include "Engine/Async/Loop.h"
#include "Kit/Utilities/Extensions.h"

namespace Platform {

void SessionController::Initialize() {
    following = Engine::OnBackground.Subscribe([this](bool isAway) { OnBackground(isAway); });
    Begin();
}

void SessionController::Begin() {
    SessionId = NewGuid();
    std::erase(SessionId, '-');
    analytics.Track(SessionStarted{InstallationInfo::InstallId(), InstallationInfo::IsFirstLaunch()});
    // Replaced before Beat starts, because Beat copies its token at once and keeps it when a later
    // session replaces the source.
    heart = CancelSource();
    Beat().Forget();
}

Task<> SessionController::Beat() {
    const CancelToken own = heart.Token();
    while (true) {
        co_await DelayReal(HeartbeatInterval, own);
        analytics.Track(Heartbeat());
    }
}

void SessionController::OnBackground(bool isAway) {
    if (isAway) {
        leftAt = MillisecondsSince1970();
        analytics.Track(FocusOut());
    } else if (auto left = std::exchange(leftAt, std::nullopt)) {
        const double away = MillisecondsSince1970() - *left;
        // Exactly 600000 ms still continues the session. A negative time means that the clock was
        // set back, and begins a new one.
        if (away > SessionTimeout || away < 0)
            Begin();
        else
            analytics.Track(FocusIn());
    }
}

UnScaleInGameStopWatch::UnScaleInGameStopWatch()
    : begin(Clock::RealTime()),
      following(Engine::OnBackground.Subscribe([this](bool isAway) { isAway ? Pause() : Resume(); })) {}

void UnScaleInGameStopWatch::Reset() {
    begin = Clock::RealTime();
    before = 0;
    isPaused = false;
}
void UnScaleInGameStopWatch::Pause() {
    // The exchange makes a second Pause add nothing.
    if (!std::exchange(isPaused, true)) before += Clock::RealTime() - begin;
}
void UnScaleInGameStopWatch::Resume() {
    if (std::exchange(isPaused, false)) begin = Clock::RealTime();
}
int64_t UnScaleInGameStopWatch::GetTime() const {
    // Started at 10 s, paused at 14, resumed at 20 and read at 21: 4 + 1 = 5 s, so 5000.
    return static_cast<int64_t>((before + (isPaused ? 0 : Clock::RealTime() - begin)) * 1000);
}

} // namespace Platform
