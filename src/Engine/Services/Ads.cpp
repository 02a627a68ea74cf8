/*
 * Plays an advertisement network without any network. Load and Show start the coroutines RunLoad
 * and RunShow and return at once; their outcome arrives later through OnEvent, which Tell raises.
 * Both share the list of ready advertisements: a successful load adds an entry, and a show takes
 * it out again, so each show needs a load before it. Places holds where banners and rectangles
 * belong and whether they are visible.
 */
#include "Engine/Services/Ads.h"

#include "Engine/Async/Loop.h"

namespace Engine {

Task<> LocalAds::Initialize(std::string, std::string) {
    co_await Reply();
    initialized = true;
}

void LocalAds::Load(EAdFormat format, const std::string& unit) { RunLoad(format, unit).Forget(); }

bool LocalAds::IsReady(EAdFormat format, const std::string& unit) const {
    return std::find(ready.begin(), ready.end(), std::pair(format, unit)) != ready.end();
}

void LocalAds::Show(EAdFormat format, const std::string& unit, const std::string& placement) {
    RunShow(format, unit, placement).Forget();
}

void LocalAds::Place(EAdFormat format, const std::string& unit, EAdPlace place, int width, int height) {
    Places[{format, unit}] = {place, width, height};
}
void LocalAds::Hide(EAdFormat format, const std::string& unit) { Places[{format, unit}].IsShown = false; }

void LocalAds::Tell(EAdEvent kind, EAdFormat format, const std::string& unit, const std::string& placement,
                    const std::string& message) {
    AdEvent event{.Kind = kind, .Format = format, .Unit = unit, .Placement = placement, .Network = "Local"};
    if (kind == EAdEvent::RevenuePaid) event.Revenue = 0.01, event.RevenuePrecision = "exact";
    event.Message = message;
    OnEvent(event);
}

// Takes its texts by value, because the coroutine runs on after the caller's references may have
// ended.
Task<> LocalAds::RunLoad(EAdFormat format, std::string unit) {
    std::string failure;
    try {
        co_await Reply();
        // Loading the same unit twice keeps one entry, so two loads still allow only one show.
        if (!IsReady(format, unit)) ready.emplace_back(format, unit);
    } catch (const ServiceError& error) { failure = error.what(); }
    // Outside the try block, so that a ServiceError thrown by a listener isn't reported as a
    // failed load.
    Tell(failure.empty() ? EAdEvent::Loaded : EAdEvent::LoadFailed, format, unit, "", failure);
}

Task<> LocalAds::RunShow(EAdFormat format, std::string unit, std::string placement) {
    std::string failure = IsReady(format, unit) ? "" : "Nothing is loaded";
    // Used up before the answer: a second Show during the wait finds nothing loaded, and after a
    // failure the unit must be loaded again.
    std::erase(ready, std::pair(format, unit));
    try {
        co_await Reply();
    } catch (const ServiceError& error) { failure = error.what(); }
    if (!failure.empty()) {
        Tell(EAdEvent::DisplayFailed, format, unit, placement, failure);
        co_return;
    }
    Tell(EAdEvent::Displayed, format, unit, placement);
    Tell(EAdEvent::RevenuePaid, format, unit, placement);
    // These formats stay visible, so neither a reward nor Hidden follows.
    if (format == EAdFormat::Banner || format == EAdFormat::MediumRectangle) {
        Places[{format, unit}].IsShown = true;
        co_return;
    }
    // Keeps Displayed and Hidden in different frames. The reward comes before Hidden, so listeners
    // know of it when the advertisement closes.
    co_await NextFrame(lifetime.Token());
    if (format == EAdFormat::Rewarded && EarnsReward) Tell(EAdEvent::RewardEarned, format, unit, placement);
    Tell(EAdEvent::Hidden, format, unit, placement);
}

} // namespace Engine
