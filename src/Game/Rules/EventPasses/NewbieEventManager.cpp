/*
 * Gives each player the full length from the timeline table, counted from the player's own start
 * and not cut off by the end of a window.
 */
#include "Game/Rules/EventPasses/NewbieEventManager.h"

namespace Game {

SAVED_RECORD(NewbieEventData)

int64_t NewbieEventManager::GetEventDurationSeconds(const std::string& eventId) const {
    const EventTimelineRecord* row = lengths.TryGetValue(eventId);
    return row ? std::max<int64_t>(row->DurationSeconds, 0) : 0;
}

int64_t NewbieEventManager::GetPlayerRemainingSeconds(const std::string& eventId) const {
    return std::max<int64_t>(GetEventDurationSeconds(eventId) - GetPlayerElapsedSeconds(eventId), 0);
}

void NewbieEventManager::ActivateEvent(const std::string& eventId) {
    // The key contains no window, as the event doesn't recur, and an existing state blocks a
    // second start.
    if (GetRecord(eventId) && GetEventDurationSeconds(eventId) >= 1 && !Find(eventId))
        States()[eventId] = {.LastCycleKey = eventId + "#newbie", .CycleStartUtc = UtcNow()};
}

} // namespace Game
