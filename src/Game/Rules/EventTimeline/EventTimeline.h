#pragma once
// Event timeline: tells whether a timed event is active or visible, and when that changes. Passes, offers and shop
// sections query it by their own id.
//
//     if (calendar.IsActive("elite_1")) …
//     if (auto left = calendar.GetTimeToNextTransition("elite_1")) …
//     state.LastCycleKey = *EventTimelineHelper::GetActiveCycleKey(calendar.GetState("elite_1"));   // this very window
//
// Stateless: each answer is computed from the row in "EventTimeline" and the clock.

#include "Game/Data/Blueprints/EventTimeline.h"

namespace Engine {
class Container;
}

namespace Game {

struct EventCycleRange { // one window
    std::string EventId;
    int64_t CycleIndex = 0;
    DateTime ActiveStartUtc, ActiveEndUtc, DisplayStartUtc, DisplayEndUtc; // end times are exclusive
};

struct EventTimelineState {
    std::string EventId;
    bool IsActive = false, IsDisplayable = false, IsRecurring = false;
    std::optional<EventCycleRange> CurrentCycle, NextCycle;
    std::optional<DateTime> NextActiveStartUtc, CurrentActiveEndUtc, CurrentDisplayEndUtc;
};

namespace EventTimelineCalculator {
bool IsValid(const EventTimelineRecord& row); // logs the reason, if the row looks like a mistake
EventTimelineState BuildState(const EventTimelineRecord& row, DateTime utcNow); // the row must be valid
} // namespace EventTimelineCalculator

namespace EventTimelineHelper {
// Unique key of the active window, such as "spring#3#639…". None while the event is inactive.
std::optional<std::string> GetActiveCycleKey(const EventTimelineState& state);
// Whether the active window differs from the one in `lastCycleKey`.
bool IsNewActiveCycle(const EventTimelineState& state, const std::string& lastCycleKey, std::string& currentCycleKey);
// True for "summer_1" and "summer".
bool BelongsTo(std::string_view eventId, std::string_view packageId);
} // namespace EventTimelineHelper

class IGameTimeProvider {
public:
    virtual ~IGameTimeProvider() = default;
    virtual DateTime UtcNow() const = 0;
};
class UtcGameTimeProvider final : public IGameTimeProvider {
public:
    DateTime UtcNow() const override { return Clock::UtcNow(); }
};

class IEventTimelineService {
public:
    virtual ~IEventTimelineService() = default;
    virtual DateTime UtcNow() const = 0;
    virtual bool HasEvent(const std::string& eventId) const = 0;
    virtual bool IsActive(const std::string& eventId) const = 0;
    virtual bool IsDisplayable(const std::string& eventId) const = 0;
    virtual std::optional<TimeSpan> GetTimeToNextTransition(const std::string& eventId) const = 0; // to its next change
    virtual EventTimelineState GetState(const std::string& eventId) const = 0; // empty: unknown event
    virtual std::vector<EventTimelineState> GetActiveEvents() const = 0;       // in table order
    virtual std::vector<EventTimelineState> GetDisplayableEvents() const = 0;
    virtual std::vector<EventTimelineState> GetAllEvents() const = 0;
};

class EventTimelineService final : public IEventTimelineService {
public:
    EventTimelineService(const EventTimelineBlueprint& table, const IGameTimeProvider& clock)
        : table(table), clock(clock) {}
    DateTime UtcNow() const override { return clock.UtcNow(); }
    bool HasEvent(const std::string& eventId) const override { return Find(eventId) != nullptr; }
    bool IsActive(const std::string& eventId) const override { return GetState(eventId).IsActive; }
    bool IsDisplayable(const std::string& eventId) const override { return GetState(eventId).IsDisplayable; }
    std::optional<TimeSpan> GetTimeToNextTransition(const std::string& eventId) const override;
    EventTimelineState GetState(const std::string& eventId) const override;
    std::vector<EventTimelineState> GetActiveEvents() const override;
    std::vector<EventTimelineState> GetDisplayableEvents() const override;
    std::vector<EventTimelineState> GetAllEvents() const override;

private:
    const EventTimelineRecord* Find(const std::string& eventId) const; // null: no valid row
    DateTime Now() const { return clock.UtcNow().ToUtc(); }

    const EventTimelineBlueprint& table;
    const IGameTimeProvider& clock;
};

void InstallEventTimeline(Container& project);

} // namespace Game
