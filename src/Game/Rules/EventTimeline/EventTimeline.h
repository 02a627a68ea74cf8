#pragma once
// The calendar: says of each timed event whether it runs now, whether it is to be seen, and when that changes. Passes,
// offers and parts of the shop ask it by their own id.
//
//     if (calendar.IsActive("elite_1")) …
//     if (auto left = calendar.GetTimeToNextTransition("elite_1")) …
//     state.LastCycleKey = *EventTimelineHelper::GetActiveCycleKey(calendar.GetState("elite_1"));   // this very window
//
// It remembers nothing: each answer comes from the row of the table "EventTimeline" and the clock.

#include "Game/Data/Blueprints/EventTimeline.h"

namespace Engine {
class Container;
}

namespace Game {

struct EventCycleRange { // one window
    std::string EventId;
    int64_t CycleIndex = 0;
    DateTime ActiveStartUtc, ActiveEndUtc, DisplayStartUtc, DisplayEndUtc; // the ends do not belong to it
};

struct EventTimelineState {
    std::string EventId;
    bool IsActive = false, IsDisplayable = false, IsRecurring = false;
    std::optional<EventCycleRange> CurrentCycle, NextCycle;
    std::optional<DateTime> NextActiveStartUtc, CurrentActiveEndUtc, CurrentDisplayEndUtc;
};

namespace EventTimelineCalculator {
bool IsValid(const EventTimelineRecord& row); // tells the log why not, where somebody must have meant something else
EventTimelineState BuildState(const EventTimelineRecord& row, DateTime utcNow); // of a valid row
} // namespace EventTimelineCalculator

namespace EventTimelineHelper {
// "spring#3#639…": names one window for good. None while the event does not run.
std::optional<std::string> GetActiveCycleKey(const EventTimelineState& state);
// Another window runs than the one that was noted.
bool IsNewActiveCycle(const EventTimelineState& state, const std::string& lastCycleKey, std::string& currentCycleKey);
// "summer_1" belongs to "summer".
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
    virtual std::optional<TimeSpan> GetTimeToNextTransition(const std::string& eventId) const = 0; // its end or start
    virtual EventTimelineState GetState(const std::string& eventId) const = 0; // an empty one of an unknown event
    virtual std::vector<EventTimelineState> GetActiveEvents() const = 0;       // in the order of the table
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
    const EventTimelineRecord* Find(const std::string& eventId) const; // null when there is no valid row
    DateTime Now() const { return clock.UtcNow().ToUtc(); }

    const EventTimelineBlueprint& table;
    const IGameTimeProvider& clock;
};

void InstallEventTimeline(Container& project);

} // namespace Game
