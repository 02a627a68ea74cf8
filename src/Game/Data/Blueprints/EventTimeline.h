#pragma once
// Schedules of timed events: one window, or one or more windows in each period.

#include "Engine/Base/Clock.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

struct EventTimelineRecord {
    std::string Id;
    DateTime StartDateUtc, EndDateUtc; // limits: every window lies between these dates
    int64_t DurationSeconds = 0;       // length of a window; 0 without a period: until EndDateUtc
    int64_t RecurringSeconds = 0;      // length of a period; below 1: the event runs once
    std::string ActiveOffsetsSeconds;  // start of each window within its period: "0|43200"
    int64_t PreDurationSeconds = 0;    // visible this long before a window,
    int64_t PostDurationSeconds = 0;   // and this long after it
    std::optional<DateTime> StartDisplayDateUtc, EndDisplayDateUtc; // replace the start and the end of the visible time
    REFLECT(EventTimelineRecord, Id, StartDateUtc, EndDateUtc, DurationSeconds, RecurringSeconds, ActiveOffsetsSeconds,
            PreDurationSeconds, PostDurationSeconds, StartDisplayDateUtc, EndDisplayDateUtc)
};
BLUEPRINT(EventTimelineBlueprint, "EventTimeline", std::string, EventTimelineRecord)

} // namespace Game
