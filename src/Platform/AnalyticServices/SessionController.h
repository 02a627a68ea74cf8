#pragma once
// Analytics session. It begins when the game starts, and again when the player returns after more than ten minutes.
// While it runs, it sends a heartbeat every 30 s of real time.

#include "Engine/Inject/Hooks.h"
#include "Platform/AnalyticServices/AnalyticServices.h"

namespace Platform {

class SessionController final : public IInitializable {
public:
    static constexpr double HeartbeatInterval = 30;  // seconds
    static constexpr double SessionTimeout = 600000; // milliseconds

    explicit SessionController(IAnalyticServices& analytics) : analytics(analytics) {}
    void Initialize() override;
    std::string SessionId; // new for each session

private:
    void Begin();
    Task<> Beat();
    void OnBackground(bool isAway);

    IAnalyticServices& analytics;
    std::optional<double> leftAt; // milliseconds
    Subscription following;
    CancelSource heart; // stops the running heartbeat
};

// Stopwatch in real time, without the time that the player was away.
//
//     UnScaleInGameStopWatch watch;
//     int64_t milliseconds = watch.GetTime();
class UnScaleInGameStopWatch {
public:
    UnScaleInGameStopWatch();
    void Reset();
    void Pause();
    void Resume();
    int64_t GetTime() const; // milliseconds

private:
    double begin = 0, before = 0; // seconds
    bool isPaused = false;
    Subscription following;
};

} // namespace Platform
