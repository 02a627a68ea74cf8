#pragma once
// A session begins when the game starts, and again when the player comes back after more than ten minutes. While it runs
// its heart beats every half a minute of real time.

#include "Engine/Inject/Hooks.h"
#include "Platform/AnalyticServices/AnalyticServices.h"

namespace Platform {

class SessionController final : public IInitializable {
public:
    static constexpr double HeartbeatInterval = 30;  // seconds
    static constexpr double SessionTimeout = 600000; // milliseconds

    explicit SessionController(IAnalyticServices& analytics) : analytics(analytics) {}
    void Initialize() override;
    std::string SessionId; // another one each time

private:
    void Begin();
    Task<> Beat();
    void OnBackground(bool isAway);

    IAnalyticServices& analytics;
    std::optional<double> leftAt; // milliseconds
    Subscription following;
    CancelSource heart; // there is only one
};

// Measures how long something took, without the time that the player was away.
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
