#pragma once
// When timed events run: a window once, a window in each period, or several in each.

#include "Engine/Base/Clock.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

struct EventTimelineRecord {
    std::string Id;
    DateTime StartDateUtc, EndDateUtc; // no window begins before the one or reaches past the other
    int64_t DurationSeconds = 0;       // of a window; without a period 0 means up to the end
    int64_t RecurringSeconds = 0;      // the period; below 1: it runs once
    std::string ActiveOffsetsSeconds;  // "0|43200": where windows begin in each period
    int64_t PreDurationSeconds = 0;    // it is shown so long before a window,
    int64_t PostDurationSeconds = 0;   // and so long after it
    std::optional<DateTime> StartDisplayDateUtc, EndDisplayDateUtc; // shown from or until then instead
    REFLECT(EventTimelineRecord, Id, StartDateUtc, EndDateUtc, DurationSeconds, RecurringSeconds, ActiveOffsetsSeconds,
            PreDurationSeconds, PostDurationSeconds, StartDisplayDateUtc, EndDisplayDateUtc)
};
BLUEPRINT(EventTimelineBlueprint, "EventTimeline", std::string, EventTimelineRecord)

} // namespace Game
